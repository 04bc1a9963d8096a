/*
 * Checks that LinkedPanel hands a lock's link to the event bus and never navigates to the lock
 * itself, both before and after somebody listens for the event.
 */
import { TestBed } from '@angular/core/testing';
import { EventBusService } from './event/event-bus.service';
import { HomeService } from './home.service';
import { NavigatorService } from './navigator/navigator.service';
import { LinkedPanel } from './linked-panel';
import { parseLink } from '../shell/parse-link';

it('opens a linked lock only through its gate, once that is there', () => {
  const navigator = { isActive: () => false, navigateForward: vi.fn() };
  TestBed.configureTestingModule({
    providers: [
      { provide: HomeService, useValue: { getDeviceById: (id: string) => ({ id }) } },
      { provide: NavigatorService, useValue: navigator },
    ],
  });
  const panel = TestBed.inject(LinkedPanel);
  const link = parseLink('corvantsh://panel?route=Lock&deviceId=l1&from=elsewhere');
  // Nobody has subscribed yet, so open must refuse.
  expect(panel.open(link)).toBe(false);

  const asked = vi.fn();
  TestBed.inject(EventBusService).subscribe('lock_panel_clicked', asked);
  expect(panel.open(link)).toBe(true);
  // The link's own "from" is ignored; open falls back to "welcome".
  const data = { deviceId: 'l1', from: 'welcome', path: 'device/lock' };
  expect(asked).toHaveBeenCalledExactlyOnceWith({
    from: 'equip-card',
    data: expect.objectContaining(data),
  });
  expect(navigator.navigateForward).not.toHaveBeenCalled();
});
