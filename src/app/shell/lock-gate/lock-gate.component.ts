import { ChangeDetectionStrategy, Component, inject, signal } from '@angular/core';
import { Subscription, of, switchMap, timer } from 'rxjs';
import { BaseDialogComponent } from '../../components/base-dialog/base-dialog.component';
import { BusyButtonComponent } from '../../components/spinner/busy-button.component';
import { CodeBoxesComponent } from '../../components/verification-code/code-boxes.component';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { HttpApiService } from '../../service/api/http-api.service';
import { BIOMETRIC_ERRORS, BiometricsService } from '../../service/biometrics/biometrics.service';
import { CustomToastService } from '../../service/custom-toast.service';
import type { AppEvents } from '../../service/event/app-events';
import { EventBusService } from '../../service/event/event-bus.service';
import { HomeService } from '../../service/home.service';
import { LogService } from '../../service/log.service';
import { type Result, isFresh } from '../../service/model/result';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { WayOut } from '../../service/navigator/way-out';
import { Visit } from '../../utils/visit';
import { Visitors } from '../visitors';

type LockRequest = AppEvents['lock_panel_clicked'];

const DIGITS = 4;
/** The waiting notice or the dialog fades out first. */
const OPEN_AFTER_MS = 500;
/** Nobody stands at the door any more who has rung before that. */
const WAITS_FOR_MS = 60_000;
const NEXT_DOOR_MS = 1000;
const DIALOG_PRIORITY = 99;
/** A phone that a ring has just woken up finds its network within this. */
const WAKES_MS = 3000;
const AGAIN_MS = 500;

/** Why the phone has not even looked who it is. */
const REASONS: Partial<Record<number, string>> = {
  [BIOMETRIC_ERRORS.tooManyAttempts]: 'device.lock_panel.limit_error_tip',
  [BIOMETRIC_ERRORS.notEnrolled]: 'device.lock_panel.no_finger_tip',
};

type BackButtonEvent = CustomEvent<{ register(priority: number, handler: () => void): void }>;

/**
 * Whoever wants to open a lock's page publishes `lock_panel_clicked`. When the account has a second
 * password, the page opens only for a known face or finger, or for the four digits, and only for the
 * lock that was asked about: whoever comes meanwhile has to wait for a question of his own.
 */
