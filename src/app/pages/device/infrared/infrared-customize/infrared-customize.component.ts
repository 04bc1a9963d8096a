/*
 * Shows the keys of a learned remote and has the hub send a key when it is tapped; in edit mode
 * the tap offers to rename, relearn or delete it instead. A deletion is first only noted in
 * deleteCommands, which hides the key here. save() then takes all noted keys off the stored remote
 * in one write, and UnsavedWork uses the same save() when editing is left with deletions open.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { ChoiceSheetComponent } from '../../../../components/choice-sheet/choice-sheet.component';
import { CollectionComponent } from '../../../../components/collection/collection.component';
import { DeviceGoneComponent } from '../../../../components/device-gone/device-gone.component';
import type { DropdownOption } from '../../../../components/dropdown-menu/dropdown-menu.component';
import { CustomToastService } from '../../../../service/custom-toast.service';
import { USERS } from '../../../../service/home/home-knowledge';
import { InfraredService } from '../../../../service/infrared.service';
import { type IrKeyCommand, withoutKeys } from '../../../../service/infrared/learned-keys';
import type { PageParams } from '../../../../service/navigator/navigator.service';
import { TextService } from '../../../../service/text.service';
import { usedInText } from '../../../manage/equip-detail/removal-texts';
import { DevicePanel } from '../../../panel/panel-frame/device-panel';
import { ShareModule } from '../../../share/share.module';
import { UnsavedWork } from '../../../share/unsaved-work';

/** A remote whose keys were all learned. While they are edited, a tap asks what is to become of one. */
@Component({
  selector: 'app-infrared-customize',
  templateUrl: './infrared-customize.component.html',
  styleUrl: './infrared-customize.component.scss',
  imports: [ShareModule, ChoiceSheetComponent, CollectionComponent, DeviceGoneComponent],
})
export class InfraredCustomizeComponent extends DevicePanel {
  private readonly infrared = inject(InfraredService);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  /**
   * The visit is handed over as a function, so that it is read when it is needed and not when the
   * page is built.
   */
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () => !!this.deleteCommands().length,
    save: () => this.save(),
  });
  private readonly keySheet = viewChild.required(ChoiceSheetComponent);

  /**
   * Whether keys may be edited or sent is asked of this hub, not of the remote.
   */
  private readonly hub = computed(() => this.findDevice(this.device().irDeviceId ?? ''));
  /** Gone from the page, but not yet from the list. */
  private readonly deleteCommands = signal<readonly string[]>([]);

  protected readonly isEditKey = signal(false);
  protected readonly keyIndex = signal(-1);
  protected readonly commands = computed(() =>
    withoutKeys(this.deleteCommands())(this.device().command ?? []),
  );
  protected readonly actions: DropdownOption[] = [
    {
      value: 1,
      label: this.texts.get('infrared.edit_key'),
      // Edit mode stays off when the hub may not be edited.
      callback: () => this.isEditKey.set(this.canEdit()),
    },
    { value: 2, label: this.texts.get('infrared.setting'), callback: () => this.openSettings() },
  ];

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Each entry starts outside edit mode, with no key marked as deleted.
    this.endEditing();
  }

  /**
   * While keys are edited, back ends the editing and not the page. Otherwise the origin decides:
   * from "deviceDetail", "replace" or "welcome" it leads to the home page, from elsewhere the
   * inherited way.
   */
  override onBack(): void {
    if (this.isEditKey()) {
      this.unsaved.leave(() => this.endEditing());
    } else if (!['deviceDetail', 'replace', 'welcome'].includes(this.from() ?? '')) super.onBack();
    else this.navigator.navigateBack('/myHome');
  }

  protected onEditKey(command: IrKeyCommand, index: number): void {
    // An offline hub stops the tap in edit mode, too.
    if (this.discover.isDeviceOffline(this.hub())) return;
    this.keyIndex.set(index);
    if (this.isEditKey()) this.editKeyDialog(command);
    else this.infrared.keys.sendCommand(this.hub().id, { selfcode: command.id });
  }

  /** Without parameters, a new key. */
  protected learningNow(key: PageParams = {}): void {
    if (!this.canEdit()) return;
    const remote = { deviceId: this.deviceId(), irDeviceId: this.hub().id, roomId: this.roomId() };
    this.navigator.open('/device/infrared/learn', { ...remote, ...key });
  }

  private editKeyDialog(command: IrKeyCommand): void {
    const commandId = command.id;
    const choices = [
      {
        label: 'infrared.edit_name',
        value: () => this.learningNow({ commandId, isChangeName: true }),
      },
      { label: 'infrared.relearn', value: () => this.learningNow({ commandId }) },
      { label: 'delete', value: () => this.presentDeviceConfirm(command), isDanger: true },
    ];
    // The values of the choices are functions, so the chosen one only has to be called.
    this.keySheet().show({ choices, hasCancel: true }, (act) => act());
  }

  private async presentDeviceConfirm(key: IrKeyCommand): Promise<void> {
    if (!this.canEdit()) return;
    const { visit } = this;
    // The look may outlast the page, hence the check of the visit taken before it. Its failure
    // doesn't prevent the question, but changes its text.
    const isKnown = await this.knowledge.look(visit, ...USERS);
    if (!visit.closed) this.askToDelete(key, isKnown);
  }

  private askToDelete({ id, name }: IrKeyCommand, isKnown: boolean): void {
    const question =
      this.texts.get('infrared.sure_delete') + name + this.texts.get('infrared.button');
    // The bare question appears only if the look succeeded and no scene uses the key. With no
    // users and isKnown false, the text says that the uses are unknown; with users, it names them
    // in either case.
    const users = this.uiData.getKeyScenes(this.deviceId(), id);
    const use = users.length
      ? usedInText(users, this.texts)
      : this.texts.get('manage.uses_unknown');
    // Agreeing only marks the key. Nothing is written before save().
    this.toast.showAlertDialog(
      '',
      users.length || !isKnown ? `${question}\n${use}` : question,
      { text: 'delete', handler: () => this.deleteCommands.update((ids) => [...ids, String(id)]) },
      { text: 'cancel', role: 'cancel' },
    );
  }

  protected async save(): Promise<void> {
    if (!this.canEdit()) return;
    const ids = this.deleteCommands();
    if (ids.length) {
      const { remotes } = this.infrared;
      // After a failed write the page stays in edit mode with its marks, so that saving can be
      // tried again. The change is passed as a function on a list of keys, not as a finished list.
      if (!(await remotes.updateIRCommand(this.visit, this.device(), withoutKeys(ids)))) return;
      this.toast.showSuccessMessageToast('save');
    }
    this.endEditing();
  }

  private endEditing(): void {
    this.isEditKey.set(false);
    this.deleteCommands.set([]);
  }

  private canEdit(): boolean {
    return this.discover.canDeviceEdit(this.hub());
  }

  private openSettings(): void {
    this.navigator.open('/manage/equip/detail', {
      id: this.deviceId(),
      roomId: this.roomId(),
      irDeviceId: this.hub().id,
      from: this.from(),
    });
  }
}
