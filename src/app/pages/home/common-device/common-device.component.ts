import { Component } from '@angular/core';

/** The favourites beside the home page. */
@Component({ selector: 'app-common-device', template: `` })
export class CommonDeviceComponent {}
