import { Component } from '@angular/core';

/** The order of the home's scenes. */
@Component({ selector: 'app-scene-sort', template: `` })
export class SceneSortComponent {}
