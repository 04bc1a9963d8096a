import { Component, computed, inject, input, signal } from '@angular/core';
import { NEVER, type Observable, Subscription, tap } from 'rxjs';
import type { RoadError } from '../../../service/cmd/confirm-command.service';
import type { TextCode } from '../../../service/custom-toast.service';
import { CmdMgrEvent, CmdNetEvent } from '../../../service/event/cmd-events';
import { EventBusService } from '../../../service/event/event-bus.service';
import { PRESSES, type Progress, enrolment, progressIn } from '../../../service/lock/enrolment';
import { LockFailure } from '../../../service/lock/lock-access';
import { SettingsFrameComponent } from '../../manage/settings-frame/settings-frame.component';
import { ShareModule } from '../../share/share.module';
import { asKind } from '../lock-keys/key-names';
import { LockKeysPage, RETURN_MS } from '../lock-keys/lock-keys-page';
import { guideFor } from './guide-texts';
import { LockPictureComponent } from './lock-picture.component';

const DIGITS = 6;
const PASSWORD_MS = 20_000;
/** A lock gives up by itself before this, and says so, unless its answers get lost. */
const SILENCE_MS = 90_000;
/** A new key takes some seconds from the lock to the cloud's list. */
const READS = 4;

/** Adds one key. The video lock is led through it from here; for the others the page tells how. */
@Component({
  selector: 'app-add-key-guide',
  templateUrl: './add-key-guide.component.html',
  styleUrl: './add-key-guide.component.scss',
  imports: [ShareModule, SettingsFrameComponent, LockPictureComponent],
})
export class AddKeyGuideComponent extends LockKeysPage {
  private readonly bus = inject(EventBusService);
  /** The wait for the lock's next word, and the notice over it. */
  private waiting = Subscription.EMPTY;
  private isNeedSendCancel = false;
  /** Before that, the lock's answers are for somebody else. */
  private isStarted = false;
  /** How many keys of the kind the lock had before; nothing while that couldn't be read. */
  private before?: number;

  readonly type = input('');

  protected readonly PRESSES = PRESSES;
  private readonly kind = computed(() => asKind(this.type()));
  protected readonly guide = computed(() => guideFor(this.device(), this.kind(), this.texts));
  /** The kind, where the app leads the enrolment. */
  protected readonly led = computed(() => this.guide().face === 'video' && this.kind());
  protected readonly count = signal(0);
  protected readonly password = signal('');
  protected readonly confirm = signal('');
  protected readonly isOver = signal(false);
  private readonly isTyped = computed(
    () => this.password().length === DIGITS && this.confirm().length === DIGITS,
  );
  protected readonly notSame = computed(() => this.isTyped() && this.password() !== this.confirm());
  protected readonly complete = computed(() => this.isTyped() && !this.notSame());

  protected override onEnter(): void {
    this.count.set(0);
    this.isOver.set(false);
    this.isNeedSendCancel = false;
    this.isStarted = false;
    const answers = this.commands.answersOfLock(this.deviceId(), CmdMgrEvent.SettingSysCfg);
    this.visit.add(answers.subscribe((data) => this.onProgress(progressIn(data, this.kind()))));
    this.visit.add(() => this.isNeedSendCancel && this.sendKeyCommand(false));
    if (this.led()) this.followList();
    if (this.kind() === 'password' || this.kind() === 'hand') return;
    // At the keypad the key can be added without the app, so nothing hangs on the command there.
    if (!this.led()) this.sendKeyCommand(true);
    else {
      this.start(
        () => this.expectWord(),
        () => this.end(),
      );
    }
  }

  protected onConfirm(): void {
    const waiting = (this.waiting = this.toast.waitFor(NEVER, { canLeave: true }).subscribe());
    this.visit.add(waiting);
    const expectWord = () =>
      waiting.add(
        this.visit.after(PASSWORD_MS, () =>
          this.giveUp((error) => {
            waiting.unsubscribe();
            this.toast.showErrorToast(error);
          }),
        ),
      );
    this.start(expectWord, () => waiting.unsubscribe(), this.password());
  }

  /** `failed` runs before the user hears why the lock can't be told. */
  private start(left: () => void, failed: () => void, content?: string): void {
    if (this.discover.isDeviceOffline(this.device())) return failed();
    const error = (road: RoadError) => {
      failed();
      this.toast.showErrorToast(road);
    };
    const sent = this.commands.leave(() => this.sendKeyCommand(true, content));
    this.visit.add(sent.subscribe({ next: left, error }));
  }

  private sendKeyCommand(active: boolean, content?: string): boolean {
    const id = this.deviceId();
    this.isStarted = true;
    return this.api.deviceConfig(id, enrolment(id, this.kind(), active, content), 'remoteAddKey');
  }

  private onProgress(progress?: Progress): void {
    if (!progress || !this.isStarted || this.isOver()) return;
    if (progress.is === 'pressed') return this.onPress(progress.count);
    if (progress.is === 'added') return this.succeed();
    this.isNeedSendCancel = false;
    this.end(progress.error);
  }

  private succeed(): void {
    this.isNeedSendCancel = false;
    this.count.set(PRESSES);
    this.end();
    this.toast.showSuccessMessageToast('add');
    this.bus.publish('keyAdded');
  }

  private onPress(count: number): void {
    this.count.set(count);
    this.isNeedSendCancel = true;
    this.expectWord();
  }

  private expectWord(): void {
    this.waiting.unsubscribe();
    this.waiting = this.visit.after(SILENCE_MS, () => this.giveUp((error) => this.end(error)));
  }

  /** What the lock says while the road is gone reaches nobody, but its list shows the key. */
  private followList(): void {
    this.before = undefined;
    const count = (failure: unknown) => (this.before = failure ? undefined : this.countKeys());
    this.visit.add(this.readKeys(1).subscribe(count));
    const seek = () => this.isStarted && this.visit.add(this.seek(READS).subscribe());
    this.visit.add(this.bus.subscribe(CmdNetEvent.Connected, () => void seek()));
  }

  private seek(reads: number): Observable<unknown> {
    const isListed = () => this.before !== undefined && this.countKeys() > this.before;
    return this.readKeys(reads).pipe(tap(() => !this.isOver() && isListed() && this.succeed()));
  }

  private countKeys(): number {
    return this.keysOf(this.kind()).length;
  }

  private giveUp(tell: (error: TextCode) => void): void {
    const end = (failure: unknown) => {
      if (this.isOver()) return;
      tell((failure instanceof LockFailure && failure.code) || 'enrollment_timeout');
    };
    this.visit.add(this.seek(1).subscribe(end));
  }

  private end(error?: TextCode): void {
    this.waiting.unsubscribe();
    this.isOver.set(true);
    if (error) this.toast.showErrorToast(error);
    this.leadOn(RETURN_MS);
  }
}
