import { Component, type ElementRef, linkedSignal, signal, viewChild } from '@angular/core';
import { KeyTagComponent } from '../../../components/key-tag/key-tag.component';
import { EVENT_ID } from '../../../service/analysis.service';
import { SettingsFrameComponent } from '../../manage/settings-frame/settings-frame.component';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { RETURN_MS } from '../lock-keys/lock-keys-page';
import { ILLEGAL, UserNamePage } from '../lock-keys/user-name-page';

/** A new user of a lock. He gets his keys on their own pages. */
@Component({
  selector: 'app-lock-other-user',
  templateUrl: './lock-other-user.component.html',
  styleUrl: '../lock-keys/user-tag.scss',
  imports: [ShareModule, SettingsFrameComponent, KeyTagComponent],
})
export class LockOtherUserComponent extends UserNamePage {
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () => !['', this.added].includes(this.name().trim()),
    save: () => this.nextStep(),
  });
  private readonly nameField = viewChild.required<ElementRef<HTMLInputElement>>('field');
  protected readonly name = signal('');
  /** Until something else is typed. */
  protected readonly fault = linkedSignal({ source: this.name, computation: () => '' });
  private readonly isAdded = signal(false);
  /** Whether he was added, nobody could tell. */
  private tried = '';
  /** The user has heard that he was added. */
  private added = '';

  ionViewDidEnter(): void {
    this.nameField().nativeElement.focus();
  }

  /** A forbidden character is told below the name at once; all else, when the user is to be added. */
  protected findFault(): string | undefined {
    const fault = this.faultOf(this.name().trim());
    this.fault.set(fault === ILLEGAL ? `errors.${fault}` : '');
    return fault;
  }

  protected nextStep(): void {
    if (this.isAdded()) return;
    const name = this.name().trim();
    this.name.set(name);
    const fault = this.findFault();
    if (fault) return fault === ILLEGAL ? undefined : this.toast.showErrorToast(fault);
    this.nameField().nativeElement.blur();
    this.ask(
      () => this.addUser(name),
      (isShown) => {
        this.track(EVENT_ID.DEVICE_CONTROL, { type: 'Lock', action: 'addUser' });
        this.toast.showSuccessMessageToast('add');
        this.isAdded.set(isShown);
        this.added = name;
        if (isShown) this.leadOn(RETURN_MS);
      },
    );
  }

  override onBack(): void {
    this.unsaved.leave(() => super.onBack());
  }

  private async addUser(name: string): Promise<boolean> {
    const renew = () => this.access.readUsers();
    const isThere = () => this.users().some(({ lockUserName }) => lockUserName === name);
    if (this.tried === name) {
      await renew();
      if (isThere()) return true;
    }
    this.tried = name;
    return (await this.unlessDone(this.access.addUser(name), renew, isThere)) ?? true;
  }
}
