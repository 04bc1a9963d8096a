import { Component, input } from '@angular/core';
import { DevicePicksComponent } from '../../../components/device-picks/device-picks.component';
import { ShareModule } from '../../share/share.module';
import type { MembersEditor } from './members-editor';

/** All of a linkage's or a light group's page but the picture of its members. */
@Component({
  selector: 'app-members-frame',
  templateUrl: './members-frame.component.html',
  styleUrl: './members-frame.component.scss',
  imports: [ShareModule, DevicePicksComponent],
})
export class MembersFrameComponent {
  readonly page = input.required<MembersEditor>();

  protected inputName(event: Event): void {
    // An input method is still putting its text together.
    if ((event as InputEvent).isComposing) return;
    const { common } = this.page();
    if (event.type === 'compositionend') common.onCompositionend(event);
    else common.inputCharEvent(event);
    this.page().onName((event.target as HTMLInputElement).value);
  }
}
