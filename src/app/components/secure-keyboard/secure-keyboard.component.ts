import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  computed,
  inject,
  signal,
} from '@angular/core';
import { Platform } from '@ionic/angular/platform';
import { fromEvent, merge, takeUntil, takeWhile, timer } from 'rxjs';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { KeyboardInput } from './keyboard-input';
import { ALL_KEYS, FUNCTION_KEYS, type Layout, keysOf } from './layouts';

/** The keys of a keyboard with wires that do what a key on the screen does. */
const HARDWARE_KEYS: Record<string, string> = {
  Backspace: '{backspace}',
  Enter: '{ent}',
  ' ': '{space}',
};

/**
 * The app's own keyboard for secret fields, which no installed keyboard gets to see. The root
 * component's view holds it once. No key shows that it is pressed: the field alone tells what is typed.
 */
@Component({
  selector: 'app-secure-keyboard',
  templateUrl: './secure-keyboard.component.html',
  styleUrl: './secure-keyboard.component.scss',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: {
    '(document:keydown)': 'onHardwareKey($event)',
    '(window:resize)': 'visible() && showField()',
  },
})
export class SecureKeyboardComponent {
  private readonly input = inject(KeyboardInput);
  protected readonly visible = this.input.visible;
  protected readonly takesBlanks = this.input.takesBlanks;
  protected readonly layout = signal<Layout>('default');
  protected readonly rows = computed(() =>
    keysOf(this.layout()).map((row) =>
      row.map((key) => ({ key, label: key, ...FUNCTION_KEYS[key] })),
    ),
  );

  constructor() {
    // As with the phone's own keyboard, the first press only closes it.
    const presses = inject(Platform).backButton.subscribeWithPriority(1, (next) => {
      if (this.visible()) this.input.enter();
      else next();
    });
    inject(DestroyRef).onDestroy(() => presses.unsubscribe());
  }

  onKeyPress(button: string): void {
    switch (button) {
      case '{shift}':
        return this.layout.update((layout) => (layout === 'default' ? 'shift' : 'default'));
      case '{numbers}':
      case '{abc}':
        return this.layout.update((layout) => (layout === 'numbers' ? 'default' : 'numbers'));
      case '{punc}':
        return this.layout.update((layout) => (layout === 'numbers' ? 'puncs' : 'numbers'));
      case '{ent}':
        return this.input.enter();
      case '{backspace}':
        return this.input.erase();
      case '{space}':
        if (this.takesBlanks()) this.input.type(' ');
        return;
      default:
        this.input.type(button);
    }
  }

  /** By now the page has made room for the keyboard. */
  protected showField(): void {
    document.activeElement?.scrollIntoView({ block: 'nearest' });
  }

  /** Types as the finger comes down, so that two thumbs in a hurry lose nothing. */
  protected onPointerDown(event: PointerEvent, button: string): void {
    // The field keeps the focus.
    event.preventDefault();
    if (event.button) return;
    this.onKeyPress(button);
    if (button !== '{backspace}') return;
    const released = merge(fromEvent(document, 'pointerup'), fromEvent(document, 'pointercancel'));
    timer(500, 80)
      .pipe(
        takeUntil(released),
        takeWhile(() => this.visible()),
      )
      .subscribe(() => this.onKeyPress(button));
  }

  /** Only a keyboard or a screen reader clicks without a finger. */
  protected onClick(event: MouseEvent, button: string): void {
    if (!event.detail) this.onKeyPress(button);
  }

  protected onHardwareKey(event: KeyboardEvent): void {
    const { target } = event;
    const inSecretField = target instanceof HTMLInputElement && target.readOnly;
    if (!this.visible() || !(inSecretField || target === document.body)) return;
    const key = HARDWARE_KEYS[event.key] ?? event.key;
    const isShortcut = event.ctrlKey !== event.altKey || event.metaKey;
    if (isShortcut || !ALL_KEYS.has(key)) return;
    event.preventDefault();
    this.onKeyPress(key);
  }
}
