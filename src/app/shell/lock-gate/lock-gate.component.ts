import { ChangeDetectionStrategy, Component, computed, inject, signal } from '@angular/core';
import { BaseDialogComponent } from '../../components/base-dialog/base-dialog.component';
import { TranslatePipe } from '../../pipes/translate.pipe';
import { HttpApiService } from '../../service/api/http-api.service';
import { BiometricsService } from '../../service/biometrics/biometrics.service';
import { CustomToastService } from '../../service/custom-toast.service';
import type { AppEvents } from '../../service/event/app-events';
import { EventBusService } from '../../service/event/event-bus.service';
import { LogService } from '../../service/log.service';
import { NavigatorService } from '../../service/navigator/navigator.service';

type LockRequest = AppEvents['lock_panel_clicked'];

const DIGITS = 4;
/** The waiting notice or the dialog fades out first. */
const OPEN_AFTER_MS = 500;

/** What the phone's check of a face or finger can end with. */
const TOO_MANY_ATTEMPTS = -111;
const NONE_ENROLLED = -106;

/**
 * Whoever wants to open a lock's page publishes `lock_panel_clicked`. When the account has a second
 * password, the page opens only for a known face or finger, or for the four digits.
 */
@Component({
  selector: 'lock-gate',
  templateUrl: './lock-gate.component.html',
  styleUrl: './lock-gate.component.scss',
  changeDetection: ChangeDetectionStrategy.OnPush,
  imports: [BaseDialogComponent, TranslatePipe],
})
export class LockGateComponent {
  private readonly api = inject(HttpApiService);
  private readonly biometrics = inject(BiometricsService);
  private readonly log = inject(LogService);
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);
  private request?: LockRequest;

  protected readonly isOpen = signal(false);
  protected readonly password = signal('');
  protected readonly isWrong = signal(false);
  protected readonly focused = signal(false);
  protected readonly boxes = computed(() =>
    Array.from({ length: DIGITS }, (_, index) => ({
      digit: this.password()[index] ?? '',
      isNext: this.focused() && index === this.password().length,
    })),
  );

  constructor() {
    const bus = inject(EventBusService);
    bus.subscribe('lock_panel_clicked', (request) => this.onLockPanelClicked(request));
  }

  protected onInput(input: HTMLInputElement): void {
    input.value = input.value.replace(/\D/g, '').slice(0, DIGITS);
    this.password.set(input.value);
    this.isWrong.set(false);
  }

  protected confirm(): void {
    if (this.password().length < DIGITS) return;
    this.api.checkSecondPsw(this.password()).subscribe((reply) => {
      if (reply?.code !== 200) {
        this.toast.showErrorToast(reply?.code ?? 'network_error', reply?.message);
      } else if (reply.body.correct) {
        this.reset(false);
        this.openPage();
      } else {
        this.isWrong.set(true);
      }
    });
  }

  protected forgot(): void {
    this.toast.showWaitToast();
    this.api.getSecondPswVerificationCode().subscribe((reply) => {
      if (reply?.code !== 200) {
        this.toast.showErrorToast(reply?.code ?? 'network_error', reply?.message);
        return;
      }
      this.toast.hideToast();
      this.reset(false);
      const { from, data } = this.request!;
      this.navigator.open('/manage/lock-security-password', {
        id: from === 'equip-card' ? data['deviceId'] : data['id'],
        action: 'password_forget',
      });
    });
  }

  protected reset(isOpen: boolean): void {
    this.password.set('');
    this.isWrong.set(false);
    this.isOpen.set(isOpen);
  }

  private onLockPanelClicked(request: LockRequest): void {
    this.log.log('LockGateComponent onLockPanelClicked', request.from);
    this.request = request;
    this.toast.showWaitToast();
    this.api.checkSecondPsw('').subscribe((reply) => {
      // Only the answer that there is no second password opens the page without one.
      if (reply?.code !== 200) {
        this.toast.showErrorToast(reply?.code ?? 'network_error', reply?.message);
        return;
      }
      this.toast.hideToast();
      if (reply.body.exist && reply.body.enable) this.askWho();
      else this.openPage();
    });
  }

  private askWho(): void {
    this.biometrics.isBiometricsAvailable((isAvailable) => {
      const isOn = this.biometrics.isFaceIdEnabled() || this.biometrics.isFingerprintEnabled();
      if (!isAvailable || !isOn) {
        this.reset(true);
        return;
      }
      this.biometrics.startVerify(
        () => this.openPage(),
        (error) => this.onUnknown(error?.code),
      );
    });
  }

  private onUnknown(code?: number): void {
    if (code === undefined) this.reset(true);
    else if (code === TOO_MANY_ATTEMPTS) this.offerPassword('device.lock_panel.limit_error_tip');
    else if (code === NONE_ENROLLED) this.offerPassword('device.lock_panel.no_finger_tip');
    else this.log.log('LockGateComponent verify', code);
  }

  private offerPassword(reason: string): void {
    this.toast.showAlertDialog(
      reason,
      '',
      { text: 'device.lock_panel.input_pws', handler: () => this.reset(true) },
      { text: 'confirm', role: 'cancel' },
    );
  }

  private openPage(): void {
    const { from, data, roomId, open } = this.request!;
    setTimeout(() => {
      if (open) {
        open();
      } else if (from === 'equip-card') {
        this.navigator.open(String(data['path']), data, { isFirst: true });
      } else {
        this.navigator.navigateForward('/manage/equip/detail', {
          id: data['id'],
          ...(from === 'room-equipment' && { roomId }),
          ...(data['irDeviceId'] ? { irDeviceId: data['irDeviceId'] } : {}),
        });
      }
    }, OPEN_AFTER_MS);
  }
}
