/*
 * Takes the first-use page through its life in one test: without a home, with an empty home, and
 * with a home that has something in it. It reads the texts on the page and watches for the address
 * that leads on.
 */
import { TestBed } from '@angular/core/testing';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import type { HomeRecord } from '../../../service/model/home';
import { NavigatorService } from '../../../service/navigator/navigator.service';
import { InitialPageComponent } from './initial-page.component';

it('the first-use page follows a home that is chosen, and leaves once something is in it', () => {
  vi.useFakeTimers();
  const at = new TestHome();
  const navigateRoot = vi.spyOn(TestBed.inject(NavigatorService), 'navigateRoot').mockReturnValue();
  // Called without a home, this leaves none chosen, so only the offer to create one is shown.
  at.home.setHomeInfo();
  const page = createPage(InitialPageComponent);
  page.componentInstance.ionViewWillEnter();
  const shown = () => {
    page.detectChanges();
    const parts = (page.nativeElement as HTMLElement).querySelectorAll(
      'app-home-menu span, .way b',
    );
    return [...parts].map((part) => part.textContent.trim());
  };
  expect(shown()).toEqual(['Create Your Home']);

  const home = { homeId: at.sim.homeId, homeName: 'Villa' } as HomeRecord;
  at.home.setHomeList([home]);
  at.home.setHomeInfo(home);
  expect(shown()).toEqual(['Villa', 'Connect Smart Device']);

  // The home is chosen but still empty, so entering must not lead away.
  page.componentInstance.ionViewDidEnter();
  expect(navigateRoot).not.toHaveBeenCalled();
  // Loads the things of the home, and the page hears of it through its subscription. Exactly one
  // call shows that further news doesn't open the home again.
  at.open();
  expect(navigateRoot).toHaveBeenCalledExactlyOnceWith('/myHome');
  // A room that was made in the settings comes without news of things.
  page.componentInstance.ionViewDidEnter();
  // The subscription has ended by now, so this second call comes from `ionViewDidEnter` alone.
  expect(navigateRoot).toHaveBeenCalledTimes(2);
});
