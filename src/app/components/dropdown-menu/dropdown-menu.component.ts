import {
  ChangeDetectionStrategy,
  Component,
  ElementRef,
  afterRenderEffect,
  booleanAttribute,
  computed,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from '@angular/core';
import { SecurityDirective } from '../../directive/security.directive';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { BaseDialogComponent } from '../base-dialog/base-dialog.component';
import { IconComponent } from '../icon/icon.component';
import { type MenuPlace, placeMenu } from './place-menu';

export interface DropdownOption<T = unknown> {
  value: T;
  /** Shown as it is. */
  label: string;
  /** Runs when the entry is chosen; the menu then tells no `change`. */
  callback?: () => void;
  disable?: boolean;
  fontStyle?: 'bold' | 'gray';
}

const MIN_WIDTHS = { normal: 200, large: 240 };
const ROW_HEIGHT = 48;
const SEARCH_FROM = 9;

/**
 * A list that drops down from what the page puts inside, which becomes the button that opens it:
 * `<dropdown-menu [options]="menu"><app-icon name="more" /><span class="sr-only">…</span></dropdown-menu>`.
 */
@Component({
  selector: 'dropdown-menu',
  templateUrl: './dropdown-menu.component.html',
  styleUrl: './dropdown-menu.component.scss',
  imports: [BaseDialogComponent, IconComponent, SecurityDirective, TranslatePipe],
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '(window:resize)': 'follow()' },
})
export class DropdownMenuComponent<T = unknown> {
  readonly options = input<readonly DropdownOption<T>[]>([]);
  /** The entry of this value is marked. The page moves the mark, not the menu. */
  readonly value = input<unknown>(0);
  /** The edge of the button with which the list is aligned. */
  readonly position = input<'left' | 'right'>('left');
  /** How wide the list is at least; longer words make it wider. */
  readonly size = input<'normal' | 'large'>('normal');
  /** Offers a search as soon as the list is long. */
  readonly searchVisible = input(false, { transform: booleanAttribute });

  // eslint-disable-next-line @angular-eslint/no-output-native -- no native event of this name leaves the menu
  readonly change = output<T>();

  protected readonly isOpen = signal(false);
  protected readonly search = signal('');
  protected readonly place = signal<MenuPlace | undefined>(undefined);
  /** As they were when the list was opened: nothing moves under the finger. */
  private readonly offered = signal<readonly DropdownOption<T>[]>([]);
  protected readonly shown = computed(() =>
    this.offered().filter(({ label }) => label.includes(this.search())),
  );
  protected readonly hasSearch = computed(
    () => this.searchVisible() && this.offered().length >= SEARCH_FROM,
  );
  protected readonly hasMark = computed(() =>
    this.offered().some(({ value }) => value === this.value()),
  );
  protected readonly minWidth = computed(() => MIN_WIDTHS[this.size()]);
  /** That of its words when the list was opened: a search doesn't change it. */
  protected readonly width = signal<number | undefined>(undefined);

  private readonly trigger = viewChild.required<ElementRef<HTMLElement>>('trigger');
  private readonly list = viewChild<ElementRef<HTMLElement>>('list');
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    // The dialog around the list takes the focus first.
    afterRenderEffect({ read: () => this.isOpen() && this.focusFirst() });
    afterRenderEffect({ read: () => this.isOpen() && untracked(() => this.measure()) });
  }

  onToggleVisible(event: Event): void {
    event.stopPropagation();
    this.offered.set(this.options());
    this.search.set('');
    this.width.set(undefined);
    this.isOpen.update((isOpen) => !isOpen);
    this.follow();
  }

  onFilterChanged(event: Event): void {
    this.search.set((event.target as HTMLInputElement).value);
  }

  onSelectOption(option: DropdownOption<T>, event: Event): void {
    event.stopPropagation();
    if (option.disable) return;
    this.hide();
    if (option.callback) option.callback();
    else this.change.emit(option.value);
  }

  hide(): void {
    this.isOpen.set(false);
  }

  /** Keeps the list at its button when the phone is turned, or its keyboard opens. */
  protected follow(): void {
    if (!this.isOpen()) return;
    const { top, left, bottom, right } = this.trigger().nativeElement.getBoundingClientRect();
    const styles = getComputedStyle(this.element);
    const height = ROW_HEIGHT * (this.offered().length + Number(this.hasSearch()));
    const width = this.width() ?? this.minWidth();
    this.place.set(
      placeMenu({ top, left, bottom, right }, { width, height }, this.position(), {
        top: parseFloat(styles.getPropertyValue('--statusbar')) || 0,
        left: 0,
        right: innerWidth,
        bottom: innerHeight,
      }),
    );
  }

  protected onKey(event: KeyboardEvent): void {
    const entries = this.entries();
    const current = entries.indexOf(document.activeElement as HTMLElement);
    const next = {
      ArrowDown: (current + 1) % entries.length,
      ArrowUp: current > 0 ? current - 1 : entries.length - 1,
      Home: 0,
      End: entries.length - 1,
    }[event.key];
    if (event.key === 'Tab') this.hide();
    else if (next === undefined) return;
    else entries[next]?.focus();
    event.preventDefault();
  }

  private measure(): void {
    const words = this.list()?.nativeElement.getBoundingClientRect().width ?? 0;
    this.width.set(Math.max(this.minWidth(), Math.ceil(words)));
    this.follow();
  }

  private entries(): HTMLElement[] {
    return [...(this.list()?.nativeElement.querySelectorAll('button') ?? [])];
  }

  protected focusFirst(event?: Event): void {
    event?.preventDefault();
    const entries = this.entries();
    const marked = entries.find((entry) => entry.ariaChecked === 'true');
    (marked ?? entries[0])?.focus({ preventScroll: !marked });
  }
}
