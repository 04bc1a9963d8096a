/*
 * Tries out what panels inherit, on a small panel whose template prints one controlled value
 * inside the real frame. A simulated home stands behind it, and `open` creates the page and enters
 * it as a visit. Fake timers decide when a report arrives and when a hold runs out, so each test
 * must advance the clock itself.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import { UIDataService } from '../../../service/helper/ui-data.service';
import { TestHome } from '../../../../test-home';
import { createPage } from '../../../../test-page';
import { DevicePanel } from './device-panel';
import { PanelFrameComponent } from './panel-frame.component';

@Component({
  template: `<app-panel-frame [panel]="this" [title]="device().name">{{
    alive()
  }}</app-panel-frame>`,
  imports: [PanelFrameComponent],
})
class Panel extends DevicePanel {
  /**
   * Reads the home's value directly, so any lag between the two comes from a hold. Its `send` is a
   * stub.
   */
  readonly alive = this.control({ told: () => this.device().alive, send: () => true });
  touch = () => this.hold(2000);
}

describe('the panel of a device', () => {
  let at: TestHome;
  let id: string;

  const open = (deviceId = id, from?: string) => {
    const fixture = createPage(Panel, { deviceId, from });
    const page = fixture.componentInstance;
    // Called by hand, as it counts the visit: after a link, the star and the menu depend on that
    // count.
    page.ionViewWillEnter();
    fixture.detectChanges();
    return {
      fixture,
      page,
      bar: (fixture.nativeElement as HTMLElement).querySelector('vob-nav-bar')!,
    };
  };

  beforeEach(() => {
    vi.useFakeTimers();
    at = new TestHome().open();
    id = at.idOf('Reading lamp');
  });

  it('follows its device; a touch holds for its time, or until the home is loaded anew', () => {
    vi.spyOn(TestBed.inject(DiscoverHelperService), 'isOffline').mockReturnValue(false);
    const { fixture, page, bar } = open();
    expect(page.switchIndex()).toBe(1);
    expect(bar.querySelector('h1, p')?.textContent).toBe('Reading lamp');
    expect(bar.querySelectorAll('app-collection, device-dropdown-menu')).toHaveLength(2);
    const alive = (change: number) => {
      at.sim.change(id, { alive: change });
      vi.advanceTimersByTime(500);
      return page.alive();
    };
    expect(alive(0)).toBe(0);
    page.touch();
    // The report of 1 arrives 500 ms after the touch, within its 2000 ms, so the old 0 stays. The
    // next 2000 ms bring the clock to 2500 and let the 1 through.
    expect(alive(1)).toBe(0);
    vi.advanceTimersByTime(2000);
    expect(page.alive()).toBe(1);
    page.touch();
    expect(alive(0)).toBe(1);
    // No time passes here: loading the home anew runs the panel's effect, which sets every hold to
    // 0.
    at.open();
    fixture.detectChanges();
    expect(page.alive()).toBe(0);
  });

  it.each([
    [
      'has its star and menu with the internet',
      { offline: false, normal: true, byLink: false },
      true,
    ],
    ['has neither without it', { offline: true, normal: true, byLink: false }, false],
    ['has both for an installer without it', { offline: true, normal: false, byLink: false }, true],
    ['has neither when a link opened it', { offline: false, normal: true, byLink: true }, false],
  ])('%s', (_, { offline, normal, byLink }, expected) => {
    vi.spyOn(TestBed.inject(DiscoverHelperService), 'isOffline').mockReturnValue(offline);
    vi.spyOn(TestBed.inject(UIDataService), 'isNormalMode').mockReturnValue(normal);
    expect(open(id, byLink ? 'welcome' : '/myHome').page.showSetting()).toBe(expected);
  });

  it('has them after a link, too, once the user is back from another page', () => {
    vi.spyOn(TestBed.inject(DiscoverHelperService), 'isOffline').mockReturnValue(false);
    const { page } = open(id, 'welcome');
    page.ionViewWillLeave();
    // The second entry brings the count to 2, which ends the bare view although `from` is still
    // "welcome".
    page.ionViewWillEnter();
    expect(page.showSetting()).toBe(true);
  });

  it('stays empty for a device that is gone', () => {
    const { page, bar } = open('gone');
    expect([page.device().name, bar.textContent?.trim()]).toEqual([undefined, 'Back']);
  });
});
