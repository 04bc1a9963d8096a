import { Component } from '@angular/core';
import { keyCount } from '../../../service/device/channels';
import { linkageMaxNumber } from '../../../service/intelligent/catalogue';
import { ShareModule } from '../../share/share.module';
import { type Member, canBeLinked } from '../members/members';
import { MembersEditor, type MembersKind } from '../members/members-editor';
import { MembersFrameComponent } from '../members/members-frame.component';
import type { Operation } from '../writing';

/** Channels of switches that go on and off together. */
@Component({
  selector: 'app-linkage-detail',
  templateUrl: './linkage-detail.component.html',
  styleUrl: './linkage-detail.component.scss',
  imports: [ShareModule, MembersFrameComponent],
})
export class LinkageDetailComponent extends MembersEditor {
  readonly about: MembersKind = {
    title: 'scene.add_linkage2',
    lead: 'scene.linkage_desc',
    stem: 'scene.add_linkage2',
    nameRule: 'linkage_name',
    max: linkageMaxNumber,
    tooMany: 'linkage_max_num',
    takes: canBeLinked,
  };

  /** The keys of its plate: true for the one that is linked. */
  protected keysOf({ type, switchIndex }: Member): boolean[] {
    const length = Math.max(keyCount(type), switchIndex);
    return Array.from({ length }, (_, index) => index + 1 === switchIndex);
  }

  protected override leaveAfter(operation: Operation): void {
    if (operation !== 'add') return this.navigator.pop();
    this.intelligent.activeType.set('linkage');
    this.navigator.navigateBack('/scene');
  }
}
