/*
 * Runs the live view of a video lock: connecting, sound and voice, pictures, unlocking, and
 * leaving when nobody is watching. A visit of the page holds one attempt after another, and each
 * attempt owns its `LockCall`, its timers and its waiting notice, so closing the attempt ends them
 * together. The path runs from the microphone question through `startViewer` and `dial` to `show`.
 * Answers may arrive after a page or an attempt has ended, so the callbacks check for that before
 * they act.
 */
import {
  Component,
  type ElementRef,
  computed,
  inject,
  input,
  signal,
  viewChild,
} from '@angular/core';
import { isPhone } from '../../../platform/phone';
import { setStatusBarText } from '../../../platform/status-bar';
import { AnalysisService } from '../../../service/analysis.service';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { ConfirmCommandService } from '../../../service/cmd/confirm-command.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { isK481Lock } from '../../../service/device/type-lists';
import { CmdMgrEvent } from '../../../service/event/cmd-events';
import { LogService } from '../../../service/log.service';
import { PermissionService } from '../../../service/permission.service';
import { UserInfoService } from '../../../service/user/user-info.service';
import type { NatType } from '../../../service/webrtc-signalling';
import { type IceSetup, WebrtcService } from '../../../service/webrtc.service';
import { lockPayload } from '../../../service/lock/lock-payload';
import { Visit } from '../../../utils/visit';
import { DevicePage } from '../../share/device-page';
import { ShareModule } from '../../share/share.module';
import { RemoteUnlock } from '../lock/remote-unlock';
import { Keepsakes } from './keepsakes';
import { LockCall, type SignallingMessage } from './lock-call';

const CONNECT_WITHIN_MS = 20_000;
const UNLOCK_WITHIN_MS = 20_000;
/** The first pictures come a while after the connection. */
const SETTLE_MS = 2000;
const RETRY_AFTER_MS = 1000;
const LEAVE_AFTER_MS = 3000;
/** In seconds: the lock saves its battery when nobody says that he still watches. */
const ASK_AFTER = 25;
/**
 * Counted from the same start as `ASK_AFTER`, so the question stands for 30 - 25 = 5 seconds
 * before the page closes.
 */
const AWAKE_FOR = 30;

