/*
 * Lists the events of a lock by day and plays their clips. Entering the page or choosing a day
 * empties the list and loads the first page; `loadMore` then goes on from the `next` of the page
 * before, until one comes without it. `onReload` asks for the first page again and merges it in
 * front. The two kinds of request are held apart in `question` and `renewal`, so that each can be
 * dropped when the other makes it pointless.
 */
import { Component, type OnInit, computed, inject, signal } from '@angular/core';
import { ModalController } from '@ionic/angular/modal-controller';
import { Subscription } from 'rxjs';
import { DeviceGoneComponent } from '../../../components/device-gone/device-gone.component';
import type { IconName } from '../../../components/icon/icon.component';
import { accessHeaders } from '../../../components/video-player/clip-access';
import { VideoPlayerComponent } from '../../../components/video-player/video-player.component';
import { WheelPickerComponent } from '../../../components/wheel-picker/wheel-picker.component';
import { InSightDirective } from '../../../directive/in-sight.directive';
import { needsNativePlayer, playNatively } from '../../../platform/native-player';
import { codeOf } from '../../../platform/phone';
import { tuya } from '../../../platform/tuya';
import { CloudClock } from '../../../service/api/cloud-clock';
import { AnalysisService } from '../../../service/analysis.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { KEY_KINDS } from '../../../service/device/lock-key-kinds';
import { isTuyaLock } from '../../../service/device/type-lists';
import { LogService } from '../../../service/log.service';
import { TextService } from '../../../service/text.service';
import { UserInfoService } from '../../../service/user/user-info.service';
import { DevicePage } from '../../share/device-page';
import { ShareModule } from '../../share/share.module';
import { isM137 } from '../lock/lock-state';
import { byDay, daysToChoose, formatDate, formatTime } from './history-days';
import type { EventFace, LockEvent, UnboundKey } from './lock-events';
import { LockLog, type LogPage } from './lock-log';

const ICONS: Record<EventFace, IconName> = {
  unlocked: 'lock_unlocked',
  locked: 'lock_locked',
  bell: 'lock_bell',
  alarm: 'lock_alarm',
  keyAdded: 'lock_key_added',
  keyDeleted: 'lock_key_deleted',
};

/**
 * Dates are compared as numbers because two `Date` objects are never `===`. An event without a
 * date matches none, not even itself, since `Number(undefined)` is NaN.
 */
const isSame = (one: LockEvent, other: LockEvent) =>
  one.content === other.content && Number(one.date) === Number(other.date);

