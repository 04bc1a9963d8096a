/*
 * Shows one template fetched from the cloud and starts what can be done with it. Entering the page
 * closes the working template and loads the content. Share, rename and delete go by the template's
 * id and name, while edit and install first make the content the working template. That handover
 * needs content from this visit, so it fetches again if the shown one is a kept copy. The actions
 * read the id and name from the template signal, because a rename can change both.
 */
import { stepPage } from '../../../service/engmode/steps';
import { Component, computed, inject, input, linkedSignal, signal, viewChild } from '@angular/core';
import { ChoiceSheetComponent } from '../../../components/choice-sheet/choice-sheet.component';
import { NameDialogComponent } from '../../../components/name-dialog/name-dialog.component';
import { CloudTemplates } from '../../../service/engmode/cloud-templates';
import { type Result, isFresh } from '../../../service/model/result';
import type { TemplateContent, WorkingContent } from '../../../service/model/template';
import { ShareModule } from '../../share/share.module';
import { TemplatesPage } from '../templates-page';
import { TemplateTabsComponent } from './template-tabs.component';

type ContentReply = Result<{ content?: TemplateContent }> | null;

/** One template, to look at; from here it is shared, renamed, deleted, edited and installed. */
@Component({
  selector: 'app-view-template',
  templateUrl: './view-template.component.html',
  styles: `
    app-spinner {
      color: var(--brand-strong);
    }
    .dock > .button {
      flex-basis: 30%;
      padding-inline: var(--space-2);
    }
  `,
  imports: [ShareModule, ChoiceSheetComponent, NameDialogComponent, TemplateTabsComponent],
})
export class ViewTemplateComponent extends TemplatesPage {
  private readonly templates = inject(CloudTemplates);
  private readonly sheet = viewChild.required(ChoiceSheetComponent);

  readonly id = input('');
  readonly name = input('');

  /** With a new name the template may get a new id. */
  readonly template = linkedSignal(() => ({ id: this.id(), name: this.name() }));
  readonly content = signal<WorkingContent | undefined>(undefined);
  readonly hasFailed = signal(false);
  protected readonly isLoaded = computed(() => !!this.content());
  /**
   * Kept as received for the rename check, which gets this and not the reworked content.
   */
  private stored?: TemplateContent;
  /** The content is what the cloud has told in this visit. */
  private isCurrent = false;

  readonly renameDialogVisible = signal(false);
  readonly newName = signal('');

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.engmode.setInEngmode();
    this.engmode.closeTemplate();
    void this.load();
  }

  override onBack(): void {
    this.navigator.navigateBack('/engmode');
  }

  async load(): Promise<void> {
    // Taken before the await, so that the check below asks about the visit that started the load
    // and not a later one.
    const { visit } = this;
    this.isCurrent = false;
    this.hasFailed.set(false);
    const reply = await this.engmode.getTplData(this.template().id);
    if (!visit.closed) this.show(reply);
  }

  onShowAction(): void {
    const choices = [
      { label: 'engmode.share', value: () => this.onShare() },
      { label: 'view_template.rename', value: () => this.onRename() },
      { label: 'view_template.delete_template', value: () => this.onDelete() },
    ];
    this.sheet().show({ title: 'more', choices, hasCancel: true }, (act) => act());
  }

  onShare(): void {
    this.navigator.navigateForward('/engmode/tpl-qrcode', this.template());
  }

  onRename(): void {
    this.newName.set(this.template().name);
    this.renameDialogVisible.set(true);
  }

  async onConfimRename(): Promise<void> {
    const { engmode, visit } = this;
    const { id } = this.template();
    const name = this.newName();
    if (!this.isName(name, 'template_name')) return;
    const temId = await this.rename(id, name);
    if (!temId) return;
    // From here on the rename has happened, so the new id is passed on even if the page was left;
    // only the dialog and the toast depend on the visit.
    engmode.retargetTmpData(id, { temId, newTemplateName: name });
    this.template.set({ id: temId, name });
    if (visit.closed) return;
    this.renameDialogVisible.set(false);
    this.toast.showSuccessMessageToast('change');
  }

  async onDelete(): Promise<void> {
    const { engmode, visit } = this;
    const { id } = this.template();
    // Undefined means that the cloud could not tell; it must stay apart from false, which says
    // that the template is still there.
    const isGone = async () => {
      const isThere = await this.templates.has(id);
      return isThere === undefined ? undefined : !isThere;
    };
    const fail = () => this.toast.showModuleErrorToast('engmode', 'fail_del');
    if (!(await this.write('delete', engmode.delTpl(id), isGone, fail))) return;
    engmode.retargetTmpData(id, { temId: undefined });
    if (!visit.closed) this.onBack();
  }

  editTpl(): void {
    const edit = () => {
      this.engmode.setOnUpload(true);
      this.engmode.setTemId(this.template().id);
      this.navigator.navigateForward(stepPage('create-template'), { from: 'view-template' });
    };
    // handOver reads the content without a check, so nothing may start before it is loaded.
    if (this.isLoaded()) this.unlessDraft(() => this.handOver(edit));
  }

  goToInstall(): void {
    const install = () => {
      this.engmode.setTplId(this.template().id);
      this.engmode.setPatchInstallFlag(true);
      this.navigator.navigateForward('/manage/create_home', { from: 'engmode' });
    };
    if (this.isLoaded()) this.handOver(install);
  }

  /** The template's id from now on. A second change of the old id would make a second template. */
  private async rename(id: string, name: string): Promise<string | undefined> {
    const { engmode, templates } = this;
    // Set by both closures below: by isDone with the id found in the cloud, by request with the
    // one in the reply.
    let temId: string | null | undefined;
    const isDone = async () => {
      temId = await templates.renamed(id, name, this.stored);
      return temId === undefined ? undefined : !!temId;
    };
    const request = async () => {
      // An earlier try may have gone through although its reply was lost. Then a made-up success
      // is returned and no second change is sent.
      if (await isDone()) return { code: 200, body: undefined };
      // Gone and unknown both end here: nothing is sent unless the old id is known to be there.
      if (!(await templates.has(id))) return null;
      const reply = await engmode.configTpl(id, name);
      // A reply without a new id means that the old one stays.
      if (reply?.code === 200) temId = reply.body.temId || id;
      return reply;
    };
    const fail = (reply: Result | null) => this.tellFailure(reply, 'config');
    return (await this.write('edit', request(), isDone, fail)) ? (temId ?? id) : undefined;
  }

  private show(reply: ContentReply): void {
    // A success without content counts as a failure too. Content shown before stays, and isCurrent
    // is left as it was.
    if (reply?.code !== 200 || !reply.body.content) return this.hasFailed.set(true);
    this.stored = reply.body.content;
    this.content.set(this.engmode.reconfigTplData(this.stored));
    this.isCurrent = isFresh(reply);
  }

  /** Makes it the working template. A kept copy won't do: the wizard would write it over a newer one. */
  private handOver(then: () => void): void {
    const go = () => {
      // Read only when go runs, so after a new fetch it is the content that show has just set.
      const { rooms, devices, scenes, automation } = this.content()!;
      this.engmode.setToInstallAllData(rooms, devices, scenes, automation);
      this.engmode.setNewTemplateName(this.template().name);
      then();
    };
    if (this.isCurrent) return go();
    this.waitFor(this.engmode.getTplData(this.template().id), (reply) => {
      this.show(reply);
      // After a failed reply isCurrent is still false, so the old content is not handed over.
      if (this.isCurrent) go();
      else this.tellFailure(reply);
    });
  }
}
