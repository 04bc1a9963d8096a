import { Directive, type OnDestroy, inject, input } from '@angular/core';
import { BOUND_ELSEWHERE } from '../../../service/api/bind-in-cloud';
import { CustomToastService, type TextCode } from '../../../service/custom-toast.service';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { HomeService } from '../../../service/home.service';
import { TextService } from '../../../service/text.service';
import { Visit } from '../../../utils/visit';
import { VisitedPage } from '../../share/visited-page';

/** How long a notice stands before the page that it is about is left. */
export const READING_MS = 3_000;

/** A step on the way of a Wi-Fi or Bluetooth device into the home. Nothing of it acts once it is left. */
@Directive()
export abstract class SetUpPage extends VisitedPage implements OnDestroy {
  readonly type = input('');
  readonly roomId = input('');

  protected readonly toast = inject(CustomToastService);
  protected readonly texts = inject(TextService);
  protected readonly home = inject(HomeService);
  protected readonly updates = inject(GlobalUpdateService);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.onShow?.();
  }

  ngOnDestroy(): void {
    this.visit.unsubscribe();
  }

  /** The page's work begins, also when the user comes back to it. */
  protected onShow?(): void;

  /** A callback that does nothing when it is called after this visit, or this part of it. */
  protected whileShown<A extends unknown[]>(work: (...args: A) => void, visit = this.visit) {
    return (...args: A): void => void (visit.closed || work(...args));
  }

  /** A part of the visit that can be ended by itself. */
  protected begin(): Visit {
    const part = new Visit();
    this.visit.add(part);
    return part;
  }

  /** Such a part, with a waiting notice for as long as it lasts. */
  protected wait(text?: string): Visit {
    this.toast.showWaitToast(text && this.texts.get(text), { canLeave: true });
    const waiting = this.begin();
    waiting.add(() => this.toast.hideToast());
    return waiting;
  }

  protected fail(text: string, ms?: number): void {
    this.toast.showFailToast(this.texts.get(text), ms);
  }

  /** Tells why the cloud won't bind the device. */
  protected presentAlertMessage(told: TextCode, handler?: () => void): void {
    const code = told === BOUND_ELSEWHERE ? `${told}_gateway` : told;
    const text = this.texts.find(`errors.${code}`) ?? this.texts.get('errors.invalid_code') + code;
    const advice = this.texts.find(`errors.${code}_text`);
    const [header, message] = advice ? [text, advice] : ['', text];
    this.toast.showAlertDialog(header, message, { text: 'get_it', handler }, undefined, false);
  }

  /**
   * The repetition of a request whose yes was lost is refused: the home has the device then.
   * @param refused hears whether the cloud has told what the home has
   */
  protected ifRefused(
    id: string,
    isThere: () => void,
    refused: (isKnown: boolean) => void,
    part: Visit,
  ): void {
    const decide = this.whileShown(
      (isKnown?: boolean) => (this.home.getDeviceById(id) ? isThere() : refused(!!isKnown)),
      part,
    );
    this.updates.getThingShadowByHttp(decide, decide);
  }

  protected backToTip(): void {
    this.navigator.navigateBack('/device/device-config-tip');
  }

  /** The device is in the home. A room that has gone in the meantime is left out. */
  protected openNaming(
    id: string,
    more: { name?: string; type?: string; homeId?: string } = {},
  ): void {
    const { type = this.type() } = more;
    this.navigator.navigateForward('/device/device-detail-wifi', {
      id,
      roomId: this.home.getRooms().find((room) => room.id === this.roomId())?.id,
      name: this.texts.get(`device_type.${type}`),
      type,
      ...more,
    });
  }
}
