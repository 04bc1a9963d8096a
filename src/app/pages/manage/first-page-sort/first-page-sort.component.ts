/*
 * Lets the user put one part of a touch panel's screen in order and writes that order to the
 * panel, or hands it back to the setup step when a template is being edited. The tiles come from
 * the local order once one was moved, and until then from the items in the address; both are
 * matched with what is on offer. Saving runs as an edit of a record that holds keys, and only the
 * final step turns these into the items that the cloud takes. After a save the page waits a moment
 * and leads on.
 */
import { stepPage } from '../../../service/engmode/steps';
import { moveItemInArray } from '@angular/cdk/drag-drop';
import { Component, computed, inject, input, signal } from '@angular/core';
import { PanelScreenComponent } from '../../../components/panel-screen/panel-screen.component';
import { HttpApiService } from '../../../service/api/http-api.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { GlobalUpdateService } from '../../../service/global-update.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { HomeKnowledge } from '../../../service/home/home-knowledge';
import { HomeService } from '../../../service/home.service';
import { TextService } from '../../../service/text.service';
import {
  SCREEN_PARTS,
  type ScreenPart,
  keyOf,
  storedItems,
  storedKeys,
} from '../../../service/touch-panel/screen';
import type { Records } from '../../../service/writes/records';
import { Writes } from '../../../service/writes/writes';
import { joinWords } from '../../../utils/languages';
import { flag, text } from '../../../utils/shape';
import { ShareModule } from '../../share/share.module';
import { UnsavedWork } from '../../share/unsaved-work';
import { VisitedPage } from '../../share/visited-page';
import { ScreenOffers, withKeys } from '../touch-panel/screen-offers';
import { HANDED_AS } from '../touch-panel/screen-picker';

/** Time to read that it is saved. */
const LEAVE_MS = 1500;

const NONE = {
  param: 'gateway_manage.select_no_param',
  scene: 'gateway_manage.select_no_home_scene',
  device: 'gateway_manage.select_no_common_device',
};

/** One part of a screen, by the keys of what it shows. */
interface Shown {
  id: string;
  keys: string[];
  /** Also an empty part is told to a panel that has none yet. */
  isSet: boolean;
}

/** Puts one part of a touch panel's screen in order, and saves it. */
@Component({
  selector: 'app-first-page-sort',
  templateUrl: './first-page-sort.component.html',
  styleUrl: './first-page-sort.component.scss',
  imports: [ShareModule, PanelScreenComponent],
})
export class FirstPageSortComponent extends VisitedPage {
  private readonly api = inject(HttpApiService);
  private readonly discover = inject(DiscoverHelperService);
  private readonly uiData = inject(UIDataService);
  private readonly home = inject(HomeService);
  private readonly knowledge = inject(HomeKnowledge);
  private readonly offers = inject(ScreenOffers);
  private readonly texts = inject(TextService);
  private readonly toast = inject(CustomToastService);
  private readonly unsaved = new UnsavedWork({
    visit: () => this.visit,
    // A choice counts as unsaved from the first move until a save succeeds, even if the tile was
    // moved back.
    isChanged: () => !!this.order() && !this.isSaved(),
    save: () => this.onSave(),
  });
  private readonly updates = inject(GlobalUpdateService);
  private readonly writes = inject(Writes);

  readonly id = input('');
  readonly name = input('');
  readonly sortType = input<ScreenPart>('param');
  readonly isConfig = input(false, { transform: flag });
  readonly mainParams = input('');
  readonly sortScenes = input('');
  readonly sortDevices = input('');
  /** What the panel showed when the choice began. */
  readonly opened = input('');

  /**
   * Undefined until a tile is moved, and from then on the keys of all the tiles in their new
   * order.
   */
  private readonly order = signal<string[] | undefined>(undefined);
  private readonly offered = computed(() => this.offers.all(this.sortType()));
  protected readonly tiles = computed(() => {
    const part = this.sortType();
    return withKeys(this.offered(), this.order() ?? storedKeys(part, this[HANDED_AS[part]]()));
  });
  protected readonly places = computed(() => SCREEN_PARTS[this.sortType()].places);
  protected readonly none = computed(() => NONE[this.sortType()]);
  protected readonly title = computed(() => {
    const words = [`gateway_detail.${this.sortType()}`, 'home.sort'].map((key) =>
      this.texts.get(key),
    );
    return joinWords(this.texts, ...words);
  });

  /**
   * Holds a key and not a place, so the mark stays with its tile as it moves. An empty or unknown
   * key marks the first tile.
   */
  protected readonly touched = signal('');
  /** The place of the tile that the arrows move. */
  protected readonly marked = computed(() =>
    Math.max(
      0,
      this.tiles().findIndex(({ key }) => key === this.touched()),
    ),
  );
  protected readonly isSaved = signal(false);

