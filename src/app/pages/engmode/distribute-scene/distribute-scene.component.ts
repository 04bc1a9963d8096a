/*
 * Shows the last step of an installation: jobs by kind, a light for each, and the way to finish. A
 * Distribution holds the jobs and their progress and reaches the cloud, the devices and the
 * messages through ports; the page derives sections, lights and counts from it. Entering makes a
 * new Distribution and lets it read the items; reStartCheckProcess starts the work, and onComplete
 * ends the installation once isFinished holds.
 */
import { stepOf, stepPage } from '../../../service/engmode/steps';
import { Component, computed, inject, signal } from '@angular/core';
import { from } from 'rxjs';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { HomeService } from '../../../service/home.service';
import type { EditingScene } from '../../../service/model/scene';
import type { TemplateDevice } from '../../../service/model/template';
import { SecurityService } from '../../../service/security.service';
import { TextService } from '../../../service/text.service';
import { SceneStepComponent } from '../../scene/step/scene-step.component';
import type { Failure } from '../../../service/writes/settle';
import { Writes } from '../../../service/writes/writes';
import { ShareModule } from '../../share/share.module';
import { InstallPage, heard } from '../installing/install-page';
import { InstallationHome } from '../installing/installation-home';
import { type Light, ProgressLightsComponent } from '../installing/progress-lights.component';
import {
  DONE,
  Distribution,
  type DistributionPorts,
  FAILED,
  IDLE,
  type Job,
  KINDS,
  type Kind,
  type Trouble,
} from './distribution';
import { Items } from './items';

const TITLES: Record<Kind, string> = {
  scene: 'scene.manual',
  automation: 'scene.intellect',
  gateway: 'common.gateway',
  scenePanel: 'default_type_name.SceneSwitch',
};

type Mark = 'done' | 'failed' | 'idle' | 'working' | 'waiting';
/**
 * Failed and idle share a light; the mark itself still tells them apart.
 */
const LIGHTS: Record<Mark, Light> = {
  done: 'on',
  failed: 'bad',
  idle: 'bad',
  working: 'ask',
  waiting: 'off',
};

const doneIn = (jobs: readonly Job[]) => jobs.filter(({ status }) => status === DONE).length;

/** The last step of an installation: scenes, automations and settings get into the home. */
@Component({
  selector: 'distribute-scene',
  templateUrl: './distribute-scene.component.html',
  styleUrl: './distribute-scene.component.scss',
  imports: [ShareModule, ProgressLightsComponent, SceneStepComponent],
})
export class DistributeSceneComponent extends InstallPage {
  protected readonly step = stepOf('distribute-scene');
  private readonly api = inject(CmdApiService);
  private readonly home = inject(HomeService);
  private readonly installationHome = inject(InstallationHome);
  private readonly security = inject(SecurityService);
  private readonly texts = inject(TextService);
  private readonly writes = inject(Writes);

  /**
   * Has to stand above work, whose initializer hands it over. The arrows look up the services only
   * when called.
   */
  private readonly ports: DistributionPorts = {
    cloud: this.engmode,
    readItems: () => this.readItems(),
    hasKeys: (serialNo) => this.hasKeys(serialNo),
    labelOf: (kind) => this.texts.get(`view_template.${kind}`),
    align: ({ id, type, payload, gateway }) =>
      this.api.controlDevicePayload(id, type, payload, gateway),
    tell: (trouble) => this.tell(trouble),
  };
  protected readonly work = signal(new Distribution(this.ports, this.visit));
  protected readonly detail = signal<EditingScene | undefined>(undefined);
  /** What goes wrong behind the waiting notice is told once that is gone. */
  private untold?: Trouble[];

