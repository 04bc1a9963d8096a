import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent, merge } from 'rxjs';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { CustomToastService, type ToastOptions } from '../../service/custom-toast.service';
import { LogService } from '../../service/log.service';
import { IconComponent } from '../icon/icon.component';

const FADE = 500;
/** Nobody is held for longer, should a wait have lost its end. The slowest save takes about a minute. */
const HOLD = 90_000;

/** Draws the notices of `CustomToastService`; the root component's view holds it once. */
@Component({
  selector: 'toast-widget',
  templateUrl: './toast-widget.component.html',
  styleUrl: './toast-widget.component.scss',
  imports: [IconComponent, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ToastWidgetComponent {
  private readonly log = inject(LogService);
  private timers: ReturnType<typeof setTimeout>[] = [];

  protected readonly notice = signal<ToastOptions | undefined>(undefined);
  protected readonly fading = signal(false);
  protected readonly favourite = signal<'set' | 'remove' | undefined>(undefined);

  protected readonly type = computed(() => this.notice()?.type ?? 'success');
  /** One that fades has had its time: a touch is meant for the page. */
  protected readonly letsTouchesThrough = computed(
    () => this.fading() || !!this.notice()?.toastNoEvent,
  );
  /** Nothing behind a waiting notice is to be reached. */
  private readonly holds = computed(
    () => !!this.notice() && this.type() === 'wait' && !this.letsTouchesThrough(),
  );
  /** What a screen reader says; it must hear of a failure at once. */
  protected readonly heard = computed(() => {
    const { message = '', description = '' } = this.notice() ?? {};
    return [message, description].filter(Boolean).join('. ');
  });
  protected readonly urgent = computed(() => this.type() === 'fail' || this.type() === 'alert');

  constructor() {
    const service = inject(CustomToastService);
    service.showToast = (options) => this.showToast(options);
    service.hideToast = (delay) => this.hideToast(delay);
    service.isHolding = () => this.holds() && !this.notice()?.canLeave;
    service.hideUnlessFailure = () => this.urgent() || this.hideToast();
    service.showCommonDeviceToast = (action) => this.showCommonDeviceToast(action);
    this.holdKeys();
  }

  private showToast(options: ToastOptions): void {
    this.log.log('ToastWidgetComponent showToast', options);
    this.timers.forEach(clearTimeout);
    this.timers = [];
    this.notice.set(options);
    this.fading.set(false);
    if (this.type() !== 'wait') this.after(options.duration || 3000, () => this.hideToast());
    else if (!options.canLeave) {
      const letGo = (notice?: ToastOptions) =>
        notice === options ? { ...options, toastNoEvent: true } : notice;
      this.after(HOLD, () => this.notice.update(letGo));
    }
  }

  private hideToast(delay = 0): void {
    if (delay > 0) {
      this.after(delay, () => this.hideToast());
      return;
    }
    this.fading.set(true);
    this.after(FADE, () => {
      this.notice.set(undefined);
      this.fading.set(false);
    });
  }

  private showCommonDeviceToast(action: 'set' | 'remove'): void {
    this.favourite.set(action);
    setTimeout(() => this.favourite.set(undefined), 2000);
  }

  protected onModalClick({ clientX, clientY }: MouseEvent): void {
    if (this.type() !== 'wait') return this.hideToast();
    if (!this.notice()?.canLeave) return;
    const below = document.elementsFromPoint(clientX, clientY);
    below.find((it): it is HTMLElement => it.matches('vob-nav-bar .start > button'))?.click();
  }

  private after(ms: number, work: () => void): void {
    this.timers.push(setTimeout(work, ms));
  }

  /** The layer can't stop the keyboard, whose Enter would send a form twice. */
  private holdKeys(): void {
    const keys = (['keydown', 'keyup'] as const).map((event) =>
      fromEvent<KeyboardEvent>(document, event, { capture: true }),
    );
    merge(...keys)
      .pipe(takeUntilDestroyed())
      .subscribe((event) => {
        // An alarm lies over the notice.
        const isAbove = (event.target as Element).closest?.('dialog');
        if (!this.holds() || isAbove || (event.key !== 'Enter' && event.key !== ' ')) return;
        event.preventDefault();
        event.stopPropagation();
      });
  }
}
