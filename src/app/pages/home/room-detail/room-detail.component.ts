import { Component } from '@angular/core';

/** One room, also one that the home page doesn't show. */
@Component({ selector: 'app-room-detail', template: `` })
export class RoomDetailComponent {}
