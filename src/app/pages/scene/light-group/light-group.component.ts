import { Component, inject, input } from '@angular/core';
import type { ViewDidEnter } from '@ionic/angular/common';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { lightGroupMaxNumber } from '../../../service/intelligent/catalogue';
import { ShareModule } from '../../share/share.module';
import { canBeGrouped } from '../members/members';
import { MembersEditor, type MembersKind } from '../members/members-editor';
import { MembersFrameComponent } from '../members/members-frame.component';
import type { Operation } from '../writing';

/** Lights that are one device to the home. */
@Component({
  selector: 'app-light-group',
  templateUrl: './light-group.component.html',
  styleUrl: './light-group.component.scss',
  imports: [ShareModule, MembersFrameComponent],
})
export class LightGroupComponent extends MembersEditor implements ViewDidEnter {
  private readonly updates = inject(GlobalUpdateService);

  /** "home" from the group's own panel. */
  readonly enterType = input('scene');

  readonly about: MembersKind = {
    title: 'device_type.LightGroup',
    lead: 'scene.add_light_group_tip',
    stem: 'device_type.LightGroup',
    nameRule: 'lightGroup_name',
    max: lightGroupMaxNumber,
    tooMany: 'light_group_max_num',
    takes: canBeGrouped,
    type: 'group',
    icon: 'icon-linkage_def',
  };

  /** Back from the page that gives a new group its room: nothing is left to do here. */
  ionViewDidEnter(): void {
    if (this.isOver()) this.navigator.navigateBack('/scene');
  }

  protected override leaveAfter(
    operation: Operation,
    written?: { id: string; name: string },
  ): void {
    if (operation === 'add' && written) {
      const { id, name } = written;
      this.intelligent.activeType.set('light-group');
      this.navigator.navigateForward('/device/device-detail-wifi', { id, name, type: 'group' });
    } else if (this.enterType() === 'home') {
      this.navigator.navigateBack('/myHome');
      this.updates.getThingShadowByHttp();
    } else {
      this.navigator.pop();
    }
  }
}
