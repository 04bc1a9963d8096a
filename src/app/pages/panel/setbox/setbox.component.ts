/*
 * Places the screen keys with the set-top box layout in the remote's frame; ownTrial keeps them
 * there in the first stage of a trial, where the frame would otherwise show its candidate.
 */
import { Component } from '@angular/core';
import { SET_TOP_BOX } from '../remote/key-layouts';
import { LibraryPanel } from '../remote/library-panel';
import { RemoteFrameComponent } from '../remote/remote-frame.component';
import { ScreenRemoteComponent } from '../remote/screen-remote.component';

/** The infrared remote of a set-top box. */
@Component({
  selector: 'app-setbox',
  template: `
    <app-remote-frame [panel]="this" ownTrial>
      <app-screen-remote [panel]="this" [layout]="layout" />
    </app-remote-frame>
  `,
  imports: [RemoteFrameComponent, ScreenRemoteComponent],
})
export class SetboxComponent extends LibraryPanel {
  readonly type = 'setbox';
  protected readonly layout = SET_TOP_BOX;

  /**
   * Back leads to the remote itself in portrait too, which the base class allows in landscape
   * only.
   */
  protected override returnsInPlace(): boolean {
    return true;
  }
}
