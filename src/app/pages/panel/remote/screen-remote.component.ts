/*
 * Works out what the keys of a screen's remote show, from two inputs: the panel gives the codes
 * and the stage of a trial, the layout gives the places of the keys. Besides these, the only state
 * is the chosen pane. The rest is computed, so a new candidate or stage needs no further call.
 */
import { NgTemplateOutlet } from '@angular/common';
import { ChangeDetectionStrategy, Component, computed, inject, input, signal } from '@angular/core';
import { IconComponent } from '../../../components/icon/icon.component';
import { TranslatePipe } from '../../../pipes/translate.pipe';
import { learnedCode } from '../../../service/infrared/key-payload';
import { TextService } from '../../../service/text.service';
import { DIGITS, KEY_ICONS, type KeyLayout, keysBesides } from './key-layouts';
import type { RemotePanel } from './remote-panel';

type Pane = 'pad' | 'numbers' | 'others';

/** The keys of a television or of a box beside it. */
@Component({
  selector: 'app-screen-remote',
  templateUrl: './screen-remote.component.html',
  styleUrl: './screen-remote.component.scss',
  imports: [IconComponent, NgTemplateOutlet, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '[class.short]': 'isFirstStage() || !layout().tuner' },
})
export class ScreenRemoteComponent {
  private readonly texts = inject(TextService);

  readonly panel = input.required<RemotePanel>();
  readonly layout = input.required<KeyLayout>();

  protected readonly icons = KEY_ICONS;
  protected readonly directions = ['up', 'right', 'left', 'down'];
  private readonly chosen = signal<Pane>('pad');

  protected readonly isFirstStage = computed(
    () => this.panel().isTestRC() && !this.panel().isTest2RC(),
  );
  /**
   * The first stage hides the choice without changing it.
   */
  protected readonly pane = computed(() => (this.isFirstStage() ? 'pad' : this.chosen()));
  protected readonly middle = computed(() =>
    this.isFirstStage() ? ['home', 'back'] : this.layout().middle,
  );
  /**
   * After the nine digits come left, zero and right. For a set-top box they are an empty string,
   * "0" and "-/--", and the empty one holds its place in the list.
   */
  protected readonly numbers = computed(() => {
    const [left, right] = this.layout().tuner?.besideZero ?? [];
    return [...DIGITS, left, '0', right];
  });
  protected readonly otherKeys = computed(() => {
    const { normalKeys = [], labels } = this.layout().tuner ?? {};
    const find = (name: string) => this.texts.find(name);
    // A label is looked up in the layout's own table, then in the common one; a key that neither
    // knows is shown by its bare name.
    return keysBesides(normalKeys, this.panel().shownCodes()).map((key) => ({
      key,
      label: find(`infrared_control.${labels}.${key}`) ?? find(`infrared.keys.${key}`) ?? key,
    }));
  });

  protected toggle(pane: Pane): void {
    // Choosing the open pane again leads back to the pad.
    if (this.panel().isReachable()) this.chosen.update((now) => (now === pane ? 'pad' : pane));
  }

  /** It can still be tapped: to be learned, for one. */
  protected isMissing(key: string): boolean {
    const { marked, trialKeys } = this.layout();
    // A layout without trialKeys has all its keys marked here. For a set-top box "ch+" is free and
    // "ok" is marked.
    if (this.isFirstStage()) return !trialKeys?.includes(key);
    const panel = this.panel();
    // A key learned by the user counts as known even when the library's codes lack it.
    const isKnown = panel.shownCodes()?.rc_command[key] || learnedCode(panel.device(), key);
    return marked.includes(key) && !isKnown;
  }
}
