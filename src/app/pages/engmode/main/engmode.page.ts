/*
 * Gathers what an installer can take up again: the templates, the unfinished installations and a
 * draft. Entering the page resets the state held by the shared engmode service and then loads both
 * lists together, and the replies land in signals. Templates are opened by id, while an
 * installation is first written into the engmode service, because the navigation to its next page
 * carries no parameters. Adding a shared template and deleting an installation both go through
 * write, and touch the page afterwards only if the visit is still open.
 */
import { stepPage } from '../../../service/engmode/steps';
import { Component, inject, signal, viewChild } from '@angular/core';
import { ChoiceSheetComponent } from '../../../components/choice-sheet/choice-sheet.component';
import { NameDialogComponent } from '../../../components/name-dialog/name-dialog.component';
import { scanQrCode } from '../../../platform/qr-code';
import { CloudTemplates } from '../../../service/engmode/cloud-templates';
import type { WizardSnapshot } from '../../../service/engmode/wizard-draft';
import { GatewayService } from '../../../service/gateway.service';
import { IntelligentService } from '../../../service/intelligent.service';
import { LogService } from '../../../service/log.service';
import type { TemplateSetup } from '../../../service/model/installation';
import { type Result, isFresh } from '../../../service/model/result';
import { type HouseTemplate, templateContent } from '../../../service/model/template';
import { PermissionService } from '../../../service/permission.service';
import { TextService } from '../../../service/text.service';
import { UserInfoService } from '../../../service/user/user-info.service';
import { parseJson } from '../../../utils/parse-json';
import { ShareModule } from '../../share/share.module';
import { TemplatesPage } from '../templates-page';
import { HouseCardComponent } from './house-card.component';

/** Where an installation goes on from each step, and how many of its house's windows are lit by then. */
const STEPS: Partial<Record<string, { page: string; lit: number }>> = {
  home: { page: stepPage('gateway-install'), lit: 1 },
  gateway: { page: stepPage('gateway-install'), lit: 2 },
  device: { page: stepPage('gateway-install'), lit: 3 },
  scene: { page: stepPage('distribute-scene'), lit: 4 },
  automation: { page: stepPage('distribute-scene'), lit: 4 },
};

/**
 * An empty temId counts as none, so such a template goes by its uuid. The same id opens the
 * template's page and tells whether a scanned code is in the list already.
 */
const idOf = ({ temId, uuid }: HouseTemplate) => temId || uuid;

/** The installer's first page: what he has left unfinished, and his templates. */
@Component({
  selector: 'app-engmode',
  templateUrl: './engmode.page.html',
  styleUrl: './engmode.page.scss',
  imports: [ShareModule, ChoiceSheetComponent, HouseCardComponent, NameDialogComponent],
})
export class EngmodePage extends TemplatesPage {
  private readonly intelligent = inject(IntelligentService);
  private readonly onboarding = inject(GatewayService);
  private readonly log = inject(LogService);
  private readonly permissions = inject(PermissionService);
  private readonly templates = inject(CloudTemplates);
  private readonly texts = inject(TextService);
  private readonly userInfo = inject(UserInfoService);
  private readonly sheet = viewChild.required(ChoiceSheetComponent);

  protected readonly steps = STEPS;
  readonly tplList = signal<readonly HouseTemplate[]>([]);
  readonly unfinishedTpl = signal<readonly TemplateSetup[]>([]);
  readonly draft = signal<WizardSnapshot | undefined>(undefined);
  /** Of the list of templates: one that is empty because nobody told it is not called empty. */
  readonly state = signal<'loading' | 'loaded' | 'failed'>('loading');

