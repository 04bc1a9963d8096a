/*
 * Counts the scenes that arm the home and those that disarm it, and offers a row for each way. The
 * rows are computed from the scene list, so they follow it when it changes.
 */
import { Component, computed } from '@angular/core';
import { armingOf } from '../../../service/security/bindings';
import { ShareModule } from '../../share/share.module';
import { GuardTroubleComponent } from '../parts/guard-trouble.component';
import { SecurityScreen } from '../security-screen';

/** The ways in which the home is armed without its page: by the clock, and by scenes. */
@Component({
  selector: 'app-auto-security',
  templateUrl: './auto-security.component.html',
  styleUrl: '../_screen.scss',
  imports: [ShareModule, GuardTroubleComponent],
})
export class AutoSecurityComponent extends SecurityScreen {
  protected readonly ways = computed(() => {
    const armings = this.uiData.getScenes().map(armingOf);
    // A scene without an arming gives undefined, which equals neither true nor false. Of five
    // scenes where two arm and one disarms, the rows show 2 and 1.
    const bound = (arms: boolean) =>
      this.countText(armings.filter((it) => it?.arms === arms).length);
    return [
      {
        type: 1,
        label: 'security.auto_security.scene_exec_arm',
        icon: 'security-open',
        count: bound(true),
      },
      {
        type: 0,
        label: 'security.auto_security.scene_exec_withdrawal',
        icon: 'security-close',
        count: bound(false),
      },
    ];
  });

  private countText(count: number): string {
    const word = (key: string) => this.texts.get(`security.auto_security.${key}`);
    // Zero is put into words once the scenes are known; before that the text stays blank, since
    // none may just mean not read yet.
    if (!count) return this.uiData.isKnown('scenes') ? word('none') : '';
    return `${word('have_set')}${count}${word('a')}`;
  }
}
