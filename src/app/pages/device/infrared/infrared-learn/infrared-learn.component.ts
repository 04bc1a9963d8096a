/*
 * Checks a key's name, has the hub learn its code and stores both, or stores only the name when
 * isChangeName is set. onSubmit starts the learning, awaitCode waits for the hub's result, and
 * learn() passes the code to store(), which leaves the page on success. The learning Visit spans
 * waiting and storing, while waiting ends as soon as a code has come.
 */
import {
  Component,
  type OnInit,
  booleanAttribute,
  computed,
  inject,
  input,
  signal,
} from '@angular/core';
import { Subscription } from 'rxjs';
import { ApplianceArtComponent } from '../../../../components/appliance-art/appliance-art.component';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { InfraredService } from '../../../../service/infrared.service';
import type { Learned } from '../../../../service/infrared/hub-keys';
import {
  type KeysChange,
  hasId,
  withKey,
  withKeyName,
  withoutKeys,
} from '../../../../service/infrared/learned-keys';
import { Visit } from '../../../../utils/visit';
import { DevicePage } from '../../../share/device-page';
import { ShareModule } from '../../../share/share.module';

/** The hub gives up after a minute, and says so; this is for a hub that says nothing. */
const PATIENCE_MS = 70_000;

/** A key of a custom remote is named, and then learned; or it only gets another name. */
@Component({
  selector: 'app-infrared-learn',
  templateUrl: './infrared-learn.component.html',
  styleUrl: './infrared-learn.component.scss',
  imports: [ShareModule, ApplianceArtComponent],
})
export class InfraredLearnComponent extends DevicePage implements OnInit {
  private readonly infrared = inject(InfraredService);
  private readonly toast = inject(CustomToastService);

  readonly irDeviceId = input('');
  /** The key that is learned anew, or renamed. */
  readonly commandId = input<string>();
  readonly isChangeName = input(false, { transform: booleanAttribute });

  readonly device = computed(() => this.findDevice(this.deviceId()));
  readonly name = signal('');
  readonly isLearning = signal(false);
  private learning = new Visit();
  /** The codes so far. When storing one had no clear end, the next takes its place. */
  private learned: readonly string[] = [];
  /** Open until the hub has answered. */
  private waiting = Subscription.EMPTY;

  private readonly keys = computed(() => this.device().command ?? []);
  private readonly command = computed(() =>
    this.keys().find((key) => hasId(key, this.commandId())),
  );

  ngOnInit(): void {
    this.name.set(String(this.command()?.name ?? ''));
  }

  override onBack(): void {
    // Only a hub that is still listening is called off. Subscription.EMPTY is closed from the
    // start, so a page that never began to learn sends nothing.
    if (!this.waiting.closed) this.infrared.keys.stopLearning(this.irDeviceId());
    super.onBack();
  }

  onSubmit(): void {
    const hub = this.uiData.getDeviceById(this.irDeviceId());
    if (!this.discover.canDeviceEdit(hub) || !this.isNameValidate()) return;
    if (this.isChangeName()) void this.store(withKeyName(this.commandId() ?? '', this.name()));
    else this.onStartLearning();
  }

  learningTimeout(): void {
    this.learning.unsubscribe();
    this.infrared.keys.showLearningTimeout();
  }

  /**
   * The trimmed name is written back, as store() reads it from the signal. Renaming to the same
   * name just goes back. The key's own entries are left out of the comparison, so "Lens" can be
   * learned anew as "Lens".
   */
  private isNameValidate(): boolean {
    const name = this.name().trim();
    this.name.set(name);
    if (!name) {
      this.toast.showModuleErrorToast('infrared', 'name_empty');
    } else if (this.isChangeName() && name === this.command()?.name) {
      this.onBack();
    } else if (withoutKeys(this.ids())(this.keys()).some((key) => key.name === name)) {
      this.toast.showModuleErrorToast('infrared', 'key_name_repeat');
    } else {
      return true;
    }
    return false;
  }

  /** Of the one key that the page is about. */
  private ids(): string[] {
    // flat() drops the empty list that stands for a missing commandId: with learned ["a"] the
    // result is ["a"], and with commandId "k" it is ["k", "a"].
    return [this.commandId() ?? [], this.learned].flat();
  }

  private onStartLearning(): void {
    const { visit } = this;
    // The page may have been left before the hub is ready; then no waiting begins.
    this.infrared.keys.startLearning(this.irDeviceId(), () => visit.closed || this.awaitCode());
  }

  private awaitCode(): void {
    const { keys } = this.infrared;
    // However the learning ends, closing its Visit resets isLearning.
    const learning = (this.learning = new Visit(() => this.isLearning.set(false)));
    this.isLearning.set(true);
    this.visit.add(learning);
    const waiting = (this.waiting = learning.after(PATIENCE_MS, () => this.learningTimeout()));
    const onResult = ({ id, isOver }: Learned) => {
      if (id) {
        // Ends the time limit together with the subscription that hangs on it: slow storing is
        // then no timeout, and onBack has nothing to call off.
        waiting.unsubscribe();
        void this.learn(id);
      } else if (isOver) {
        this.learningTimeout();
      }
    };
    waiting.add(keys.resultsOf(this.irDeviceId()).subscribe(onResult));
  }

  private async learn(id: string): Promise<void> {
    const selfcode = this.commandId();
    const hubId = this.irDeviceId();
    // Read before the new id joins learned, or the key would be listed as its own predecessor. For
    // a new key the first try replaces nothing and notes "a"; if its storing fails, the second
    // try, with "b", replaces "a".
    const replaced = this.ids();
    this.learned = [...this.learned, id];
    const isStored = await this.store(withKey(id, this.name(), replaced));
    // Only a key that existed before can have users, and they follow it once the new code is
    // stored.
    if (isStored && selfcode) this.infrared.users.followKey(hubId, selfcode, id);
  }

  /** After a failure the name is back, for another try. */
  private async store(change: KeysChange): Promise<boolean> {
    const { visit } = this;
    const isStored = await this.infrared.remotes.updateIRCommand(visit, this.device(), change);
    // A failure closes the learning, so that the form is free again; success leaves through
    // onBack.
    if (isStored && !visit.closed) this.onBack();
    else if (!visit.closed) this.learning.unsubscribe();
    // Also returned when the page has been left, so that learn() can still move the key's users.
    return isStored;
  }
}
