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
}