/** Who came and went, day by day, with the clips that the lock has recorded. */
@Component({
  selector: 'app-lock-event-history',
  templateUrl: './lock-event-history.component.html',
  styleUrl: './lock-event-history.component.scss',
  imports: [ShareModule, DeviceGoneComponent, InSightDirective, WheelPickerComponent],
})
export class LockEventHistoryComponent extends DevicePage implements OnInit {
  private readonly analysis = inject(AnalysisService);
  private readonly clock = inject(CloudClock);
  private readonly lockLog = inject(LockLog);
  private readonly log = inject(LogService);
  private readonly modals = inject(ModalController);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserInfoService);
  /**
   * Has to stand below `texts`, which it reads while the fields are set up. Without a language it
   * takes the default locale of the runtime.
   */
  private readonly dayTitle = new Intl.DateTimeFormat(this.texts.language || undefined, {
    weekday: 'long',
    month: 'long',
    day: 'numeric',
  });
  private readonly dateWords = ['year', 'month', 'day'].map(
    (part) => this.texts.find(`device.lock_panel.${part}`) ?? '',
  ) as [string, string, string];
  /**
   * Both start out empty, so `unsubscribe` can be called before there was a request.
   */
  private question = Subscription.EMPTY;
  private renewal = Subscription.EMPTY;
  /** Nothing while all days are shown. */
  private chosenDay?: string;
  /**
   * Where the following page begins. Undefined asks for the first page, and after a page has come
   * it means that there are no more.
   */
  private next?: string;

  readonly device = computed(() => this.findDevice(this.deviceId()));
  readonly isTuya = computed(() => isTuyaLock(this.device().type));
  readonly keepsClipsBriefly = computed(() => this.isTuya() && !isM137(this.device()));
  readonly historys = signal<LockEvent[]>([]);
  readonly state = signal<'loading' | 'more' | 'ended' | 'failed'>('loading');
  /** What is shown may lack the newest. */
  readonly isOld = signal(false);
  readonly selectedDate = signal('');
  readonly choices = signal<{ label: string; value: string }[]>([]);

  protected readonly icons = ICONS;
  /**
   * Grouped anew from the whole list at each change, so a day that is spread over two pages still
   * gets one title.
   */
  protected readonly days = computed(() =>
    byDay(this.historys()).map(({ date, events }) => ({
      title: date && this.dayTitle.format(date),
      rows: events.map((event) => ({
        event,
        day: event.date && formatDate(event.date, this.dateWords),
        time: event.date && formatTime(event.date),
      })),
    })),
  );

  ngOnInit(): void {
    this.analysis.onEvent('panelView', { deviceId: this.deviceId(), type: 'Lock', panel: 'logs' });
  }

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.offerDays();
    this.loadFromScratch();
  }

  /** What has come meanwhile is put before the rest, in which the user may have scrolled far. */
  protected override onReload(): void {
    // With a day chosen, offering the days again would set the selection back to today while the
    // list still shows the chosen day.
    if (!this.chosenDay) this.offerDays();
    this.renewal.unsubscribe();
    this.isOld.set(false);
    this.renewal = this.lockLog.read(this.device(), this.chosenDay).subscribe((page) => {
      if (!page) return this.isOld.set(true);
      const last = page.events.at(-1);
      // Looks for the place where the new page meets the list. With a page E, D, C and a list D,
      // C, B, A, the last event C is found at 1, so the page is followed by B, A. `next` stays, as
      // the older end has not moved.
      const known = this.historys().findIndex((event) => last && isSame(event, last));
      if (known >= 0) {
        this.historys.update((earlier) => [...page.events, ...earlier.slice(known + 1)]);
      } else {
        // Without an overlap there may be a gap, so the list starts over from this page. A
        // `loadMore` still open belongs to the old list and would append to the new one.
        this.question.unsubscribe();
        this.show(page, []);
      }
    });
    this.visit.add(this.renewal);
  }

  onDateChange(day: string): void {
    if (day === this.selectedDate()) return;
    this.selectedDate.set(day);
    this.loadFromScratch(day);
  }

  /** A newer question takes the place of one that is still open. */
  loadMore(): void {
    this.question.unsubscribe();
    this.state.set('loading');
    const reply = this.lockLog.read(this.device(), this.chosenDay, this.next);
    this.question = reply.subscribe((page) => {
      // A failed read leaves `next` and the list alone, so calling `loadMore` again asks for the
      // same page.
      if (page) this.show(page, this.historys());
      else this.state.set('failed');
    });
    this.visit.add(this.question);
  }

  async replay(event: LockEvent): Promise<void> {
    // Kept before the first wait, so that a failure is only told during the visit in which the
    // clip was asked for.
    const { visit } = this;
    try {
      const { iotId = '' } = this.device();
      // Media go before a video address when an event has both; with neither, nothing happens.
      if (event.media) await tuya.showMediaInMessage({ iotId, ...event.media });
      else if (event.videoUrl) await this.playVideo(event.videoUrl);
    } catch (error) {
      // The words of an error may hold the address, and with it a signature.
      this.log.warn('LockEventHistoryComponent replay', codeOf(error));
      if (!visit.closed) this.toast.showFailToast(this.texts.get('video.cannot_play'));
    }
  }

  bindKeyUser({ kind, addr, source }: UnboundKey): void {
    const { phrase, opmode, opmodeOfM137 = opmode } = KEY_KINDS[kind];
    // A kind without an `opmodeOfM137` uses its `opmode` for both sorts of lock. With opmode 1 and
    // addr 5 the id is "1-5".
    const unlockId = `${isM137(this.device()) ? opmodeOfM137 : opmode}-${addr}`;
    // Carries either the `source` or the `unlockId`, not both.
    const key = {
      isDefault: true,
      lockUserName: this.texts.get('device.lock_panel.unbound_user'),
      addr,
      alias: this.texts.get(phrase).trim() + addr,
      ...(source ? { source } : { unlockId }),
    };
    const deviceId = this.deviceId();
    this.navigator.open('/device/lock-unlock-mode-detail', { deviceId, type: kind, key });
  }

  private offerDays(): void {
    const days = daysToChoose(this.clock.now());
    this.choices.set(days.map((day) => ({ label: day, value: day })));
    // Only marks the newest day in the picker; `chosenDay` is not touched, so this does not narrow
    // the list.
    this.selectedDate.set(days[0]);
  }

  private loadFromScratch(day?: string): void {
    // A renewal still open would put events of the former choice into the new list. `loadMore`
    // drops the open question itself.
    this.renewal.unsubscribe();
    this.chosenDay = day;
    this.next = undefined;
    this.isOld.set(false);
    this.historys.set([]);
    if (this.device().id) this.loadMore();
  }

  private show({ events, next }: LogPage, earlier: readonly LockEvent[]): void {
    this.next = next;
    // With nothing before it, this is the first page, just read, so the mark can go.
    if (!earlier.length) this.isOld.set(false);
    this.historys.set([...earlier, ...events]);
    this.state.set(next ? 'more' : 'ended');
  }

  private async playVideo(videoUrl: string): Promise<void> {
    const token = this.user.getAccessToken() ?? '';
    if (needsNativePlayer()) {
      return playNatively(videoUrl, accessHeaders(videoUrl, videoUrl, token));
    }
    const { visit } = this;
    const player = await this.modals.create({
      component: VideoPlayerComponent,
      componentProps: { videoUrl, token },
    });
    await player.present();
    // Leaving the page closes the player. If the visit ended while the player was being opened,
    // `add` runs this at once, which is why the visit is taken before the waits.
    visit.add(() => void player.dismiss());
  }
}