  readonly createTemplateVisible = signal(false);
  readonly templateName = signal('');
  readonly reInstallDialog = signal(false);
  readonly inputHomeName = signal('');
  /**
   * The installation that the delete dialog is about. It stays set until a deletion succeeds, so
   * asking again for the same installation leaves the typed home name as it was.
   */
  private dialogTpl?: TemplateSetup;

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    const { engmode } = this;
    engmode.setInEngmode();
    engmode.exitUnfinishedTpl();
    engmode.closeTemplate();
    this.intelligent.setIsEngMode(true);
    this.draft.set(engmode.getTmpData());
    this.load();
  }

  override onBack(): void {
    this.engmode.clearInEngmode();
    this.navigator.navigateBack('/welcome');
  }

  load(): void {
    const { engmode } = this;
    this.state.set('loading');
    // Neither list is shown before both requests have settled, so that one failure message can
    // speak for the two.
    const both = Promise.all([engmode.getAllTplList(), engmode.getUnfinishedTplList()]);
    this.waitFor(both, ([templates, setups]) => {
      this.showTemplates(templates);
      if (setups?.code === 200) this.showUnfinished(setups.body);
      // A missing reply is null, and find hands that null back, whereas undefined means that both
      // replies are fresh. A plain truth test would therefore miss it. If both have failed, only
      // the templates' failure is told.
      const failed = [templates, setups].find((reply: Result | null) => !isFresh(reply));
      if (failed !== undefined) this.tellFailure(failed);
    });
  }

  onShowAction(): void {
    const choices = [
      { label: 'engmode.scan', value: () => this.scanToAddTpl() },
      { label: 'engmode.connect', value: () => this.connectGateway() },
    ];
    // The value of each choice is a function, and the sheet's callback runs the one that was
    // picked.
    this.sheet().show({ title: 'more', choices, hasCancel: true }, (act) => act());
  }

  /** The set-up ends by sending the gateway into a Wi-Fi, so it must begin by asking which. */
  private connectGateway(): void {
    this.onboarding.beginAdd();
    this.navigator.navigateForward('/manage/gateway-get-wlan');
  }

  // Templates.

  addTemplate(): void {
    this.unlessDraft(() => this.createTemplateVisible.set(true));
  }

  onConfirm(): void {
    // A name that is refused leaves the dialog open and the engmode service untouched.
    if (!this.isName(this.templateName(), 'template_name')) return;
    this.createTemplateVisible.set(false);
    this.engmode.closeTemplate();
    this.engmode.setNewTemplateName(this.templateName());
    this.engmode.setToInstallScenes(this.intelligent.getEngModeTemplate());
    this.navigator.navigateForward(stepPage('create-template'));
  }

  goToTplView(template: HouseTemplate): void {
    const { name } = template;
    this.navigator.navigateForward('/engmode/view-template', { id: idOf(template), name });
  }

  scanToAddTpl(): void {
    // A scan that fails is only logged; the installer sees no message for it.
    const scan = () =>
      scanQrCode(this.texts.get('engmode.scan')).then(
        (code) => void this.addTpl(code),
        (error: unknown) => this.log.warn('EngmodePage scan', error),
      );
    this.permissions.checkCameraPermission(scan, () => this.permissions.offerSettings('camera'));
  }

  /**
   * The visit is held in a local, so the checks after each wait ask about the visit in which the
   * code came back, and a page that was left meanwhile shows nothing more.
   */
  async addTpl(temId: string): Promise<void> {
    const { engmode, visit } = this;
    if (visit.closed) return;
    if (this.tplList().some((template) => idOf(template) === temId)) {
      return this.toast.showModuleErrorToast('engmode', 'exist');
    }
    // Goes to write along with the request: it asks the cloud templates for the id, apart from
    // what the request itself answers.
    const isThere = () => this.templates.has(temId);
    const fail = (reply: Result | null) => this.tellFailure(reply, 'add_share_fail');
    if (!(await this.write('add', engmode.addSharedTpl(temId), isThere, fail))) return;
    if (visit.closed) return;
    this.waitFor(engmode.getAllTplList(), (templates) => {
      this.showTemplates(templates);
      this.toast.showSuccessMessageToast('add');
    });
  }

  confirmDelDraft(): void {
    this.toast.showAlertDialog(
      'engmode.discard_draft',
      undefined,
      { text: 'discard', role: 'destructive', handler: () => this.discardDraft() },
      { text: 'cancel' },
    );
  }

  /**
   * The base class discards the draft itself; the signal is this page's own copy and would go on
   * showing it.
   */
  protected override discardDraft(): void {
    super.discardDraft();
    this.draft.set(undefined);
  }

  /**
   * A reply with code 200 fills the list even if it isn't fresh, but the state is then 'failed'.
   * Without such a reply the list on screen stays, and only an empty one is filled from the
   * templates that the engmode service holds.
   */
  private showTemplates(reply: Result<HouseTemplate[]> | null): void {
    if (reply?.code === 200) this.tplList.set(reply.body);
    else if (!this.tplList().length) this.tplList.set(this.engmode.getTemplates());
    this.state.set(isFresh(reply) ? 'loaded' : 'failed');
    const whose = `${this.userInfo.getUserName() ?? ''}${this.texts.get('engmode.users_tpl')}`;
    // Must follow the update of the list, whose length it counts: with three templates the
    // suggested name ends in "-4", with none in "-1". Each load replaces the suggestion.
    this.templateName.set(`${whose}-${this.tplList().length + 1}`);
  }

  // Installations.

  goToUnfinishedTpl(setup: TemplateSetup): void {
    const content = parseJson(setup.templateContent);
    const step = STEPS[setup.process];
    // Content that can't be parsed, or a process without an entry in STEPS, stops here, before
    // anything is written into the engmode service. For example, 'scene' leads to the page for
    // distributing scenes, while 'home', 'gateway' and 'device' all lead to the gateway's
    // installation.
    if (!content || !step) return this.toast.showModuleErrorToast('engmode', 'cannot_resume');
    const { engmode } = this;
    const { rooms, devices, scenes, automation } = engmode.reconfigTplData(
      templateContent(content),
    );
    // Everything from here on must be set before the navigation, as the next page is given only
    // its path.
    engmode.setToInstallAllData(rooms, devices, scenes, automation);
    engmode.setNewTemplateName(setup.templateName);
    engmode.setSetupId(setup.setupId);
    engmode.inUnFinishProgress = true;
    engmode.setPatchInstallFlag(true);
    this.navigator.navigateForward(step.page);
  }

  confirmDelUnfinishedTpl(setup: TemplateSetup): void {
    // The name that was typed for another home confirms nothing.
    if (setup.setupId !== this.dialogTpl?.setupId) this.inputHomeName.set('');
    this.dialogTpl = setup;
    this.reInstallDialog.set(true);
  }

  async onConfimReInstall(): Promise<void> {
    const { engmode, visit } = this;
    const setupId = this.dialogTpl?.setupId;
    if (!setupId || !this.isName(this.inputHomeName(), 'home_name')) return;
    // The deletion's counterpart to the check in addTpl: it asks whether the installation has
    // ended, whatever the request answered.
    const isGone = () => engmode.hasEnded(setupId);
    const fail = (reply: Result | null) => {
      if (reply?.code === 654) this.toast.showErrorToast(1001);
      else this.tellFailure(reply, 'fail_del');
    };
    const request = engmode.delUnfinishedTpl(setupId, this.inputHomeName());
    // After a failure the dialog stays open with its name, so the installer can correct it and try
    // again.
    if (!(await this.write('delete', request, isGone, fail)) || visit.closed) return;
    this.reInstallDialog.set(false);
    this.dialogTpl = undefined;
    // The row is dropped from the list at hand, without loading again. Going through
    // showUnfinished gives the engmode service the same shortened list.
    this.showUnfinished(this.unfinishedTpl().filter((setup) => setup.setupId !== setupId));
    this.toast.showAlertMessage('delete_setup_tip', undefined, 'get_it');
  }

  private showUnfinished(setups: TemplateSetup[]): void {
    this.unfinishedTpl.set(setups);
    this.engmode.restoreUnfinishedTpl(setups);
  }
}
