/*
 * Checks that pages which stay open take in changes made elsewhere in the home once its knowledge
 * is reloaded. A simulated household plays the cloud, and calls made directly to it stand for
 * another phone. Each row of a table names a page, a change and the text that proves the change
 * arrived. The rows run twice: once with a page that had loaded well and once with a page whose
 * first reading failed. Time is faked, so waiting means advancing the clock.
 */
import type { Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { firstValueFrom } from 'rxjs';
import { TestHousehold } from '../../test-cloud-calls';
import { createPage } from '../../test-page';
import { CustomToastService } from '../service/custom-toast.service';
import { HomeKnowledge } from '../service/home/home-knowledge';
import { IntelligentService } from '../service/intelligent.service';
import { FallDetectorAlertComponent } from './manage/fall-detector-alert/fall-detector-alert.component';
import { LockHijackComponent } from './manage/lock-hijack/lock-hijack.component';
import { LockNotificationComponent } from './manage/lock-notification/lock-notification.component';
import { LockSecurityComponent } from './manage/lock-security/lock-security.component';
import { TrackSocketNotificationComponent } from './manage/track-socket-notification/track-socket-notification.component';
import { RemoteControllerComponent } from './panel/remote-controller/remote-controller.component';
import { LockTemporaryPasswordComponent } from './panel/lock-temporary-password/lock-temporary-password.component';
import { LockUsersComponent } from './panel/lock-users/lock-users.component';
import { AlarmLogComponent } from './security/alarm-log/alarm-log.component';
import { MobileAlarmComponent } from './security/mobile-alarm/mobile-alarm.component';

/**
 * The one method the tests call on a page, which lets pages of different classes share a table.
 */
interface Page {
  ionViewWillEnter(): void;
}

describe('a page that was open for hours', () => {
  let at: TestHousehold;
  let fixture: ComponentFixture<Page>;
  // Counts toasts, so that a test can demand that a reload shows none.
  let notices: number;

  beforeEach(() => {
    // The clock is faked before the household and the page exist, so that timers they start obey
    // it.
    vi.useFakeTimers();
    at = new TestHousehold();
    at.open();
    TestBed.inject(IntelligentService).getSceneListFromCloud(at.sim.homeId);
    notices = 0;
    // Replaces the method on the shared instance, so pages that inject the service count here
    // instead of showing anything.
    TestBed.inject(CustomToastService).showToast = () => void notices++;
  });
  afterEach(() => vi.useRealTimers());

  /** Another phone of the home asks the cloud. */
  const call = (name: string, ...args: unknown[]) =>
    firstValueFrom(at.cloud[name](...(args as never[])));
  // Renders first so that effects and bindings can start their work, lets one simulated second
  // pass for timers and promises, then renders what came of it.
  const wait = async () => {
    fixture.detectChanges();
    await vi.advanceTimersByTimeAsync(1000);
    fixture.detectChanges();
  };
  // Sums up the page as its text followed by the state of each checkbox, for example "Notices on
  // off". The states are added because a checkbox's state is not part of textContent.
  const shown = () => {
    const page = fixture.nativeElement as HTMLElement;
    const switches = [...page.querySelectorAll<HTMLInputElement>('input[type=checkbox]')];
    return [page.textContent, ...switches.map(({ checked }) => (checked ? 'on' : 'off'))].join(' ');
  };

  // In order: the title of the test, the page, the name of its device, the change made elsewhere,
  // and what the page must show afterwards. An empty name means a page that is opened without a
  // device.
  type Row = [string, Type<Page>, string, (id: string, homeId: string) => unknown, RegExp];
  const rows: Row[] = [
    [
      'a new user of a lock',
      LockUsersComponent,
      'Front door',
      (id, homeId) => call('addLockUser', 'Lily', homeId, id),
      /Lily/,
    ],
    [
      'a new password for visitors',
      LockTemporaryPasswordComponent,
      'Front door',
      (id, homeId) => call('addTemporaryPassword', 'APP', '60', '123456', 'Plumber', id, homeId),
      /Plumber/,
    ],
    [
      'whom a fall calls',
      FallDetectorAlertComponent,
      'Fall detector',
      async (id, homeId) => {
        await call('postFallDetectorTime', 0, true, id, homeId);
        await call('addSOSEmergencyContact', homeId, id, '13800138009', 'Lily', 'Here');
      },
      /Lily/,
    ],
    [
      'a key for duress',
      LockHijackComponent,
      'Front door',
      async (id) => {
        await call('changeCoerceFingerprintStatus', id, true);
        // Picks the key from the simulator's own list, as its id is needed to attach the contact
        // to it.
        const [key] = at.sim.lockKeys[id].filter(({ source }) => source === '8');
        await call('addCoerceFingerprint', id, key.id, 'Lily', 'Here', '13800138009');
      },
      /Lily/,
    ],
    [
      'which notices a lock sends',
      LockNotificationComponent,
      'Front door',
      (id) => call('setLockNotify', id, 'closed', 'closed', 'closed'),
      /off off off/,
    ],
    [
      'what a key on the wall runs',
      RemoteControllerComponent,
      'Veranda keys',
      async (id, homeId) => {
        // The scene is looked up by name because the binding takes its id.
        const scene = at.sim.scenes.find(({ sceneName }) => sceneName === 'Film')!;
        await call('bindSceneSwitch', homeId, scene.id, id, 2);
      },
      /Film/,
    ],
    [
      'that locks have a second password now',
      LockSecurityComponent,
      'Front door',
      () => call('setSecondPsw', '2468'),
      /Change password/,
    ],
    [
      'last night’s alarm',
      AlarmLogComponent,
      '',
      () => at.sim.raiseAlarm(at.idOf('Siren')),
      /Siren/,
    ],
    [
      'whom the armed home calls',
      MobileAlarmComponent,
      '',
      async (_, homeId) => {
        await call('addSecurityAlarmAction', homeId, 2, true);
        await call('addSOSEmergencyContact', homeId, '', '13800138009', 'Lily', 'Here');
        // Lets six more simulated seconds pass within the change itself, before the test goes on
        // to open or reload the page.
        await vi.advanceTimersByTimeAsync(6000);
      },
      /Lily/,
    ],
  ];

  const open = async (page: Type<Page>, id: string) => {
    // An empty id leaves the route parameter out altogether. Entering is called by hand, since no
    // Ionic outlet does it for a page created in a test.
    fixture = createPage(page, id ? { deviceId: id } : {});
    fixture.detectChanges();
    fixture.componentInstance.ionViewWillEnter();
    await wait();
  };
  const reload = async () => {
    // Reset here so that toasts from opening the page do not count against the reload.
    notices = 0;
    TestBed.inject(HomeKnowledge).reload();
    await wait();
  };

  it('learns that another phone has taken back what was switched here', async () => {
    const deviceId = at.idOf('Sink leak detector');
    await open(TrackSocketNotificationComponent, deviceId);
    // The summary taken before the click is what the page must return to in the end.
    const before = shown();
    fixture.nativeElement.querySelector('input[type=checkbox]').click();
    await wait();
    expect(shown()).not.toBe(before);
    // The summary ends with the state of the last checkbox, here taken as the one that was
    // clicked. If it was "on", the click turns it off and the other phone sends true, so the
    // reload must bring "on" back.
    const waterDetectorAppNotify = before.endsWith('on');
    await call('postDeviceConfig', { homeId: at.sim.homeId, deviceId, waterDetectorAppNotify });
    await reload();
    expect(shown()).toBe(before);
  });

  it.each(rows)('quietly learns %s', async (_, page, name, change, news) => {
    // An empty name stays an empty string and is not looked up.
    const id = name && at.idOf(name);
    await open(page, id);
    const before = shown();
    await change(id, at.sim.homeId);
    await reload();
    // Proves that the news was not there from the start; otherwise the next check could pass
    // without any reload.
    expect(before).not.toMatch(news);
    expect([shown(), notices]).toEqual([expect.stringMatching(news), 0]);
  });

  it.each(rows)(
    'learns %s, which couldn’t be read at first',
    async (_, page, name, change, news) => {
      const id = name && at.idOf(name);
      // The change is made while the cloud still answers. The page then opens against failures, so
      // what it shows after mending can come from the reload alone.
      await change(id, at.sim.homeId);
      at.fail({ times: 99, status: 503 });
      await open(page, id);
      at.mend();
      await reload();
      expect(shown()).toMatch(news);
    },
  );
});
