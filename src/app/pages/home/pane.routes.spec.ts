/*
 * Checks that a path under "/myHome/" without a page of its own is handed to the navigator as a
 * "/manage" or "/device" path, with its matrix parameters.
 */
import { TestBed } from '@angular/core/testing';
import { provideRouter } from '@angular/router';
import { RouterTestingHarness } from '@angular/router/testing';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { panePages } from './pane.routes';

describe('a page that has no place beside the home page', () => {
  it.each([
    ['subHome/room/detail;roomId=3', '/manage/room/detail'],
    ['sps-history;roomId=3', '/device/sps-history'],
  ])('covers the screen: %s', async (path, target) => {
    const navigateForward = vi.fn();
    TestBed.configureTestingModule({
      providers: [
        provideRouter([{ path: 'myHome', children: panePages }]),
        { provide: NavigatorService, useValue: { navigateForward } },
      ],
    });
    const harness = await RouterTestingHarness.create();
    // The guard refuses this navigation on purpose, so its outcome doesn't matter here.
    await harness.navigateByUrl(`/myHome/${path}`).catch(() => undefined);
    // Polls, because the guard calls the navigator from a timeout.
    await vi.waitFor(() => expect(navigateForward).toHaveBeenCalledWith(target, { roomId: '3' }));
  });
});
