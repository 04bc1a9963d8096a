import { HttpClient } from '@angular/common/http';
import { Component, computed, inject, signal } from '@angular/core';
import type { ViewWillEnter } from '@ionic/angular/common';
import { Subscription, catchError, from, of, switchMap, timeout } from 'rxjs';
import { SceneDialogComponent } from '../../../components/scene-dialog/scene-dialog.component';
import { publicFile } from '../../../service/api/public-files';
import { CmdApiService } from '../../../service/cmd/cmd-api.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { HomeService } from '../../../service/home.service';
import { IntelligentService } from '../../../service/intelligent.service';
import type { SceneKind } from '../../../service/intelligent/editing-state';
import { Enabling } from '../../../service/intelligent/enabling';
import { readRecommendations } from '../../../service/intelligent/recommendations';
import type { EditingScene, LinkageRecord } from '../../../service/model/scene';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { RoomFirstService } from '../../../service/room-first.service';
import { TextService } from '../../../service/text.service';
import { frameByFrame } from '../../../utils/frame-by-frame';
import { painted } from '../../../utils/idle';
import { ShareModule } from '../../share/share.module';
import { EnableSwitchComponent } from '../enable-switch/enable-switch.component';
import { ImageCardComponent } from '../image-card/image-card.component';
import { sceneTone } from '../scene-tone';

type Row = EditingScene | LinkageRecord;

// prettier-ignore
const TABS = [
  { kind: 'scene', label: 'scene.manual', lead: 'scene.manual_desc', first: 'scene.manual_add' },
  { kind: 'automation', label: 'scene.intellect', lead: 'scene.intellect_desc', first: 'scene.intellect_add' },
  { kind: 'linkage', label: 'scene.linkage', lead: 'scene.linkage_desc', first: 'scene.linkage_add_tip' },
  { kind: 'light-group', label: 'scene.smart_light_group', lead: 'scene.light_group_desc', first: 'scene.light_group_add_tip' },
] as const;

const PER_FRAME = 5;
const ROW_PX = 65;
const DOWNLOAD_MS = 20_000;

/** The home's manual scenes, automations, linkages and light groups, under the recommended scenes. */
@Component({
  selector: 'app-scene',
  templateUrl: './scene.page.html',
  styleUrl: './scene.page.scss',
  imports: [ShareModule, EnableSwitchComponent, ImageCardComponent, SceneDialogComponent],
})
export class ScenePage implements ViewWillEnter {
  private readonly cmd = inject(CmdApiService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly home = inject(HomeService);
  private readonly http = inject(HttpClient);
  private readonly intelligent = inject(IntelligentService);
  private readonly navigator = inject(NavigatorService);
  private readonly roomFirst = inject(RoomFirstService);
  private readonly texts = inject(TextService);
  private readonly uiData = inject(UIDataService);
  protected readonly enabling = inject(Enabling);

  private download = new Subscription();

  protected readonly isTrial = computed(() => this.uiData.keeper() === 'gateway');
  protected readonly recommends = computed(() => this.intelligent.getRecommends());
  protected readonly isDownloading = signal(false);
  private readonly hasFailed = signal(false);
  /** Whether the cloud has told its scenes and automations: until then, none doesn't mean none. */
  protected readonly cloudLists = computed(() => {
    if (this.uiData.isKnown('scenes')) return 'told';
    return this.hasFailed() ? 'failed' : 'asked';
  });

  protected readonly tabs = computed(() =>
    TABS.filter(({ kind }) => kind !== 'linkage' || this.intelligent.supportLinkage()),
  );
  protected readonly activeTab = computed(() =>
    this.tabs().find(({ kind }) => kind === (this.intelligent.activeType() ?? 'scene')),
  );
  protected readonly rows = computed<readonly Row[]>(() => {
    switch (this.activeTab()?.kind) {
      case 'scene':
        return this.uiData.getScenes();
      case 'automation':
        return this.uiData.getAutomations(false);
      case 'linkage':
        return this.uiData.getLinkages();
      default:
        return this.uiData.getLightGroups();
    }
  });
  protected readonly drawn = frameByFrame(this.rows, PER_FRAME, this.activeTab);
  /** The room for all of them is there at once: else the page would jump up at a change of tabs. */
  protected readonly height = computed(() => this.rows().length * ROW_PX);

  /** What is known is drawn first, and then the cloud is asked for more. */
  ionViewWillEnter(): void {
    this.intelligent.cleanScene();
    // A scene is saved in the cloud, and a trial shows the gateway's.
    if (this.isTrial()) this.cmd.queryScene();
    if (!this.uiData.isNormalMode()) return;
    this.queryRecommend();
    // No report tells what another phone has changed.
    this.queryScene();
  }

  onBack(): void {
    if (!this.isTrial()) return this.navigator.navigateBack('/myHome');
    this.navigator.navigateBack('/engmode/trial-mode', { from: 'gateway-management' });
  }

  protected onViewRecommend(): void {
    if (this.discover.canHomeEdit()) this.navigator.navigateForward('/scene/recommend');
  }

  protected onChangeTab(kind: SceneKind): void {
    this.intelligent.activeType.set(kind);
  }

  protected onAddScene(type: SceneKind): void {
    if (!this.discover.canEdit()) return;
    this.roomFirst.askForDevice(() => {
      this.intelligent.activeType.set(type);
      this.navigator.navigateForward('/scene/add', { type });
    });
  }

  protected onEdit(row: Row, kind: SceneKind): void {
    if (!this.discover.canEdit()) return;
    if ('actions' in row) {
      this.intelligent.setCurrentScene(row);
      this.navigator.navigateForward('/scene/detail');
    } else {
      const page = kind === 'linkage' ? '/scene/linkage-detail' : '/scene/light-group';
      this.navigator.navigateForward(page, { id: row.id });
    }
  }

  protected pictureOf(row: Row): string {
    return 'actions' in row ? row.icon || 'at-home' : 'linkage_def';
  }

  protected toneOf(row: Row): string {
    return sceneTone(row.icon);
  }

  protected queryScene(): void {
    const homeId = this.home.getHomeId();
    if (!homeId) return;
    this.hasFailed.set(false);
    void painted().then(() =>
      this.intelligent.getSceneListFromCloud(
        homeId,
        (isFresh) => this.hasFailed.set(!isFresh),
        () => this.hasFailed.set(true),
      ),
    );
  }

  /** What can't be had, or is no list of records, leaves the last download in its place. */
  private queryRecommend(): void {
    this.download.unsubscribe();
    this.isDownloading.set(true);
    const file = publicFile('recommendation/recommendations', this.texts.language);
    this.download = from(painted())
      .pipe(
        switchMap(() => this.http.get<unknown>(file)),
        timeout(DOWNLOAD_MS),
        catchError(() => of(undefined)),
      )
      .subscribe((file) => {
        const recommends = readRecommendations(file);
        if (recommends) this.intelligent.setRecommends(recommends);
        this.isDownloading.set(false);
      });
  }
}