  /**
   * A kind without jobs gives an empty list, which flatMap drops, so no empty section is shown.
   */
  protected readonly sections = computed(() =>
    KINDS.flatMap((kind) => {
      const jobs = this.work()
        .jobs()
        .filter((job) => job.kind === kind);
      return jobs.length ? { title: TITLES[kind], jobs, done: doneIn(jobs) } : [];
    }),
  );
  protected readonly done = computed(() => doneIn(this.work().jobs()));
  protected readonly lights = computed(() =>
    this.work()
      .jobs()
      .map((job) => LIGHTS[this.markOf(job)]),
  );

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    // Made after super, so it takes the visit as it is then; jobs of an earlier showing aren't
    // carried over.
    this.work.set(new Distribution(this.ports, this.visit));
    this.enter();
  }

  override onBack(): void {
    if (!this.work().isRunning()) return this.leave();
    const leave = { text: 'confirm', handler: () => this.leave() };
    this.toast.showAlertDialog('engmode.exitDistribute', '', leave, { text: 'cancel' });
  }

  protected markOf(job: Job): Mark {
    const { current, isRunning } = this.work();
    // The order decides: done and idle hold whatever the run does. While it runs, a job that
    // failed shows as waiting unless it is the current one; it shows as failed only when nothing
    // runs.
    if (job.status === DONE) return 'done';
    if (job.status === IDLE) return 'idle';
    if (isRunning()) return job === current() ? 'working' : 'waiting';
    return job.status === FAILED ? 'failed' : 'waiting';
  }

  protected reStartCheckProcess(): void {
    const work = this.work();
    // Without a completed entry there is nothing to start from, so the page enters again and
    // starts the work afterwards.
    if (work.isEntered) work.start();
    else this.enter(() => work.start());
  }

  protected async onComplete(): Promise<void> {
    if (!this.work().isFinished()) return;
    const { engmode, visit } = this;
    // Kept before the request, so that hasEnded asks about this installation even if engmode
    // changes meanwhile.
    const { currSetupId } = engmode;
    const finished = engmode.finishInstalledTpl().then(heard);
    const hasEnded = () => engmode.hasEnded(currSetupId);
    const errors = (failure: Failure) => (failure === 'undone' ? 549 : undefined);
    if (await this.writes.send(visit, 'delete', from(finished), hasEnded, { errors })) {
      this.end();
    }
  }

  private end(): void {
    // The page is left before the dialog appears. Only the choice to open the home clears engmode
    // here; the other button has no handler.
    this.leave();
    const handler = () => {
      this.engmode.clearInEngmode();
      this.navigator.navigateRoot('/welcome');
    };
    this.toast.showAlertDialog(
      'engmode.install_finished',
      'engmode.what_next',
      { text: 'engmode.open_home', handler },
      { text: 'engmode.next_home' },
    );
  }

  private enter(then?: () => void): void {
    // The callback keeps its own hold on the list, because the field must be emptied before tell
    // is called; otherwise tell would just put the trouble back on the list. Of several troubles
    // only the first is told.
    const untold: Trouble[] = (this.untold = []);
    this.waitFor(this.work().enter(), () => {
      this.untold = undefined;
      if (untold.length) this.tell(untold[0]);
      then?.();
    });
  }

  private async readItems(): ReturnType<DistributionPorts['readItems']> {
    const { engmode, visit } = this;
    const query = { setupId: engmode.currSetupId };
    const gateways = heard(await engmode.getGatewaysProcess(query));
    // Also stops when the page was left during the request, before installationHome is touched.
    if (gateways?.code !== 200 || visit.closed) return { reply: gateways };
    this.installationHome.enter(gateways.body);
    // The first gateway that names a home decides; with none the id is empty.
    const homeId = gateways.body.find((gateway) => gateway.homeId)?.homeId ?? '';
    const [devices, made] = await Promise.all([
      engmode.getBatchInstallProgress(query).then(heard),
      engmode.getMadeScenes(homeId).then(heard),
    ]);
    if (devices?.code !== 200) return { reply: devices };
    if (made?.code !== 200) return { reply: made };
    const isBound = ({ id }: TemplateDevice) =>
      gateways.body.some(({ gatewayId, status }) => gatewayId === id && status === 1);
    // Whole means that each planned gateway is reported with status 1 and no device is left in
    // uninstall. With two gateways planned and one of them not bound, the page leads back instead
    // of handing over items.
    const isWhole = engmode.toInstallGateWays.every(isBound) && !devices.body.uninstall.length;
    if (!isWhole) return this.leadToMissing();
    const planned = {
      devices: engmode.getToInstallDevices(),
      scenes: engmode.getToInstallScenes(),
      automation: engmode.getToInstallAutoList(),
    };
    const items = new Items(planned, gateways.body, devices.body.finish, this.security);
    return { items, outdated: items.outdated(made.body ?? []) };
  }

  private async hasKeys(serialNo: string): Promise<boolean> {
    const homeId = this.home.getHomeId() ?? '';
    // A failed request also counts as no keys; one key with an autoId is enough.
    const keys = heard(await this.engmode.getSceneKeys(homeId, serialNo));
    return keys?.code === 200 && Object.values(keys.body).some(({ autoId }) => autoId);
  }

  /** What has left the home, or was swapped since, joins like all others. */
  private leadToMissing(): undefined {
    const handler = () => this.navigator.navigateBack(stepPage('gateway-install'));
    this.toast.showAlertDialog(
      'engmode.devices_left',
      '',
      { text: 'get_it', handler },
      undefined,
      false,
    );
  }

  private tell(trouble: Trouble): void {
    // While the list is there, nothing is shown. Otherwise a reply, a code and a text each go
    // their own way; a text that find doesn't know is shown as it stands.
    if (this.untold) this.untold.push(trouble);
    else if ('reply' in trouble) this.tellFailure(trouble.reply);
    else if ('code' in trouble) this.toast.showErrorToast(trouble.code);
    else this.toast.showFailToast(this.texts.find(trouble.text) ?? trouble.text);
  }
}
