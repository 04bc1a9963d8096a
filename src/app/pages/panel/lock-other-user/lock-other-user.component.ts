import { Component, type ElementRef, inject, signal, viewChild } from '@angular/core';
import { KeyTagComponent } from '../../../components/key-tag/key-tag.component';
import { EVENT_ID } from '../../../service/analysis.service';
import { SettingsFrameComponent } from '../../manage/settings-frame/settings-frame.component';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { RETURN_MS } from '../lock-keys/lock-keys-page';
import { UserNamePage } from '../lock-keys/user-name-page';

/** A new user of a lock. He gets his keys on their own pages. */
@Component({
  selector: 'app-lock-other-user',
  templateUrl: './lock-other-user.component.html',
  styleUrl: '../lock-keys/user-tag.scss',
  imports: [ShareModule, SettingsFrameComponent, KeyTagComponent],
})
export class LockOtherUserComponent extends UserNamePage {
  private readonly unsaved = inject(UnsavedWork);
  private readonly nameField = viewChild.required<ElementRef<HTMLInputElement>>('field');
  private readonly isAdded = signal(false);
  /** Whether he was added, nobody could tell. */
  private tried = '';
  /** The user has heard that he was added. */
  private added = '';

  ionViewDidEnter(): void {
    this.nameField().nativeElement.focus();
  }

  protected nextStep(field: HTMLInputElement): void {
    const name = !this.isAdded() && this.newNameIn(field);
    if (!name) return;
    field.blur();
    this.ask(
      () => this.addUser(name),
      (isShown) => {
        this.track(EVENT_ID.DEVICE_CONTROL, { type: 'Lock', action: 'addUser' });
        this.toast.showSuccessMessageToast('add');
        this.isAdded.set(isShown);
        this.added = name;
        if (isShown) this.visit.after(RETURN_MS, () => this.onBack());
      },
    );
  }

  override onBack(): void {
    const field = this.nameField().nativeElement;
    const name = field.value.trim();
    this.unsaved.leave(this.visit, {
      isChanged: !!name && name !== this.added,
      save: () => this.nextStep(field),
      go: () => super.onBack(),
    });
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
