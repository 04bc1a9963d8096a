/*
 * Offers a help button whose dialog explains the icons of the signal tree, and holds the texts for
 * the signal levels. The legend is built once from those texts, so the dialog and the device rows
 * name a level alike. One signal opens and closes the dialog, and the dialog can write it too.
 */
import { ChangeDetectionStrategy, Component, signal } from '@angular/core';
import { BaseDialogComponent } from '../../../components/base-dialog/base-dialog.component';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import type { SignalLevel } from './signal-tree';

/**
 * Keyed by the level itself, which is also the icon's name. The Record type makes the compiler ask
 * for a text as soon as SignalLevel gains a member.
 */
export const SIGNAL_TEXTS: Record<SignalLevel, string> = {
  'icon-signal-strong': 'engmode.good_signal',
  'icon-signal-mid': 'engmode.normal_signal',
  'icon-signal-weak': 'engmode.bad_signal',
};

/**
 * Pairs of icon and text key, in the order written: the three levels first, then the three kinds
 * of device.
 */
const LEGEND = Object.entries({
  ...SIGNAL_TEXTS,
  'icon-gateway-connect': 'engmode.coordinator',
  'icon-router': 'engmode.router',
  'icon-terminal': 'engmode.end_device',
});

/** The title bar's question mark, and the legend of the signal tree behind it. */
@Component({
  selector: 'app-signal-help',
  template: `
    <button type="button" class="ask" (click)="dialogHelp.set(true)">
      <app-icon name="help" [size]="26" />
      <span class="sr-only">{{ 'engmode.note' | translate }}</span>
    </button>
    <base-dialog [(visible)]="dialogHelp">
      <h2 class="dialog-header">{{ 'engmode.note' | translate }}</h2>
      <ul class="dialog-body">
        @for (line of legend; track $index) {
          <li>
            <app-icon class="disc" [class]="line[0]" [picture]="line[0]" [size]="26" />
            {{ line[1] | translate }}
          </li>
        }
      </ul>
      <div class="dialog-footer footer-single">
        <button type="button" (click)="dialogHelp.set(false)">{{ 'alert.ok' | translate }}</button>
      </div>
    </base-dialog>
  `,
  styleUrl: './signal-help.component.scss',
  imports: [BaseDialogComponent, IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class SignalHelpComponent {
  protected readonly legend = LEGEND;
  protected readonly dialogHelp = signal(false);
}
