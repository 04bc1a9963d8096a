import { stepOf } from '../../../service/engmode/steps';
import { Component, computed, inject, signal } from '@angular/core';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { isFresh } from '../../../service/model/result';
import type { EditingScene } from '../../../service/model/scene';
import { SecurityService } from '../../../service/security.service';
import { TextService } from '../../../service/text.service';
import { SceneStepComponent } from '../../scene/step/scene-step.component';
import { ShareModule } from '../../share/share.module';
import { InstallPage } from '../installing/install-page';
import { InstallationHome } from '../installing/installation-home';
import { type Light, ProgressLightsComponent } from '../installing/progress-lights.component';
import {
  DONE,
  Distribution,
  type DistributionPorts,
  FAILED,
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

type Mark = 'done' | 'failed' | 'working' | 'waiting';
const LIGHTS: Record<Mark, Light> = { done: 'on', failed: 'bad', working: 'ask', waiting: 'off' };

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
  private readonly installationHome = inject(InstallationHome);
  private readonly security = inject(SecurityService);
  private readonly texts = inject(TextService);

  private readonly ports: DistributionPorts = {
    cloud: this.engmode,
    readItems: () => this.readItems(),
    labelOf: (kind) => this.texts.get(`view_template.${kind}`),
    align: ({ id, type, payload, gateway }) =>
      this.api.controlDevicePayload(id, type, payload, gateway),
    tell: (trouble) => this.tell(trouble),
  };
  protected readonly work = signal(new Distribution(this.ports, this.visit));
  protected readonly detail = signal<EditingScene | undefined>(undefined);
  /** What goes wrong behind the waiting notice is told once that is gone. */
  private untold?: Trouble[];

  protected readonly sections = computed(() =>
    KINDS.map((kind) => ({
      title: TITLES[kind],
      ...this.work().count(kind),
      jobs: this.work()
        .jobs()
        .filter((job) => job.kind === kind),
    })).filter(({ sum }) => sum),
  );
  protected readonly total = computed(() => ({
    finish: this.sections().reduce((all, { finish }) => all + finish, 0),
    sum: this.sections().reduce((all, { sum }) => all + sum, 0),
  }));
  protected readonly lights = computed(() =>
    this.work()
      .jobs()
      .map((job) => LIGHTS[this.markOf(job)]),
  );

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.work.set(new Distribution(this.ports, this.visit));
    this.enter();
  }

  override onBack(): void {
    const { finish, sum } = this.total();
    if (!this.work().installing() || finish === sum) return this.leave();
    const leave = { text: 'confirm', handler: () => this.leave() };
    this.toast.showAlertDialog('engmode.exitDistribute', '', leave, { text: 'cancel' });
  }

  protected markOf(job: Job): Mark {
    const { current, isRunning } = this.work();
    if (job.status === DONE) return 'done';
    if (job === current() && isRunning()) return 'working';
    return job.status === FAILED ? 'failed' : 'waiting';
  }

  protected reStartCheckProcess(): void {
    const work = this.work();
    if (work.isEntered) work.restart();
    else this.enter(() => work.restart());
  }

  protected onComplete(): void {
    if (!this.work().isFinished()) return;
    this.waitFor(this.engmode.finishInstalledTpl(), (reply) =>
      isFresh(reply) ? this.leave() : this.tellFailure(reply),
    );
  }

  private enter(then?: () => void): void {
    const untold: Trouble[] = (this.untold = []);
    this.waitFor(this.work().enter(), () => {
      this.untold = undefined;
      if (untold.length) this.tell(untold[0]);
      else then?.();
    });
  }

  private async readItems(): ReturnType<DistributionPorts['readItems']> {
    const { engmode, visit } = this;
    const query = { setupId: engmode.currSetupId };
    const gateways = await engmode.getGatewaysProcess(query);
    if (gateways?.code !== 200 || visit.closed) return { reply: gateways };
    this.installationHome.enter(gateways.body);
    const devices = await engmode.getBatchInstallProgress(query);
    if (devices?.code !== 200) return { reply: devices };
    const planned = {
      devices: engmode.getToInstallDevices(),
      scenes: engmode.getToInstallScenes(),
      automation: engmode.getToInstallAutoList(),
    };
    return { items: new Items(planned, gateways.body, devices.body.finish, this.security) };
  }

  private tell(trouble: Trouble): void {
    if (this.untold) this.untold.push(trouble);
    else if ('reply' in trouble) this.tellFailure(trouble.reply);
    else if ('code' in trouble) this.toast.showErrorToast(trouble.code);
    else this.toast.showFailToast(this.texts.find(trouble.text) ?? trouble.text);
  }
}
