/*
 * Sets one fixed key layout into the shared remote frame. Both child components get the panel
 * itself, so what they need of the device comes through it.
 */
import { Component } from '@angular/core';
import { NETWORK_BOX } from '../remote/key-layouts';
import { LibraryPanel } from '../remote/library-panel';
import { RemoteFrameComponent } from '../remote/remote-frame.component';
import { ScreenRemoteComponent } from '../remote/screen-remote.component';

/** The infrared remote of a box that shows films from the internet. */
@Component({
  selector: 'app-network-setbox',
  template: `
    <app-remote-frame [panel]="this">
      <app-screen-remote [panel]="this" [layout]="layout" />
    </app-remote-frame>
  `,
  imports: [RemoteFrameComponent, ScreenRemoteComponent],
})
export class NetworkSetboxComponent extends LibraryPanel {
  /**
   * Spelled with an underscore, unlike the address "internet-box" that opens this panel.
   */
  readonly type = 'internet_box';
  protected readonly layout = NETWORK_BOX;
}
