/*
 * Supplies the shared binding page with its one difference, the kind MOTORS: the behaviour is
 * inherited from BindTargetsPage, and template and styles come from the key-targets folder.
 */
import { Component } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { BindTargetsPage } from '../key-targets/bind-targets';
import { MOTORS } from '../key-targets/key-targets';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';

/** Binds curtain motors to a key. */
@Component({
  selector: 'app-curtain-motor-bind',
  templateUrl: '../key-targets/bind-targets.html',
  styleUrl: '../key-targets/key-targets.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class CurtainMotorBindComponent extends BindTargetsPage {
  protected readonly kind = MOTORS;
}
