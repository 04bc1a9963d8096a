/*
 * Checks that a move made on an outdated list is applied to the order that the cloud holds by
 * then. The simulated cloud gets a new scene and another order after the app has loaded its list,
 * and the page's tap comes before the answer.
 */
import { TestBed } from '@angular/core/testing';
import { delay } from 'rxjs';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { IntelligentService } from '../../../service/intelligent.service';
import { SceneSortComponent } from './scene-sort.component';

describe('the order of scenes', () => {
  beforeEach(() => vi.useFakeTimers());
  afterEach(() => vi.useRealTimers());

  it('is changed as another phone has left it, with the scenes that are new', async () => {
    const at = new TestHome().open();
    const { sim, cloud } = at;
    TestBed.inject(IntelligentService).getSceneListFromCloud(sim.homeId);
    vi.spyOn(TestBed.inject(DiscoverHelperService), 'showOfflineMessage').mockReturnValue(false);
    await vi.advanceTimersByTimeAsync(6000);

    const added = sim.addScene({ sceneName: 'New', action: [] });
    const ids = sim.scenes.filter(({ sceneType }) => sceneType === 'scene').map(({ id }) => id);
    // With old scenes a, b, c and the new one n, the ids are a, b, c, n and this order is n, c, b,
    // a.
    const sceneOrder = [added.id, ...ids.slice(0, -1).reverse()];
    const info = { [sim.homeId]: { sceneOrder } };
    const written: unknown[] = [];
    cloud['getRawDataService'] = () => at.reply(() => ({ info })).pipe(delay(2000));
    cloud['setRawDataService'] = (...document: unknown[]) =>
      at.reply(() => written.push(...document));

    const page = createPage(SceneSortComponent).componentInstance;
    page.ionViewWillEnter();
    // Taps the second scene of the old list, b in the example, while the settings are still 2000
    // ms away.
    page.onDownward(1);
    await vi.advanceTimersByTimeAsync(2000);
    void page.onSave();
    await vi.advanceTimersByTimeAsync(2000);
    const [back, leave] = ids;
    // In the new order b stands before a, so moving it down gives n, c, a, b: the last two are the
    // old list's first two.
    const saved = [...sceneOrder.slice(0, -2), back, leave];
    expect(written).toMatchObject([{ info: { [sim.homeId]: { sceneOrder: saved } } }]);
  });
});
