import { Directive, computed, inject, input, signal } from '@angular/core';
import { CustomToastService } from '../../../service/custom-toast.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { NavigatorService, type PageParams } from '../../../service/navigator/navigator.service';
import { SCREEN_PARTS, type ScreenPart } from '../../../service/touch-panel/screen';
import { groupsByFrame } from '../../../utils/frame-by-frame';
import { type Offer, ScreenOffers, withKeys } from './screen-offers';

const PER_FRAME = 24;

/** The parameter in which the page that sorts is handed each part. */
export const HANDED_AS = {
  param: 'mainParams',
  scene: 'sortScenes',
  device: 'sortDevices',
} as const;

/** Keys of texts; `tooMany` is one of "errors". */
export interface PickerWords {
  title: string;
  tip?: string;
  none: string;
  tooMany: string;
}

/** A page that chooses what one part of a touch panel's screen shows. The next one sorts and saves it. */
@Directive()
export abstract class ScreenPicker {
  protected readonly navigator = inject(NavigatorService);
  private readonly offers = inject(ScreenOffers);
  private readonly toast = inject(CustomToastService);
  private readonly uiData = inject(UIDataService);

  /** The panel's serial number. */
  readonly id = input('');

  protected abstract readonly part: ScreenPart;
  protected abstract readonly words: PickerWords;

  /** Until the first tap, the choice is what the panel shows. */
  private readonly picked = signal<string[] | undefined>(undefined);
  /** What it showed then, as far as this phone knew it: the rest stays. */
  private opened?: string[];
  protected readonly rooms = computed(() => this.offers.byRoom(this.part));
  protected readonly drawn = groupsByFrame(this.rooms, PER_FRAME);
  /** Before that, the home only seems to have nothing for the panel. */
  protected readonly isKnown = computed(() =>
    this.uiData.isKnown(this.part === 'scene' ? 'scenes' : 'things'),
  );
  protected readonly places = computed(() => SCREEN_PARTS[this.part].places);
  protected readonly chosen = computed(() =>
    withKeys(
      this.rooms().flatMap(({ entries }) => entries),
      this.picked() ?? this.stored(),
    ),
  );
  protected readonly keys = computed(() => this.chosen().map(({ key }) => key));

  onBack(): void {
    this.navigator.pop();
  }

  protected stored(): string[] {
    return this.offers.shownOn(this.id(), this.part);
  }

  /** Only the page of a panel that is being added can be skipped. */
  protected canSkip(): boolean {
    return false;
  }

  protected onSkip(): void {
    // See `canSkip`.
  }

  protected onToggle({ key }: Offer, tap: Event): void {
    const keys = this.keys();
    this.opened ??= keys;
    if (keys.includes(key)) {
      this.picked.set(keys.filter((other) => other !== key));
    } else if (keys.length < this.places()) {
      this.picked.set([...keys, key]);
    } else {
      tap.preventDefault();
      this.toast.showErrorToast(this.words.tooMany);
    }
  }

  protected onNext(params?: PageParams): void {
    this.navigator.navigateForward('/manage/first-page-sort', {
      id: this.id(),
      sortType: this.part,
      [HANDED_AS[this.part]]: this.itemsOf(this.keys()),
      opened: this.itemsOf(this.opened ?? this.keys()),
      ...params,
    });
  }

  private itemsOf(keys: readonly string[]) {
    const offers = this.rooms().flatMap(({ entries }) => entries);
    return withKeys(offers, keys).map(({ item }) => item);
  }
}
