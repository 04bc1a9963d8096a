import { Component } from '@angular/core';

/** What a user sees who has no home yet, or nothing in it. */
@Component({ selector: 'app-initial-page', template: `` })
export class InitialPageComponent {}
