/*
 * Collects a name and an address for a phone number and adds them as one record, either to a
 * contact list or, for a lock, to the contacts of one key. onEnter fills the fields and remembers
 * what it proposed, onDone checks and writes them, and onBack picks its way by how far that got.
 * The stage signal ties these together: it goes from editing to creating to created, and falls
 * back to editing when the contact wasn't added.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CommonService } from '../../../service/common.service';
import { Writes } from '../../../service/writes/writes';
import { isEqual } from '../../../utils/is-equal';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { contactsOf, duressKeysOf } from '../contact-alarm/contact-records';
import { SettingsFrameComponent } from '../settings-frame/settings-frame.component';
import { SettingsPage } from '../settings-frame/settings-page';

const RETURN_MS = 3000;

/** Where the contacts of a type are listed. All other types are locks. */
const CONTACT_LISTS: Readonly<Partial<Record<string, string>>> = {
  SosSensor: '/device/sos-sensor',
  FallDetector: '/manage/fall-detector-alert',
};

const field = (label: string, maxLength: number) => ({
  label,
  maxLength,
  text: signal(''),
  isWrong: signal(false),
});
type Field = ReturnType<typeof field>;

/** The second step to a new alarm contact: what the cloud's call says. "Done" creates the contact. */
@Component({
  selector: 'app-hijack-alarm-info',
  templateUrl: './hijack-alarm-info.component.html',
  styleUrl: './hijack-alarm-info.component.scss',
  imports: [ShareModule, SettingsFrameComponent],
})
export class HijackAlarmInfoComponent extends SettingsPage {
  private readonly cloud = inject(HttpApiService);
  private readonly common = inject(CommonService);
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    // Only edits against what onEnter filled in count, so a proposed name and address that nobody
    // touched don't raise the question about unsaved work.
    isChanged: () => this.stage() === 'editing' && !isEqual(this.texts(), this.proposed),
    save: () => this.onDone(),
  });
  private readonly writes = inject(Writes);
  protected override readonly trackedAs = 'lockHijackAlarmInfo';

  /** The number that has just been verified. */
  readonly phone = input('');
  /** For a lock: the key that raises the alarm, and whose it is. */
  readonly key_id = input('');
  readonly key_name = input('');

  readonly name = field('device.lock_panel.my_name', 10);
  readonly address = field('device.lock_panel.my_address', 30);
  protected readonly fields = [this.name, this.address];
  /**
   * Built from empty texts because the texts function is a field assigned further down and can't
   * be called yet.
   */
  private proposed = this.fields.map(() => '');
  private readonly stage = signal<'editing' | 'creating' | 'created'>('editing');
  readonly isReady = computed(
    () =>
      this.stage() === 'editing' && this.fields.every(({ text, isWrong }) => text() && !isWrong()),
  );

  onType(field: Field, text: string): void {
    field.text.set(text);
    // A field already marked wrong is judged again with each change, so its mark goes once the
    // text is legal. An unmarked one isn't marked while the user is still typing.
    if (field.isWrong()) this.check(field);
  }

  check({ text, isWrong }: Field): void {
    isWrong.set(!this.common.inputLegal(text()));
  }

  async onDone(): Promise<void> {
    // The home's address, which nobody has typed, may hold blanks.
    this.fields.forEach((each) => this.check(each));
    // isReady also asks for the editing stage, so a second tap during or after the write ends here
    // and adds no second contact.
    if (!this.isReady()) return;
    const { visit, cloud } = this;
    const { id, type } = this.device();
    // With no id the page serves the home's contacts; with one, the type decides. An SosSensor
    // gives a contact with an empty id, a type outside CONTACT_LISTS gives a record that carries
    // key_id.
    const isContact = !this.id() || !!CONTACT_LISTS[type];
    const records = isContact ? contactsOf(cloud, this.homeId, id) : duressKeysOf(cloud, id);
    const contact = {
      id: isContact ? '' : this.key_id(),
      name: this.name.text(),
      phone: this.phone(),
      address: this.address.text(),
    };
    this.stage.set('creating');
    const isAdded = !!(await this.writes.add(visit, records, contact, {
      errors: (failure) => (failure === 'taken' && !isContact ? 'one_lock_user_alert' : undefined),
    }));
    // The page may have been left during the write; then no toast or navigation may follow.
    if (visit.closed) return;
    this.stage.set(isAdded ? 'created' : 'editing');
    if (!isAdded) return;
    this.toast.showSuccessMessageToast('add');
    this.leadOn(RETURN_MS);
  }

  /** Once the contact is there, the step before would only add it again. */
  override onBack(): void {
    const { id, type } = this.device();
    if (this.stage() !== 'created') {
      this.unsaved.leave(() => super.onBack());
    } else if (!this.id()) this.navigator.navigateBack('/security/mobile-alarm');
    else this.navigator.navigateBack(CONTACT_LISTS[type] ?? '/manage/lock-hijack', { id });
  }

  protected override onEnter(): void {
    this.onType(this.name, this.key_name());
    this.onType(this.address, this.home.getHomeAddress() ?? '');
    // Must come after both fields are filled, or the proposed texts themselves would count as
    // changes.
    this.proposed = this.texts();
    this.stage.set('editing');
  }

  private texts = () => this.fields.map(({ text }) => text());
}
