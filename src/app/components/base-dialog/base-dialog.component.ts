import {
  ChangeDetectionStrategy,
  Component,
  DestroyRef,
  ElementRef,
  type OnChanges,
  type OnInit,
  type SimpleChanges,
  afterRenderEffect,
  booleanAttribute,
  computed,
  inject,
  input,
  model,
  output,
  signal,
  viewChild,
} from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { fromEvent } from 'rxjs';
import { phoneKind } from '../../platform/phone';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { CustomToastService } from '../../service/custom-toast.service';
import { leaveBehind } from './leave-behind';
import { OpenDialogs } from './open-dialogs';

/** One less than the toolkit's alerts, which lie over dialogs. */
const BACK_BUTTON_PRIORITY = 99;

type BackButtonEvent = CustomEvent<{ register(priority: number, handler: () => unknown): void }>;

let lastLabel = 0;

/**
 * The frame of every dialog: `<base-dialog [(visible)]="helpVisible">…</base-dialog>`.
 * What stands inside is the page's own, laid out with "dialog-header", "dialog-body", "dialog-footer".
 */
@Component({
  selector: 'base-dialog',
  templateUrl: './base-dialog.component.html',
  styleUrl: './base-dialog.component.scss',
  imports: [TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: {
    '[class.open]': 'visible()',
    '(document:ionBackButton)': 'onBackButton($event)',
  },
})
export class BaseDialogComponent implements OnChanges, OnInit {
  readonly visible = model(false);
  /** What a dialog without a header is called; a key of the texts. */
  readonly label = input('');
  /** "white", or "black" for waiting and progress. */
  readonly theme = input('white');
  /** "anchored" is for menus: at their `--inset`, over a page that is not dimmed. */
  readonly position = input<'middle' | 'bottom' | 'anchored'>('middle');
  /** Without the backdrop the page stays usable. */
  readonly showModal = input(true, { transform: booleanAttribute });
  /** Whether a tap beside the dialog closes it; not when it needs an answer. */
  readonly canClickModal = input(true, { transform: booleanAttribute });
  /** A card that keeps a gap from the bottom edge. */
  readonly modal = input(false, { transform: booleanAttribute });
  readonly size = input<'small' | 'middle' | 'grid'>('middle');
  /** "true" when the page shows in the home page's side pane. */
  readonly sideMode = input('false');

  /** A tap beside the dialog has closed it. */
  readonly hide = output<true>();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly openDialogs = inject(OpenDialogs);
  private readonly toast = inject(CustomToastService);
  private readonly frame = viewChild<ElementRef<HTMLElement>>('frame');
  private readonly platform = signal<'ios' | 'android'>('ios');
  /** A page may lie in another one, which comes back without it. */
  private readonly leftPages = signal<readonly EventTarget[]>([]);
  protected readonly look = computed(
    () =>
      `theme-${this.theme()} position-${this.position()} size-${this.size()} ` +
      `position-${this.position()}-${this.platform()}`,
  );

  /** Where the dialog stands in its page, while it lies at the app's root. */
  private place?: Comment;
  private focusedBefore?: HTMLElement;

  constructor() {
    this.followPage();
    afterRenderEffect(() =>
      this.visible() && !this.leftPages().length ? this.lift() : this.settle(),
    );
    inject(DestroyRef).onDestroy(() => {
      this.settle();
      this.element.remove();
    });
  }

  /** What stands inside still is as it was. */
  ngOnChanges({ visible }: SimpleChanges): void {
    if (this.place && visible && !visible.currentValue) leaveBehind(this.element);
  }

  ngOnInit(): void {
    if (this.sideMode() === 'true' && phoneKind() === 'android') this.platform.set('android');
  }

  onClose(): void {
    this.visible.set(false);
  }

  protected onTapBeside(): void {
    if (!this.openDialogs.isSecondTap()) this.onClickModal();
  }

  onClickModal(): void {
    if (!this.canClickModal()) return;
    this.onClose();
    this.hide.emit(true);
  }

  /**
   * The phone's back button does what a tap beside the dialog does: nothing, if it wants an answer.
   * Only from a wait it is still the way out of the page. What is being saved is heard out.
   */
  protected onBackButton(event: Event): void {
    const isWait = this.theme() === 'black' && !this.canClickModal();
    if (!this.showModal() || isWait || !this.openDialogs.isTop(this.element)) return;
    const close = () => this.toast.isHolding() || this.onClickModal();
    (event as BackButtonEvent).detail.register(BACK_BUTTON_PRIORITY, close);
  }

  private lift(): void {
    const frame = this.frame()?.nativeElement;
    if (this.place || !frame) return;
    this.focusedBefore = document.activeElement as HTMLElement;
    this.place = document.createComment('dialog');
    this.element.replaceWith(this.place);
    this.openDialogs.add(this.element, this.showModal());
    const header = frame.querySelector('.dialog-header');
    if (header) {
      header.id ||= `dialog-${++lastLabel}`;
      frame.setAttribute('aria-labelledby', header.id);
    }
    frame.focus({ preventScroll: true });
  }

  private settle(): void {
    if (!this.place) return;
    this.openDialogs.remove(this.element);
    this.place.replaceWith(this.element);
    this.place = undefined;
    this.focusedBefore?.focus({ preventScroll: true });
  }

  /** A page that is left takes its dialog along, and shows it again when it comes back; but no menu. */
  private followPage(): void {
    for (const event of ['ionViewWillLeave', 'ionViewWillEnter']) {
      // These events don't bubble.
      fromEvent(document, event, { capture: true })
        .pipe(takeUntilDestroyed())
        .subscribe(({ target }) => {
          if (!target || !(target as Node).contains(this.place ?? this.element)) return;
          const others = this.leftPages().filter((page) => page !== target);
          const isLeft = event === 'ionViewWillLeave';
          this.leftPages.set(isLeft ? [...others, target] : others);
          // While its page rests, a menu doesn't hear that it was closed.
          if (isLeft && this.position() === 'anchored') this.visible.set(false);
        });
    }
  }
}