@Component({
  selector: 'app-lock-gate',
  templateUrl: './lock-gate.component.html',
  styleUrl: './lock-gate.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  host: { '(document:ionBackButton)': 'onBackButton($event)' },
  imports: [BaseDialogComponent, BusyButtonComponent, CodeBoxesComponent, TranslatePipe],
})
export class LockGateComponent {
  private readonly api = inject(HttpApiService);
  private readonly biometrics = inject(BiometricsService);
  private readonly home = inject(HomeService);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);
  private readonly visitors = inject(Visitors);
  private readonly wayOut = inject(WayOut);

  private request?: LockRequest;
  /** From the tap to the open page. What is still under way when it ends opens nothing. */
  private question?: Visit;
  private waiting: { request: LockRequest; since: number }[] = [];
  private pause = Subscription.EMPTY;
  private check = Subscription.EMPTY;

  protected readonly isOpen = signal(false);
  protected readonly lockName = signal('');
  protected readonly password = signal('');
  protected readonly isChecking = signal(false);
  protected readonly isWrong = signal(false);
  protected readonly DIGITS = DIGITS;

  constructor() {
    const bus = inject(EventBusService);
    bus.subscribe('lock_panel_clicked', (request) => this.onLockPanelClicked(request));
    for (const event of ['home_changed', 'signed_out'] as const) {
      bus.subscribe(event, () => {
        this.waiting = [];
        this.end();
      });
    }
  }

  protected onInput(digits: string): void {
    this.clear();
    this.password.set(digits);
  }

  protected confirm(): void {
    if (this.password().length < DIGITS || this.isChecking()) return;
    this.isChecking.set(true);
    this.check = this.api.checkSecondPsw(this.password()).subscribe((reply) => {
      this.isChecking.set(false);
      if (!isFresh(reply)) this.tellFailure(reply);
      else if (reply.body.correct) this.openPage();
      else this.isWrong.set(true);
    });
    this.question?.add(this.check);
  }

  protected forgot(): void {
    const id = this.request && idOf(this.request);
    const request = this.toast.waitFor(this.api.getSecondPswVerificationCode(), { canLeave: true });
    this.question?.add(
      request.subscribe((reply) => {
        if (reply?.code !== 200) return this.tellFailure(reply);
        this.end();
        this.navigator.open('/manage/lock-security-password', { id, action: 'password_forget' });
      }),
    );
  }

  /** Also the way to the next question. */
  protected end(): void {
    this.question?.unsubscribe();
    this.question = undefined;
    this.clear();
    this.isOpen.set(false);
    this.askNext();
  }

  /** While nothing but the waiting notice is shown, the phone's back button is the way out. */
  protected onBackButton(event: Event): void {
    if (!this.question || this.isOpen()) return;
    (event as BackButtonEvent).detail.register(DIALOG_PRIORITY, () => this.end());
  }

  private onLockPanelClicked(request: LockRequest): void {
    this.log.log('LockGateComponent onLockPanelClicked', request.from);
    // One ring may come by two roads, and an impatient finger taps again.
    if (this.question && isSame(this.request!, request)) return;
    const earlier = this.waiting.find((other) => isSame(other.request, request));
    if (this.question) {
      if (!earlier) this.waiting.push({ request, since: Date.now() });
      return;
    }
    this.waiting = this.waiting.filter((other) => other !== earlier);
    this.ask(request);
  }

  /** A page that has just opened may ask about a visitor: whoever rings elsewhere waits for his answer. */
  private askNext(): void {
    this.pause.unsubscribe();
    const now = Date.now();
    this.waiting = this.waiting.filter(({ since }) => now - since < WAITS_FOR_MS);
    const [next] = this.waiting;
    if (!next || this.question) return;
    if (this.visitors.isAskedAtOther(idOf(next.request))) {
      this.pause = timer(NEXT_DOOR_MS).subscribe(() => this.askNext());
    } else {
      this.waiting.shift();
      this.ask(next.request);
    }
  }

  private ask(request: LockRequest): void {
    const question = new Visit();
    this.question = question;
    this.request = request;
    this.lockName.set(this.home.getDeviceById(idOf(request))?.name ?? '');
    question.add(
      this.toast.waitFor(this.readState()).subscribe((reply) => {
        // Only the answer that there is no second password opens the page without one.
        const { exist, enable } = isFresh(reply) ? reply.body : {};
        if (exist === false || enable === false) this.openPage();
        else if (exist && enable) this.askWho(question);
        else {
          this.tellFailure(reply);
          this.end();
        }
      }),
    );
  }

  private readState(since = Date.now()): ReturnType<HttpApiService['checkSecondPsw']> {
    const again = () =>
      Date.now() - since < WAKES_MS
        ? timer(AGAIN_MS).pipe(switchMap(() => this.readState(since)))
        : of(null);
    return this.api.checkSecondPsw('').pipe(switchMap((reply) => (reply ? of(reply) : again())));
  }

  private askWho(question: Visit): void {
    this.biometrics.isBiometricsAvailable((isAvailable) => {
      if (question.closed) return;
      const isOn = this.biometrics.isFaceIdEnabled() || this.biometrics.isFingerprintEnabled();
      if (!isAvailable || !isOn) {
        this.isOpen.set(true);
        return;
      }
      this.biometrics.startVerify(
        () => question.closed || this.openPage(),
        ({ code }) => question.closed || this.onUnknown(code),
        this.lockName(),
      );
    });
  }

  private onUnknown(code: number): void {
    const reason = REASONS[code];
    if (code === BIOMETRIC_ERRORS.cancelled) this.end();
    else if (reason) this.offerPassword(reason);
    else this.isOpen.set(true);
  }

  private offerPassword(reason: string): void {
    const { question } = this;
    this.toast.showAlertDialog(
      reason,
      '',
      {
        text: 'device.lock_panel.input_pws',
        handler: () => question?.closed || this.isOpen.set(true),
      },
      { text: 'confirm', role: 'cancel', handler: () => question?.closed || this.end() },
    );
  }

  private openPage(): void {
    this.isOpen.set(false);
    const { question } = this;
    question?.after(OPEN_AFTER_MS, () =>
      this.wayOut.follow(() => {
        if (question.closed) return;
        this.show(this.request!);
        this.end();
      }),
    );
  }

  private show({ from, data, roomId, open }: LockRequest): void {
    if (open) {
      open();
    } else if (from === 'equip-card') {
      this.navigator.open(String(data['path']), data, { isFirst: true });
    } else if (from === 'link') {
      // It comes unasked: what the user does beside the home waits under it.
      this.navigator.navigateForward(String(data['path']), data);
    } else {
      this.navigator.navigateForward('/manage/equip/detail', {
        id: data['id'],
        ...(from === 'room-equipment' && { roomId }),
        ...(data['irDeviceId'] ? { irDeviceId: data['irDeviceId'] } : {}),
      });
    }
  }

  private clear(): void {
    this.check.unsubscribe();
    this.password.set('');
    this.isChecking.set(false);
    this.isWrong.set(false);
  }

  private tellFailure(reply: Result | null): void {
    const code = reply && reply.code !== 200 ? reply.code : 'network_error';
    this.toast.showErrorToast(code, reply?.message);
  }
}

/** It would lead to the same page of the same lock. */
const isSame = (one: LockRequest, other: LockRequest) =>
  !!idOf(one) &&
  idOf(one) === idOf(other) &&
  one.data['path'] === other.data['path'] &&
  !one.open === !other.open;

const idOf = ({ data }: LockRequest) => String(data['deviceId'] ?? data['id'] ?? '');
