import { Component, signal } from '@angular/core';
import { ShareModule } from '../../../share/share.module';
import { VisitedPage } from '../../../share/visited-page';

const SIGNAL_MS = 2000;

/** A mock-up of pairing a television, in Chinese only. It sends nothing, and no page leads here. */
@Component({
  selector: 'app-infrared-bind',
  templateUrl: './infrared-bind.component.html',
  styleUrl: './infrared-bind.component.scss',
  imports: [ShareModule],
  host: { lang: 'zh' },
})
export class InfraredBindComponent extends VisitedPage {
  protected readonly state = signal<'ready' | 'sending' | 'asking'>('ready');

  override onBack(): void {
    this.navigator.navigateBack('/device/infrared/type');
  }

  protected onSwitch(): void {
    this.state.set('sending');
    this.visit.after(SIGNAL_MS, () => this.state.set('asking'));
  }
}