  override ionViewWillEnter(): void {
    super.ionViewWillEnter();
    this.isSaved.set(false);
  }

  override onBack(): void {
    this.unsaved.leave(() => super.onBack());
  }

  /**
   * The keys are a new array, which moveItemInArray changes in place, so the signal gets a new
   * value and the tiles follow. Moving 0 to 2 in a, b, c gives b, c, a.
   */
  protected move(from: number, to: number): void {
    const keys = this.tiles().map(({ key }) => key);
    // Read before the move, since another tile may stand at this place afterwards.
    this.touched.set(keys[from]);
    moveItemInArray(keys, from, to);
    this.order.set(keys);
  }

  protected async onSave(): Promise<void> {
    if (this.discover.showOfflineMessage()) return;
    const id = this.id();
    const keys = this.tiles().map(({ key }) => key);
    // Nothing is written to a panel here; the order goes back with the navigation, and for scenes
    // and devices the parameters are empty.
    if (this.uiData.keeper() === 'template') {
      // A template's panel has only readings.
      const told = this.sortType() === 'param' ? { id, mainParams: this.itemsOf(keys) } : {};
      return this.navigator.navigateBack(stepPage('improve-gateway-info'), told);
    }
    // Marked as not set, whereas the new state is set, so the two differ even when their keys are
    // equal, as with an empty part.
    const opened = { id, keys: storedKeys(this.sortType(), this.opened()), isSet: false };
    const notice = this.texts.get('wait.save');
    // Without a result the page stays as it is, with the order still unsaved. With one, its keys
    // are handed on and not the local ones.
    const saved = await this.writes.edit(
      this.visit,
      this.screen,
      { opened, now: { id, keys, isSet: true } },
      { notice, errors: (failure) => (failure === 'unknown' ? undefined : 'save') },
    );
    if (!saved) return;
    this.isSaved.set(true);
    this.toast.showSuccessMessageToast('save');
    this.leadOn(LEAVE_MS, () => this.goOn(this.itemsOf(saved.keys)));
  }

  private get screen(): Records<Shown> {
    // Taken once for the whole record, so its callbacks keep to one panel and one part.
    const [id, part] = [this.id(), this.sortType()];
    const { field } = SCREEN_PARTS[part];
    return {
      kind: 'screen',
      // A panel that is new may not be in the home yet.
      list: () => {
        const stored = this.home.getDeviceById(id)?.payload?.[field];
        return [{ id, keys: storedKeys(part, stored), isSet: !!stored }];
      },
      // What another phone has put on the screen is saved with it, and so has to be known.
      renew: async () => {
        // Outside normal mode this is simply true. Otherwise the scenes, or the rooms for readings
        // and devices, are renewed, and that and the reading of the things both have to succeed.
        const isKnown =
          !this.uiData.isNormalMode() ||
          this.knowledge.renew(part === 'scene' ? 'scenes' : 'rooms');
        return (await Promise.all([isKnown, this.updates.readThings()])).every(Boolean);
      },
      edit: ({ keys }) =>
        this.api.configTouchPanelGateway({
          homeId: this.home.getHomeId() ?? '',
          serialNo: id,
          [field]: this.itemsOf(keys),
        }),
    };
  }

  /** A tile that can't be offered, as the cloud doesn't say what its device is, stays while there is room. */
  private itemsOf(keys: readonly string[]): string {
    const part = this.sortType();
    const panel = this.home.getDeviceById(this.id());
    // Items that the home is unclear about, by their deviceId or else their id.
    const kept = storedItems(panel?.payload?.[SCREEN_PARTS[part].field])
      .filter(({ id, deviceId }) => this.home.isUnclear(text(deviceId ?? id)))
      // The order of the list is what counts.
      .map((item) => ({ key: keyOf(part, item), item: { ...item, sort: undefined } }));
    // With 6 places and 4 keys that are on offer, up to 2 unclear items can stay.
    const room = SCREEN_PARTS[part].places - withKeys(this.offered(), keys).length;
    // A negative end would make slice count from the back, so the room is held at 0 or above.
    const known = [...this.offered(), ...kept.slice(0, Math.max(0, room))];
    // The keys alone decide what is sent and in which order. A key found in neither list gives an
    // empty array, which flatMap drops.
    return JSON.stringify(keys.flatMap((key) => known.find((it) => it.key === key)?.item ?? []));
  }

  private goOn(list: string): void {
    // Only readings chosen outside configuration go forward, with the saved list, to the device's
    // page.
    if (this.sortType() !== 'param' || this.isConfig()) {
      return this.navigator.navigateBack('/manage/equip/detail');
    }
    this.navigator.navigateForward('/device/device-detail-wifi', {
      id: this.id(),
      type: 'TouchPanelGateway',
      name: this.name(),
      mainParams: list,
    });
  }
}
