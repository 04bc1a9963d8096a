import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { type Observable, Subject, of } from 'rxjs';
import { TestHome } from '../../../test-home';
import { createPage } from '../../../test-page';
import { CustomToastService } from '../../service/custom-toast.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { IntelligentService } from '../../service/intelligent.service';
import type { Result } from '../../service/model/result';
import { securityConfig } from '../../service/model/security';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { SecurityService } from '../../service/security.service';
import { AlarmLightComponent } from './alarm-light/alarm-light.component';
import { AlarmComponent } from './alarm/alarm.component';
import { AudibleAlarmComponent } from './audible-alarm/audible-alarm.component';
import { SecurityPage } from './main/security.page';
import { MobileAlarmComponent } from './mobile-alarm/mobile-alarm.component';
import { SceneComponent } from './scene/scene.component';
import { ScopeDetailComponent } from './scope-detail/scope-detail.component';
import type { SecurityScreen } from './security-screen';

let at: TestHome;
/** What the user was told, and "back" when the page went. */
let told: unknown[];
/** What was written to the cloud, without the home's id. */
let written: unknown[][];

const YES = { code: 200, body: undefined };

beforeEach(() => {
  vi.useFakeTimers();
  [told, written] = [[], []];
  at = new TestHome().open().connect();
  at.cloud['getSecurityAlarmAction'] = () => at.reply(() => securityConfig(at.sim.security));
  const tell = (what: unknown) => void told.push(what);
  const toast = TestBed.inject(CustomToastService);
  for (const way of [
    'showErrorToast',
    'showSuccessMessageToast',
    'showAlertMessage',
    'showAlertDialog',
  ] as const) {
    vi.spyOn(toast, way).mockImplementation(tell);
  }
  vi.spyOn(TestBed.inject(DiscoverHelperService), 'canHomeEdit').mockReturnValue(true);
  vi.spyOn(TestBed.inject(NavigatorService), 'pop').mockImplementation(() => tell('back'));
});

function open<Page extends SecurityScreen>(type: Type<Page>, params = {}): Page {
  const fixture = createPage(type, params);
  fixture.componentInstance.ionViewWillEnter();
  fixture.detectChanges();
  return fixture.componentInstance;
}

function answer(call: string, reply: Observable<Result | null> = of(YES)): void {
  at.cloud[call] = (...[, ...fields]: unknown[]) => {
    written.push(fields);
    return reply;
  };
}

const readFails = (reply: Result | null) => (at.cloud['getSecurityAlarmAction'] = () => of(reply));
const kept = () => ({ code: 200, message: 'offline', body: securityConfig(at.sim.security) });

it('takes nothing of the security mode into another home', () => {
  const security = TestBed.inject(SecurityService);
  at.sim.raiseAlarm(at.idOf('Door contact'));
  security.getSecurityConfig();
  at.home.setHomeInfo({ homeId: 'other' });
  expect([security.securityStatus, security.audibleAlarmOpenStatus]).toEqual([0, false]);
  expect([security.securityRanges, security.getSecurityRange()]).toEqual([[], []]);
});

it('names the range and the sensor of now when the home is read anew', () => {
  const security = TestBed.inject(SecurityService);
  at.sim.arm(1, 1);
  at.sim.raiseAlarm(at.idOf('Door contact'));
  // In the background, nothing is heard.
  vi.spyOn(at.sim, 'tellEntry').mockImplementation(() => undefined);
  at.sim.arm(1, 2);
  at.sim.raiseAlarm(at.idOf('Smoke detector'));
  at.updates.getThingShadowByHttp();
  expect(security.getCurrentSecurityRangeId()).toBe(2);
  expect(security.getAlarmDeviceId()).toBe(at.idOf('Smoke detector'));
});

describe('arming', () => {
  it.each([
    ['a refusal', { code: 590, body: null }, 590],
    ['a yes after which the home stays as it was', YES, 'gw_unstable_connect'],
    ['no reply', null, 'gw_unstable_connect'],
  ])('tells of %s', (_, reply, word) => {
    at.sim.security.range = [];
    answer('enableSecurity', of(reply));
    open(SecurityPage).onSetSecurity();
    vi.advanceTimersByTime(12_000);
    expect([written, told]).toEqual([[[1, 999]], [word]]);
  });
});