/** Who stands at the door of the video lock: look, talk, and let him in. */
@Component({
  selector: 'app-lock-video',
  templateUrl: './lock-video.component.html',
  styleUrl: './lock-video.component.scss',
  imports: [ShareModule],
  providers: [Keepsakes, RemoteUnlock],
})
export class LockVideoComponent extends DevicePage {
  private readonly analysis = inject(AnalysisService);
  private readonly api = inject(CmdApiService);
  private readonly commands = inject(ConfirmCommandService);
  private readonly log = inject(LogService);
  private readonly permission = inject(PermissionService);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserInfoService);
  private readonly webrtc = inject(WebrtcService);
  protected readonly keepsakes = inject(Keepsakes);
  protected readonly unlocking = inject(RemoteUnlock);

  private readonly video = viewChild.required<ElementRef<HTMLVideoElement>>('video');
  /** From the set-up to the retry, or to the end of the visit. */
  private attempt = new Visit();
  /**
   * Undefined between attempts. Callbacks compare it with the call they were started for, to
   * notice that it has been replaced.
   */
  private call?: LockCall;
  private mayTalk = true;
  /**
   * Seconds since the user last did something that counts as watching; his taps on sound, album
   * and recording set it back to 0.
   */
  private readonly idleSeconds = signal(0);

  readonly natType = input<NatType>('STUN/TURN');

  readonly device = computed(() => this.findDevice(this.deviceId()));
  readonly state = signal<'waiting' | 'previewing' | 'disconnected'>('waiting');
  readonly isTalking = signal(false);
  readonly isMute = signal(false);
  readonly isMutate = signal(false);
  readonly asksForVoice = signal(false);
  readonly asksToStay = computed(() => this.idleSeconds() >= ASK_AFTER);
  /**
   * After 25 idle seconds it stands at 5; `countIdle` leaves the page when it reaches 0.
   */
  readonly secondsLeft = computed(() => AWAKE_FOR - this.idleSeconds());

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const { visit } = this;
    const deviceId = this.deviceId();
    this.analysis.onEvent('panelView', { deviceId, type: 'Lock_K481', panel: 'video' });
    this.state.set('waiting');
    setStatusBarText('light');
    // Added to the visit, so the dark text returns however the visit ends.
    visit.add(() => setStatusBarText('dark'));
    this.askForMicrophone(() => this.startViewer());
  }

  retryConnect(): void {
    // The attempt stays closed until the next one starts a second later, so a second tap in that
    // time doesn't start another.
    if (this.attempt.closed) return;
    this.attempt.unsubscribe();
    this.webrtc.kinesisVideoClient = null;
    this.visit.after(RETRY_AFTER_MS, () => this.startViewer());
  }

  mic(): void {
    if (!this.mayChangeSound()) return;
    const { call } = this;
    // The first tap may come before there is a microphone. It is opened then, and `openMicrophone`
    // calls this method again, which now gets past this line and switches the voice on.
    if (call && !call.hasMicrophone) return this.askForMicrophone(() => this.openMicrophone(call));
    this.setTalking(!this.isTalking());
    // Who talks wants to hear the reply, so talking lifts the mute; ending the talk leaves the
    // sound as it is.
    if (this.isTalking()) this.setMute(false);
  }

  mute(): void {
    if (this.mayChangeSound()) this.setMute(!this.isMute());
  }

  mutate(): void {
    if (!this.mayChangeSound()) return;
    // Switching the changed voice off works at once; switching it on waits for `onVoiceConfirmed`.
    if (this.isMutate()) this.setMutate(false);
    else this.asksForVoice.set(true);
  }

  onVoiceConfirmed(): void {
    this.asksForVoice.set(false);
    this.setMutate(true);
  }

  snapShot(): void {
    this.withAlbum(() => this.keepsakes.snapShot(this.video().nativeElement));
  }

  record(): void {
    // Stopping comes before the question for the album, so a recording can be ended whatever the
    // permission is by now.
    if (this.keepsakes.isRecording()) {
      this.idleSeconds.set(0);
      return this.keepsakes.stopRecording();
    }
    this.withAlbum(({ remoteStream }) => {
      // Asked again because two quick taps may both wait for the permission, and the second must
      // not start another recording.
      if (!this.keepsakes.isRecording()) this.keepsakes.startRecording(remoteStream);
    });
  }

  remoteUnlock(): void {
    const lock = this.device();
    // The second tap of a double one would ask for the finger again, and open the door twice.
    if (isK481Lock(lock) && !this.unlocking.isBusy())
      this.unlocking.unlock(this.visit, lock, UNLOCK_WITHIN_MS);
  }

  /** Has the lock stay awake. */
  keep(): void {
    const id = this.deviceId();
    // The page's own count starts anew together with the 30 seconds that are requested from the
    // lock.
    this.idleSeconds.set(0);
    this.api.deviceConfig(id, lockPayload(id, { keep: AWAKE_FOR }));
  }

  override onBack(): void {
    if (this.visit.closed) return;
    // The microphone is let go at once, and no timer goes back a second page.
    this.visit.unsubscribe();
    super.onBack();
  }

  /** Without one, the user still sees who is there. */
  private askForMicrophone(go: () => void): void {
    // Kept here because the answer may come after the page has been left; `go` must not start a
    // call then.
    const { visit } = this;
    const answer = (mayTalk: boolean) => {
      if (visit.closed) return;
      this.mayTalk = mayTalk;
      go();
    };
    // Outside a phone there is no permission to ask for here; `openMicrophone` may still fail
    // later.
    if (!isPhone()) return answer(true);
    this.permission.checkRecordPermission(
      () => answer(true),
      () => {
        // The view starts first, without a voice, and the way to the settings is offered on top of
        // it.
        answer(false);
        if (!visit.closed) this.permission.offerSettings('record');
      },
      () => answer(false),
    );
  }

  private openMicrophone(call: LockCall): void {
    if (!this.mayTalk) return;
    call.openMicrophone().then(
      () => {
        // A retry has made another call meanwhile, and this microphone doesn't belong to it.
        if (call !== this.call) return;
        // A voice chosen before there was a microphone had no effect on the call, so it is applied
        // now, before the talking begins.
        this.setMutate(this.isMutate());
        this.mic();
      },
      () => call !== this.call || this.permission.offerSettings('record'),
    );
  }

  private startViewer(): void {
    // Closing the attempt hangs up, whether by retry, time limit or the end of the visit, to which
    // it is added next.
    const attempt = (this.attempt = new Visit(() => this.hangUp()));
    this.visit.add(attempt);
    this.state.set('waiting');
    this.toast.showWaitToast('', { canLeave: true });
    // Hides the waiting notice once, either when the picture has settled or when the attempt ends
    // before that.
    const notice = new Visit(() => this.toast.hideToast());
    attempt.add(notice);
    // Runs from before the set-up, so the 20 seconds cover fetching it as well as connecting.
    const limit = attempt.after(CONNECT_WITHIN_MS, () => this.giveUp());
    const onConnected = () => {
      limit.unsubscribe();
      // The view is shown at once, but the notice stays 2 seconds longer, until pictures can be
      // expected.
      attempt.after(SETTLE_MS, () => notice.unsubscribe());
      this.show();
    };
    this.webrtc.iceSetup(this.deviceId(), this.natType()).then(
      (setup) => this.dial(attempt, setup, onConnected),
      (error: unknown) => {
        this.log.error('LockVideoComponent startViewer', error);
        // The credentials may be too old; a new link to the cloud fetches others.
        if (!attempt.closed) this.discover.connectToNetwork(true);
      },
    );
  }

  private async dial(attempt: Visit, setup: IceSetup, onConnected: () => void): Promise<void> {
    // The attempt may have ended while the set-up was on its way; a call made now would have
    // nobody to close it.
    if (attempt.closed) return;
    const deviceId = this.deviceId();
    // The words of an error may hold a description, and with it a password.
    const warn = (error: unknown) =>
      this.log.warn('LockVideoComponent call', (error as Error).name);
    try {
      const call = (this.call = new LockCall(setup, {
        clientId: this.user.getClientId() ?? '',
        send: (message) => this.api.webRtcSendMessage(deviceId, message),
        onConnected,
        onDisconnected: () => this.onDisconnected(),
      }));
      const answers = this.commands.answersOfLock(deviceId, CmdMgrEvent.LockWebRTCRsp);
      // Listening starts before `dial` sends the offer, so a quick answer isn't missed. A message
      // that fails is logged and the next ones are still received.
      attempt.add(answers.subscribe((it) => call.receive(it as SignallingMessage).catch(warn)));
      // Opened before dialling so that its track is part of the offer. If that fails, `LockCall`
      // offers sound without a track and the user can still watch.
      if (this.mayTalk) await call.openMicrophone().catch(warn);
      await call.dial();
      attempt.every(1000, () => this.countIdle());
    } catch (error) {
      warn(error);
    }
  }

  private show(): void {
    this.video().nativeElement.srcObject = this.call?.remoteStream ?? null;
    this.state.set('previewing');
    this.setMute(!this.isMute());
    // A retry makes a new call that starts with the plain voice, so the chosen one has to be set
    // again.
    this.setMutate(this.isMutate());
  }

  /**
   * The attempt stays open here, because `retryConnect` returns early for a closed one.
   */
  private onDisconnected(): void {
    this.state.set('disconnected');
    this.endUse();
  }

  private giveUp(): void {
    // Closed before the error is shown, since closing also hides the waiting notice. The page goes
    // back 3 seconds later.
    this.attempt.unsubscribe();
    this.toast.showErrorToast('get_stream_fail');
    this.visit.after(LEAVE_AFTER_MS, () => this.onBack());
  }

  private hangUp(): void {
    // The recording and the voice end while the call still exists; after the next lines there
    // would be no stream or call to act on.
    this.endUse();
    this.call?.close();
    this.call = undefined;
    this.video().nativeElement.srcObject = null;
  }

  private endUse(): void {
    this.setTalking(false);
    this.keepsakes.stopRecording();
    this.asksForVoice.set(false);
    this.idleSeconds.set(0);
  }

  private countIdle(): void {
    // Without a connection nothing is counted, so the page stays open for a retry.
    if (this.state() === 'disconnected') return;
    this.idleSeconds.update((seconds) => seconds + 1);
    // Talking counts as watching: at 25 seconds the lock is asked to stay awake and the count
    // returns to 0. In silence the count goes on, and at 30 the page closes.
    if (this.asksToStay() && this.isTalking()) this.keep();
    else if (this.secondsLeft() <= 0) this.onBack();
  }

  /** A recording takes the sound as it is. */
  private mayChangeSound(): boolean {
    this.idleSeconds.set(0);
    if (!this.keepsakes.isRecording()) return true;
    this.toast.showMessageToast('record_stop_alert', undefined, 'alert');
    return false;
  }

  private withAlbum(work: (call: LockCall) => void): void {
    // Kept from before the question, because a retry may replace the attempt while the user
    // answers; the work would then fall on another call.
    const { attempt } = this;
    this.idleSeconds.set(0);
    this.permission.checkPhotoPermission(
      () => !attempt.closed && this.state() === 'previewing' && this.call && work(this.call),
      () => attempt.closed || this.toast.showErrorToast('image_permission_forbidden'),
    );
  }

  private setTalking(isTalking: boolean): void {
    this.isTalking.set(isTalking);
    // Without a call only the signal changes; the call itself remembers the wish until it has a
    // microphone.
    this.call?.talk(isTalking);
  }

  private setMute(isMute: boolean): void {
    this.isMute.set(isMute);
    this.call?.mute(isMute);
  }

  private setMutate(isMutate: boolean): void {
    const { attempt } = this;
    this.isMutate.set(isMutate);
    this.call?.changeVoice(isMutate).catch((error: unknown) => {
      this.log.error('LockVideoComponent changeVoice', error);
      // Going back to the plain voice passes through here too. If that fails as well, it ends at
      // this line instead of calling itself without end.
      if (attempt.closed || !isMutate) return;
      // Nobody shall believe that his voice is changed when it isn't.
      this.setMutate(false);
      this.toast.showErrorToast('mutate_fail');
    });
  }
}
