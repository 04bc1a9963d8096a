import {
  ChangeDetectionStrategy,
  Component,
  booleanAttribute,
  computed,
  input,
} from '@angular/core';
import { ApplianceArtComponent } from '../../../components/appliance-art/appliance-art.component';
import { IconComponent } from '../../../components/icon/icon.component';
import { ReadFailureComponent } from '../../../components/read-failure/read-failure.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { InfraredSchemeCardComponent } from '../infrared-scheme-card/infrared-scheme-card.component';
import { PanelFrameComponent } from '../panel-frame/panel-frame.component';
import type { RemotePanel } from './remote-panel';

/** The page of a remote: the keys that stand inside, or a candidate with its power key; and the card of a trial. */
@Component({
  selector: 'app-remote-frame',
  templateUrl: './remote-frame.component.html',
  styleUrl: './remote-frame.component.scss',
  imports: [
    ApplianceArtComponent,
    IconComponent,
    InfraredSchemeCardComponent,
    PanelFrameComponent,
    ReadFailureComponent,
    TranslatePipe,
  ],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RemoteFrameComponent {
  readonly panel = input.required<RemotePanel>();
  readonly off = input(false, { transform: booleanAttribute });
  /** The first stage of a trial is among what stands inside. */
  readonly ownTrial = input(false, { transform: booleanAttribute });

  protected readonly showsCandidate = computed(
    () => this.panel().isTestRC() && !this.panel().isTest2RC() && !this.ownTrial(),
  );
}
