/*
 * Supplies the shared page of bound targets with its one difference, the kind MOTORS: the
 * behaviour is inherited from BoundTargetsPage, and template and styles come from the key-targets
 * folder.
 */
import { Component } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { BoundTargetsPage } from '../key-targets/bound-targets';
import { MOTORS } from '../key-targets/key-targets';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';

/** The curtain motors that a key drives. */
@Component({
  selector: 'app-curtain-motor-bound',
  templateUrl: '../key-targets/bound-targets.html',
  styleUrl: '../key-targets/key-targets.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class CurtainMotorBoundComponent extends BoundTargetsPage {
  protected readonly kind = MOTORS;
}
