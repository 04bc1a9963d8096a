import { Component, computed, inject, signal } from '@angular/core';
import { Subscription } from 'rxjs';
import type { Setting } from '../../../components/setting-rows/setting';
import { HttpApiService } from '../../../service/api/http-api.service';
import { KEY_KINDS, kindOfKey } from '../../../service/device/lock-key-kinds';
import type { DuressAlarm, DuressKey } from '../../../service/model/alarm';
import { type Result, isFresh } from '../../../service/model/result';
import { TextService } from '../../../service/text.service';
import { showFailure } from '../../share/show-failure';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { LOCKED } from '../contact-alarm/contact-alarm-page';
import { delHeaderText } from '../../share/delete-question';
import { SettingsPage } from '../settings-frame/settings-page';
import { DURESS_KINDS, type DuressKind } from './duress-kinds';

const MOST_OF_A_KIND = 10;

/** The keys of a lock that open the door and, unseen, have the cloud call for help. */
@Component({
  selector: 'app-lock-hijack',
  templateUrl: './lock-hijack.component.html',
  styleUrl: './lock-hijack.component.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class LockHijackComponent extends SettingsPage {
  private readonly cloud = inject(HttpApiService);
  private readonly texts = inject(TextService);
  protected override readonly trackedAs = 'lockHijack';
  private readonly isOn = signal(false);
  private readonly targets = signal<readonly DuressKey[]>([]);
  private switching = Subscription.EMPTY;

  protected readonly loading = signal(true);
  protected readonly duressAlarmDisable = signal(false);
  /** It moves only on the cloud's word: nobody must rely on an alarm that isn't there. */
  protected readonly alertSwitch: Setting<boolean> = Object.assign(() => this.isOn(), {
    set: (on: boolean) => this.onChange(on),
  });
  protected readonly lists = computed(() =>
    Object.entries(DURESS_KINDS).map(([from, { kind, title }]) => ({
      from: from as DuressKind,
      title,
      picture: KEY_KINDS[kind].picture,
      keys: this.targets().filter((key) => kindOfKey(key) === kind),
    })),
  );

  protected override onEnter(): void {
    const answer = this.cloud.getCoerceFingerprint(this.device().id);
    this.visit.add(
      this.toast.waitFor(answer).subscribe((reply) => {
        if (isFresh(reply) || (reply?.code === 200 && this.loading())) this.apply(reply.body);
        if (isFresh(reply)) this.tellDeleted(reply.body);
        else this.onFailure(reply);
        this.loading.set(false);
      }),
    );
  }

  /** "Anna's duress fingerprint"; nothing for a key of another kind. */
  protected nameOf(key: DuressKey): string {
    const words = Object.values(DURESS_KINDS).find(({ kind }) => kind === kindOfKey(key));
    return words ? key.name + this.texts.get(words.suffix) : '';
  }

  protected add(from: DuressKind, present: number): void {
    if (present >= MOST_OF_A_KIND) {
      return this.toast.showErrorToast(DURESS_KINDS[from].tooMany, undefined, 2500);
    }
    const totalKeyId = this.targets()
      .map(({ keyId }) => keyId)
      .join(',');
    this.navigator.open('/manage/add-alert-fingerprint', {
      id: this.device().id,
      totalKeyId,
      from,
    });
  }

  protected askToDelete(key: DuressKey): void {
    this.confirm(delHeaderText(this.nameOf(key), this.texts), () => this.delete(key));
  }

  private delete({ keyId }: DuressKey): void {
    if (this.visit.closed) return;
    const answer = this.cloud.deleteCoerceFingerprint(this.device().id, keyId);
    this.visit.add(
      this.toast.waitFor(answer).subscribe((reply) => {
        if (reply?.code !== 200) return showFailure(this.toast, reply);
        this.targets.update((keys) => keys.filter((key) => key.keyId !== keyId));
        this.toast.showSuccessMessageToast('delete');
      }),
    );
  }

  private onChange(on: boolean): void {
    // Until the cloud has answered, the switch stands still, and another tap would ask for the same.
    if (!this.switching.closed) return;
    this.switching = this.cloud
      .changeCoerceFingerprintStatus(this.device().id, on)
      .subscribe((reply) => {
        if (reply?.code !== 200) return this.onFailure(reply);
        this.apply({ duressAlarmEnable: on, ...reply.body });
        this.tellDeleted(reply.body);
      });
    this.visit.add(this.switching);
  }

  private apply({ duressAlarmEnable, duressAlarmTargets }: DuressAlarm): void {
    if (duressAlarmEnable === undefined) return;
    this.isOn.set(duressAlarmEnable);
    this.targets.update((known) => (duressAlarmEnable ? (duressAlarmTargets ?? known) : []));
  }

  /** Somebody may have taken a duress key off the lock. The cloud tells of it until it is confirmed. */
  private tellDeleted({ duressAlarmInvalidTargets }: DuressAlarm): void {
    const names = duressAlarmInvalidTargets.map((key) => this.nameOf(key)).filter(Boolean);
    if (!this.isOn() || !names.length) return;
    const { id } = this.device();
    this.confirm(
      names.join(', ') + this.texts.get('device.lock_panel.fingerprint_delete_alert'),
      () => this.cloud.clearCoerceFingerprint(id).subscribe(),
    );
  }

  private onFailure(reply: Result | null): void {
    if (reply?.code === LOCKED) this.duressAlarmDisable.set(true);
    // A reply that was kept stands for a cloud that didn't answer.
    else showFailure(this.toast, reply?.code === 200 ? null : reply);
  }

  private confirm(question: string, handler: () => void): void {
    const cancel = { text: 'cancel', role: 'cancel' };
    this.toast.showAlertDialog(question, undefined, { text: 'confirm', handler }, cancel);
  }
}