describe('the sirens', () => {
  it.each([
    [1, ['Siren'], true],
    [0, ['Siren'], false],
    [1, [], false],
  ])('that are gone leave the list (on: %i, left: %j)', (enable, names, isOn) => {
    const left = names.map((name) => at.idOf(name));
    at.sim.security.action = [{ type: 1, enable, serialNoList: ['gone', ...left] }];
    TestBed.inject(SecurityService).getSecurityConfig();
    answer('addSecurityAlarmAction');
    open(AlarmComponent);
    expect(written).toEqual([[1, isOn, left]]);

    readFails(kept());
    open(AlarmComponent);
    expect(written).toHaveLength(1);
  });

  it.each([
    ['no reply', () => null],
    ['a refusal', () => ({ code: 500, body: null })],
    ['a kept reply', kept],
  ])('are not written after %s', (_, reply) => {
    readFails(reply());
    answer('addSecurityAlarmAction');
    const page = open(AudibleAlarmComponent);
    page.ticks.toggle(page.ticks.listed());
    page.onBack();
    expect([written, told]).toEqual([[], ['back']]);
  });

  it.each([
    [YES, 'back'],
    [null, 'security.alarm_light.save_failed'],
  ])('are saved on leaving, with the reply %j', (reply, word) => {
    answer('addSecurityAlarmAction', of(reply));
    const page = open(AudibleAlarmComponent);
    page.ticks.toggle(page.ticks.listed());
    page.onBack();
    expect([written, told]).toEqual([[[1, false, []]], [word]]);
  });
});

describe('the lights that flash', () => {
  it.each([
    [{}, 'back'],
    [{ refusesSecurity: true }, 'security.alarm_light.save_failed'],
    [{ silent: true }, 'security.alarm_light.save_failed'],
  ])('with a gateway that is %j end in %s', (faults, word) => {
    at.sim.faults = faults;
    const page = open(AlarmLightComponent);
    page.ticks.toggle(page.ticks.listed().slice(0, 2));
    page.onBack();
    vi.advanceTimersByTime(12_000);
    expect(told).toEqual([word]);
    expect(open(AlarmLightComponent).ticks.chosen()).toHaveLength(word === 'back' ? 2 : 0);
  });
});

it('switches no telephone alarm on that would call nobody', () => {
  at.cloud['getSecurityEmergencyContact'] = () => at.reply(() => []);
  answer('addSecurityAlarmAction');
  const page = open(MobileAlarmComponent);
  page.alertSwitch.set(true);
  page.onBack();
  expect([written, told]).toEqual([[], ['security.mobile_alarm.no_contact_title']]);
});

describe('a range', () => {
  it('that is armed can only be renamed', () => {
    at.sim.arm(1, 1);
    answer('editSecurityRange');
    const page = open(ScopeDetailComponent, { id: 1 });
    page.onCheck(page.ticks.listed());
    page.onDelete(1);
    page.name.set('Night');
    page.onSave();
    page.name.set('Downstairs');
    page.onSave();
    expect(told).toEqual([
      'using_range_prompt',
      'using_range_prompt',
      'range_name_repeat',
      'edit',
      'back',
    ]);
  });

  it.each([
    ['is not made by a later report once it was refused', { code: 590, body: null }, [590]],
    ['is made by a late yes', YES, ['gw_unstable_connect', 'add', 'back']],
  ])('%s', (_, reply, words) => {
    const replies = new Subject<Result>();
    answer('addSecurityRange', replies);
    const page = open(ScopeDetailComponent);
    page.onCheck(page.ticks.listed().slice(0, 1));
    page.onSave();
    if (reply === YES) vi.advanceTimersByTime(12_000);
    replies.next(reply);
    at.sim.guard.tellRanges();
    vi.advanceTimersByTime(20_000);
    expect([written[0][0], told]).toEqual(['Custom range 3', words]);
  });
});

it('binds a scene as another phone has left it', () => {
  TestBed.inject(IntelligentService).getSceneListFromCloud(at.sim.homeId);
  const page = open(SceneComponent);
  const row = page.sceneUsableList().find(({ arming }) => !arming)!;
  const theirs = { id: 'lamp', type: 'Switch_1gang', classify: 'device' };
  at.sim.editScene(String(row.reportId), { action: [theirs] });
  answer('editSecurityScene');
  page.bind(row, 2);
  const arming = {
    classify: 'security',
    gateway: at.sim.mainGateway,
    payload: { enable: 1, rangeID: 2 },
  };
  expect(written[0][4]).toMatchObject([theirs, arming]);
});
