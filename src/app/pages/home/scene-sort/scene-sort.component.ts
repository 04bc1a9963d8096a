/*
 * Lets the user move scenes up and down and saves the resulting order. The list comes from the
 * stored scenes and settings until the first move, and from the page's own sorted copy after that.
 * Moving and saving both wait until scenes and settings are known to be current, so that an
 * outdated list can't overwrite an order made elsewhere. Each entry to the page starts a new visit
 * and drops moves that weren't saved.
 */
import { Component, Injector, computed, inject, signal } from '@angular/core';
import type { ViewWillEnter, ViewWillLeave } from '@ionic/angular/common';
import { CustomToastService } from '../../../service/custom-toast.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { HomeKnowledge } from '../../../service/home/home-knowledge';
import { IntelligentService } from '../../../service/intelligent.service';
import type { EditingScene } from '../../../service/model/scene';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { WayOut } from '../../../service/navigator/way-out';
import { UserService } from '../../../service/user.service';
import { frameByFrame } from '../../../utils/frame-by-frame';
import { keepFocus } from '../../../utils/keep-focus';
import { Visit } from '../../../utils/visit';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { SHOWN_SCENES, inSavedOrder } from '../scene-order';

/** The order of the home's scenes, the first of which the home page shows. */
@Component({
  selector: 'app-scene-sort',
  templateUrl: './scene-sort.component.html',
  styleUrl: './scene-sort.component.scss',
  imports: [ShareModule],
})
export class SceneSortComponent implements ViewWillEnter, ViewWillLeave {
  private readonly discover = inject(DiscoverHelperService);
  private readonly injector = inject(Injector);
  private readonly intelligent = inject(IntelligentService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly navigator = inject(NavigatorService);
  private readonly toast = inject(CustomToastService);
  private readonly user = inject(UserService);
  private readonly wayOut = inject(WayOut);
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    isChanged: () => this.isMoved,
    save: () => this.onSave(),
  });
  private visit = new Visit();
  private isMoved = false;
  /** The scenes and their order are those of now: only then they are sorted. */
  private isCurrent = false;
  /**
   * Undefined until something is moved, so that the list still follows newly loaded scenes and
   * settings; from then on it is fixed.
   */
  private readonly sorted = signal<readonly EditingScene[] | undefined>(undefined);

  readonly scenes = computed(
    () =>
      this.sorted() ??
      inSavedOrder(this.intelligent.getSceneList(), this.user.userInfo.getSceneOrder()),
  );
  private readonly drawn = frameByFrame(this.scenes);
  /** What the home page shows, and what it doesn't; it shows a short list as a whole. */
  protected readonly sections = computed(() => {
    // The split goes by the length of the whole list and not by what is drawn so far. "first" is
    // the index in the whole list at which a section begins: with 10 scenes the second section
    // starts at 8 and holds two.
    const scenes = this.drawn();
    return this.scenes().length < SHOWN_SCENES
      ? [{ title: '', first: 0, scenes }]
      : [
          { title: 'scene.shown', first: 0, scenes: scenes.slice(0, SHOWN_SCENES) },
          { title: 'scene.hidden', first: SHOWN_SCENES, scenes: scenes.slice(SHOWN_SCENES) },
        ];
  });

  ionViewWillEnter(): void {
    this.visit = new Visit();
    this.isMoved = false;
    this.sorted.set(undefined);
    // Not awaited: the page shows the list it has meanwhile, and a move made before the answer
    // waits in canSort.
    void this.knowledge
      .renew('scenes', 'settings')
      .then((isCurrent) => (this.isCurrent = isCurrent));
  }

  ionViewWillLeave(): void {
    this.visit.unsubscribe();
  }

  onUpward(index: number): void {
    void this.move(index, -1);
  }

  onDownward(index: number): void {
    void this.move(index, 1);
  }

  async onSave(): Promise<void> {
    if (this.discover.showOfflineMessage() || !(await this.canSort())) return;
    const { visit } = this;
    // Takes the ids after the wait, and of the hidden section too, so the saved order covers the
    // whole list.
    const ids = this.scenes().map(({ id }) => id);
    this.toast.showWaitMessageToast('save');
    this.user.setUserSettingByType('scene', ids).subscribe((reply) => {
      // A null reply counts as a failure as well. isMoved then stays true, so the moves still
      // count as unsaved.
      if (reply?.code !== 200) {
        this.toast.showErrorToast(2009);
        return;
      }
      this.toast.showSuccessMessageToast('change');
      // Has to be cleared before onBack runs, which would otherwise find unsaved work.
      this.isMoved = false;
      this.wayOut.leadOn(visit, 1500, () => this.onBack());
    });
  }

  onBack(): void {
    this.unsaved.leave(() => this.navigator.navigateBack('/myHome'));
  }

  private async canSort(): Promise<boolean> {
    // A yes is remembered and spares further requests; after a no, the next move or save asks
    // again.
    this.isCurrent ||= await this.knowledge.ensure(this.visit, 'scenes', 'settings');
    return this.isCurrent;
  }

  /** Exchanges the scene with its neighbour, which may be another one once the order has been told. */
  private async move(index: number, by: 1 | -1): Promise<void> {
    // Remembers the scene by id, since its index may be out of date after the wait: b at index 1
    // of a, b, c is at index 2 once the order turns out to be c, a, b.
    const { id } = this.scenes()[index];
    if (!(await this.canSort())) return;
    const scenes = [...this.scenes()];
    const place = scenes.findIndex((scene) => scene.id === id);
    const [one, other] = [scenes[place], scenes[place + by]];
    // Covers the first scene moved up, the last one moved down, and a scene that has gone during
    // the wait: findIndex then gives -1, where the array holds nothing.
    if (!one || !other) return;
    keepFocus(this.injector);
    this.isMoved = true;
    // Copies rather than changes the array, so that the signal notices. For b moved down in a, b,
    // c, the steps are a, c, c and then a, c, b.
    this.sorted.set(scenes.with(place, other).with(place + by, one));
  }
}
