/*
 * Runs the shared page of a key's bound target for lights: behaviour and template come from the
 * common key target code, and this subclass adds just the kind.
 */
import { Component } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { BoundTargetsPage } from '../key-targets/bound-targets';
import { LIGHTS } from '../key-targets/key-targets';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';

/** The smart light or light group that a key switches. */
@Component({
  selector: 'app-light-group-bound',
  templateUrl: '../key-targets/bound-targets.html',
  styleUrl: '../key-targets/key-targets.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class LightGroupBoundComponent extends BoundTargetsPage {
  protected readonly kind = LIGHTS;
}
