/*
 * Puts the remote of a television together from shared parts: frame and screen remote both get
 * this component as their panel, while the class itself adds just the type and the layout of the
 * keys.
 */
import { Component } from '@angular/core';
import { TELEVISION } from '../remote/key-layouts';
import { LibraryPanel } from '../remote/library-panel';
import { RemoteFrameComponent } from '../remote/remote-frame.component';
import { ScreenRemoteComponent } from '../remote/screen-remote.component';

/** The infrared remote of a television. */
@Component({
  selector: 'app-television',
  template: `
    <app-remote-frame [panel]="this">
      <app-screen-remote [panel]="this" [layout]="layout" />
    </app-remote-frame>
  `,
  imports: [RemoteFrameComponent, ScreenRemoteComponent],
})
export class TelevisionComponent extends LibraryPanel {
  readonly type = 'tv';
  protected readonly layout = TELEVISION;
}
