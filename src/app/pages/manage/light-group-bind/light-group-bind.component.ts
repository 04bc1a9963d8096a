/*
 * Runs the shared binding page for lights: the base class, template and styles are common to the
 * key target pages, and the kind chosen here is what this subclass adds to them.
 */
import { Component } from '@angular/core';
import { ShareModule } from '../../share/share.module';
import { BindTargetsPage } from '../key-targets/bind-targets';
import { LIGHTS } from '../key-targets/key-targets';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';

/** Binds a smart light or a light group to a key. */
@Component({
  selector: 'app-light-group-bind',
  templateUrl: '../key-targets/bind-targets.html',
  styleUrl: '../key-targets/key-targets.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class LightGroupBindComponent extends BindTargetsPage {
  protected readonly kind = LIGHTS;
}
