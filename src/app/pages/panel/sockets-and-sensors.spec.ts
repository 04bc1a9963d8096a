/*
 * Drives whole pages for sockets, sensors, light scenes and alarm contacts against a simulated
 * home and cloud, on fake time. Each test enters a page by its Ionic hook, acts on it or lets the
 * simulated device report, moves the clock, and then compares page state, sent commands and the
 * log of what the user was told. That log, the waiting flag and the home are shared variables,
 * made anew before each test. The order of entries in the log matters, as most tests compare it
 * whole.
 */
import type { Type } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { NEVER, ReplaySubject, Subject, of } from 'rxjs';
import { TestHome } from '../../../test-home';
import { createPage } from '../../../test-page';
import { CmdService } from '../../service/cmd/cmd.service';
import { CustomToastService } from '../../service/custom-toast.service';
import { EventBusService } from '../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../service/helper/discover-helper.service';
import { GlobalService } from '../../service/helper/global.service';
import { HomeKnowledge } from '../../service/home/home-knowledge';
import { HOME_MODEL } from '../../service/home/home-model.token';
import type { Result } from '../../service/model/result';
import { NavigatorService } from '../../service/navigator/navigator.service';
import { TextService } from '../../service/text.service';
import { EmergencyContactComponent } from '../manage/emergency-contact/emergency-contact.component';
import { FallDetectorAlertComponent } from '../manage/fall-detector-alert/fall-detector-alert.component';
import { HijackAlarmInfoComponent } from '../manage/hijack-alarm-info/hijack-alarm-info.component';
import { LightSceneSettingComponent } from '../manage/light-scene-setting/light-scene-setting.component';
import { PirSensorComponent } from './pir-sensor/pir-sensor.component';
import { SocketUsbComponent } from './socket-usb/socket-usb.component';
import { SosSensorComponent } from './sos-sensor/sos-sensor.component';
import { SPSOverloadHistoryComponent } from './sps-overload-history/sps-overload-history.component';
import { SPSComponent } from './sps/sps.component';
import { TrackSocketColormixingComponent } from './track-socket-colormixing/track-socket-colormixing.component';
import { TrackSocketLightingComponent } from './track-socket-lighting/track-socket-lighting.component';
import { TrackSocketComponent } from './track-socket/track-socket.component';

/**
 * Set in beforeEach, so what reads it has to run inside a test and not while the tests are being
 * collected.
 */
let at: TestHome;
/** What the user was told, and where he was led. */
let told: unknown[];
/** Whether the waiting notice, which takes all touches, is up. */
let isWaiting: boolean;

beforeEach(() => {
  // Comes before the home is made and connected, so that timers started there are fake, too.
  vi.useFakeTimers();
  told = [];
  isWaiting = false;
  at = new TestHome().open().connect();
  const tell = (what: unknown) => void told.push(what);
  // Overwrites single methods on the injected instances; the rest of each service stays real.
  Object.assign(TestBed.inject(CustomToastService), {
    showWaitToast: () => (isWaiting = true),
    hideToast: () => (isWaiting = false),
    showErrorToast: tell,
    showMessageToast: tell,
    showSuccessMessageToast: tell,
    showAlertMessage: tell,
    // Answers yes at once and logs only the header, so a test sees the question followed by what
    // consent leads to.
    showAlertDialog: (header: string, _: unknown, yes: { handler(): void }) => {
      tell(header);
      yes.handler();
    },
  });
  // Every device counts as online and editable here, unless a test replaces the method.
  Object.assign(TestBed.inject(DiscoverHelperService), {
    isDeviceOffline: () => false,
    canDeviceEdit: () => true,
  });
  // A pop is logged as 'back'; the other two log their arguments as an array, the target first.
  Object.assign(TestBed.inject(NavigatorService), {
    pop: () => tell('back'),
    open: (...to: unknown[]) => tell(to),
    navigateBack: (...to: unknown[]) => tell(to),
  });
});
afterEach(() => vi.useRealTimers());

/**
 * No router outlet shows the page, so the hook that starts its reading has to be called by hand.
 */
function enter<Page extends { ionViewWillEnter(): void }>(type: Type<Page>, params: object): Page {
  const page = createPage(type, { ...params }).componentInstance;
  page.ionViewWillEnter();
  return page;
}
/**
 * Runs timers synchronously. What hangs on a promise needs settle() instead, which also lets
 * microtasks run between the timers.
 */
const wait = (ms = 500) => vi.advanceTimersByTime(ms);
/** Also for what takes several answers. */
const settle = (ms = 10_000) => vi.advanceTimersByTimeAsync(ms);
/**
 * Holds what reached the simulated home. A command stopped by a replaced CmdService.send doesn't
 * appear here.
 */
const sent = () => at.sim.received.map(({ data }) => data);
/**
 * Plays a report from the device itself, then gives it 500 ms to reach the page.
 */
const change = (name: string, state: object) => {
  at.sim.change(at.idOf(name), state);
  wait();
};
/**
 * Replaces a cloud call from now on, also for pages already open. The reply comes synchronously
 * with code 200, unless more overrides it, and the returned mock lets a test count the calls.
 */
const answers = (call: string, body: unknown, more: Partial<Result> = {}) => {
  const answer = vi.fn(() => of<Result>({ code: 200, body, ...more }));
  at.cloud[call] = answer;
  return answer;
};

describe('sockets', () => {
  it.each([
    ['Computer socket', 2, 'Socket_1gang', 1, 'five-pin'],
    ['Television socket', 1, 'Socket_1gang', 1, 'three-pin'],
  ])('switches "%s" on channel %i as a %s', (name, switchIndex, type, channel, kind) => {
    // Index 2 on a one-gang socket still switches channel 1, as only 'Socket_3gang' has a second
    // one. Both rows have the same type, so it is the model id that makes the first five-pin.
    const page = enter(SocketUsbComponent, { deviceId: at.idOf(name), switchIndex });
    page.onToggleStatus();
    wait(6000);
    expect(sent().at(-1)).toMatchObject({ type, payload: { status: { [channel]: 0 } } });
    // The power is '-' because 0 and a missing value both fall through the || in power; the empty
    // list shows that no error was told.
    expect([page.isOn(), page.power(), page.kind(), told]).toEqual([false, '-', kind, []]);
  });

  it('measures a socket anew that is only taken for offline', () => {
    const page = enter(SocketUsbComponent, { deviceId: at.idOf('Television socket') });
    TestBed.inject(DiscoverHelperService).isDeviceOffline = () => true;
    // Counted after entering, so that slice(before) leaves out the query that entering sends by
    // itself.
    const before = sent().length;
    page.syncPower();
    wait();
    expect(sent().slice(before)).toMatchObject([{ id: at.idOf('Television socket') }]);
  });

  it('never takes all that a socket has used for that of today', () => {
    const page = enter(SocketUsbComponent, { deviceId: at.idOf('Television socket') });
    change('Television socket', { payload: { powerCumulation: 860 } });
    // The meter stands at 860 Wh, but no reply has told where the day began, so there is nothing
    // to subtract.
    expect(page.electricity()).toBe('-');
    answers('queryElectricityConsumption', { lastRecord: 0, energy: '' });
    // Entering again asks the cloud anew: (860 - 0) / 1000 is 0.86, shown as '0.9'.
    page.ionViewWillEnter();
    expect(page.electricity()).toBe('0.9');
  });

  it('counts each day anew, also while the panel stays open', () => {
    const ask = answers('queryElectricityConsumption', { lastRecord: 0, energy: '' });
    // Two minutes before midnight in local time, which is also what today() goes by.
    vi.setSystemTime(new Date('2026-12-31T23:58'));
    const page = enter(SocketUsbComponent, { deviceId: at.idOf('Television socket') });
    change('Television socket', { payload: { powerCumulation: 860 } });
    wait(60_000);
    // The look at 23:59 finds figures of the same date and doesn't ask, hence one call.
    expect([page.electricity(), ask.mock.calls.length]).toEqual(['0.9', 1]);
    answers('queryElectricityConsumption', { lastRecord: 860, energy: '' });
    // The look at midnight finds another date, so the old figures are dropped and new ones asked
    // for: 860 - 860 leaves '0'.
    wait(60_000);
    expect(page.electricity()).toBe('0');
  });

  it('sends nothing for an id that the home doesn’t have', () => {
    // Set up before the pages are entered, so that queries sent on entry would be caught as well
    // as switch commands.
    const send = vi.spyOn(TestBed.inject(CmdService), 'send');
    enter(SPSComponent, { deviceId: 'a/../b' }).onToggleStatus();
    enter(SocketUsbComponent, { deviceId: 'a/../b' }).onToggleStatus();
    enter(TrackSocketComponent, { deviceId: 'a/../b' });
    expect(send).not.toHaveBeenCalled();
  });

  it('words each overload by what was measured, and no more than fifty', () => {
    // The T between date and time has to be gone from the row. The first record has no alarmType
    // and is still worded as power; of the 61 records, 50 rows remain.
    const overloadDate = '2024-03-05T08:15:30';
    const result = [
      { overloadDate, alarmPower: 2300, alarmVoltage: 230 },
      ...Array(60).fill({
        overloadDate,
        alarmType: 'overVoltage',
        alarmPower: 0,
        alarmVoltage: 265,
      }),
    ];
    answers('getSpsOverloadHistory', { result });
    const page = enter(SPSOverloadHistoryComponent, { id: at.idOf('Computer socket') });
    const rows = page.historys();
    expect(rows).toHaveLength(50);
    expect(rows.slice(0, 2)).toMatchObject([
      { text: 'Power overloaded，Current power：2300W', date: '2024-03-05 08:15:30' },
      { text: 'Voltage overloaded，Current voltage：265V' },
    ]);

    // A reload without a usable reply has to report the failure, yet keep the rows already shown.
    at.cloud['getSpsOverloadHistory'] = () => of(null);
    TestBed.inject(HomeKnowledge).reload();
    expect([page.state(), page.historys()]).toEqual(['failed', rows]);

    // With a request that never ends, the page must not claim that the list is complete.
    at.cloud['getSpsOverloadHistory'] = () => NEVER;
    TestBed.inject(HomeKnowledge).reload();
    TestBed.tick();
    expect(document.body.textContent).not.toContain('No more');
  });

  it('shows the overloads of one of which this phone hasn’t heard yet', async () => {
    const id = at.idOf('Computer socket');
    answers('getSpsOverloadHistory', { result: [{ overloadDate: '', alarmPower: 2300 }] });
    // Takes the device out of the model while the cloud still has its history, as on a phone that
    // hasn't loaded it yet.
    TestBed.inject(HOME_MODEL).removeDevice(id);
    await settle();
    const page = enter(SPSOverloadHistoryComponent, { id });
    TestBed.tick();
    expect(page.state()).toBe('loading');
    // Moves no time; only pending promises and timers already due get to run.
    await settle(0);
    TestBed.tick();
    expect([page.state(), page.historys().length]).toEqual(['answered', 1]);
  });
});

describe('a track socket', () => {
  const NAME = 'Track socket';

  // The energy comes as a JSON text whose first entry is in watt-hours: 3470 / 1000 rounds to
  // '3.5', -1 is raised to 0, and an empty list has no number to show.
  it.each([
    ['[3470]', '3.5'],
    ['[-1]', '0.0'],
    ['[]', '-'],
  ])('shows the energy %s as %s', (energy, shown) => {
    answers('queryElectricityConsumption', { lastRecord: 0, energy });
    expect(enter(TrackSocketComponent, { deviceId: at.idOf(NAME) }).electricity()).toBe(shown);
  });

  it('follows its power down to 0, and opens only settings that can be made', () => {
    const page = enter(TrackSocketComponent, { deviceId: at.idOf(NAME) });
    // A power of 0 is a reading and has to show as 0; '-' is kept for a socket that isn't there,
    // as after alive: 0 below.
    change(NAME, { powerCurrent: 0, waveEnable: '0' });
    const power = [page.power()];
    page.goToColorMixing();
    change(NAME, { alive: 0 });
    page.goToWaveLighting();
    power.push(page.power());
    // The colour page is refused because the light is off, the lighting page because the socket is
    // offline, so neither leads anywhere.
    expect([power, told]).toEqual([
      [0, '-'],
      ['open_light_first', 'device_offline'],
    ]);
  });

  it('sends tone and brightness together, and takes no other socket’s word for them', () => {
    const page = enter(TrackSocketColormixingComponent, { id: at.idOf(NAME) });
    page.brilliance.set(7);
    wait();
    // Only the brightness was set; 40 is the tone the socket already had, sent along with it.
    expect(sent().at(-1)).toMatchObject({ brilliance: 7, colorTemperature: 40 });

    at.sim.addThing('other', { socket: { id: 'other', type: 'TrackSocket', alive: 1 } });
    // Claims success but delivers nothing, so the command is never answered.
    TestBed.inject(CmdService).send = () => true;
    page.colorTemperature.set(90);
    at.sim.change('other', { brilliance: 2, colorTemperature: 5 });
    wait(20_000);
    // The 90 gives way to 40, the last tone the socket confirmed, and the 2 and 5 of the other one
    // leave no trace. 'change' belongs to the first command, 2009 to the unanswered one.
    expect([page.brilliance(), page.colorTemperature(), told]).toEqual([7, 40, ['change', 2009]]);
  });

  it('sets its delay, and takes the waiting notice along when it is left', () => {
    const page = enter(TrackSocketLightingComponent, { id: at.idOf(NAME) });
    page.delay.set(1800);
    wait();
    // The device keeps seconds, the page shows minutes: 1800 / 60 is 30.
    expect([at.device(NAME)!.auxLightLatency, page.delayTime(), isWaiting]).toEqual([
      1800,
      '30 min',
      false,
    ]);
    // The page is left with no time for an answer. A notice that stayed up would block touches on
    // the next page.
    page.waveEnable.set(0);
    page.ionViewWillLeave();
    expect(isWaiting).toBe(false);
  });
});

describe('a sensor that sounds', () => {
  const NAME = 'Smoke detector';
  // Enters while the detector is quiet and checks that, so that the alarm is seen to arrive on an
  // open page rather than being found on entry.
  function trip(): PirSensorComponent {
    const page = enter(PirSensorComponent, { deviceId: at.idOf(NAME) });
    expect([page.isSounding(), page.alarm()]).toEqual([false, '']);
    at.sim.operate(at.idOf(NAME), { firstAlarm: 1 });
    wait();
    return page;
  }

  it('lists what it notices while its panel is open, and says when that can’t be read', () => {
    // The cloud mock hands out this very array, so an entry added later turns up in the next
    // reply.
    const result: object[] = [];
    answers('getPirHistory', { result });
    const page = trip();
    result.unshift({ time: Date.now(), firstAlarm: 1 });
    wait(1000);
    expect([page.sensorActions().length, page.state()]).toEqual([1, 'answered']);
    // Without a network, entering again has to end in 'failed' and not pass off the old list as
    // current.
    TestBed.inject(GlobalService).setNetworkAvailable(false);
    page.ionViewWillEnter();
    expect(page.state()).toBe('failed');
    TestBed.inject(GlobalService).setNetworkAvailable(true);
    // The page isn't entered again; it has to recover while it stays open.
    at.updates.getThingShadowByHttp();
    wait(1000);
    expect([page.sensorActions().length, page.state()]).toEqual([1, 'answered']);
  });

  it('is silenced, and still tells of the smoke', () => {
    const page = trip();
    page.clearAlarm();
    wait(20_000);
    // Sound and alarm are separate: silencing ends the first, while the smoke is still named. Even
    // after 20 seconds no error is told.
    expect([page.isSounding(), page.alarm(), told]).toEqual([
      false,
      'pir_sensor.smoke_alarm_1',
      [],
    ]);
  });

  it('says so when nothing comes of it, unless the user has left', () => {
    const page = trip();
    TestBed.inject(CmdService).send = () => true;
    page.clearAlarm();
    wait(20_000);
    // Unanswered, the command gives up: the detector still sounds, the button is free again and
    // 2009 is told.
    expect([page.isSounding(), page.isSilencing(), told]).toEqual([true, false, [2009]]);
    page.clearAlarm();
    // Left before the time is up, so the second try must add nothing to the log.
    page.ionViewWillLeave();
    wait(20_000);
    expect(told).toEqual([2009]);
  });
});

describe('a light scene', () => {
  const NAME = 'Ceiling light';
  // Stores the scene in the device first and then opens its page. A null scene stands for an empty
  // place, and index counts from 0.
  function edit(index: number, scene: object | null = { name: 'Read', level: 0, temp: 30 }) {
    change(NAME, { payload: { lightScene: { 1: { [index]: scene } } } });
    return enter(LightSceneSettingComponent, { id: at.idOf(NAME), type: 'edit', index });
  }

  it('is saved by going back, but only when it was there and has changed', () => {
    // Neither page has a change to save: the first scene is untouched and the second doesn't
    // exist. Both just go back.
    edit(2).onBack();
    edit(3, null).onBack();
    expect([sent(), told]).toEqual([[], ['back', 'back']]);

    const page = edit(2);
    page.lightTemp.set(80);
    page.onBack();
    wait(2000);
    // Level 0 was stored but 1 is sent, the lowest level a saved scene gets here, and modeId
    // repeats the index.
    expect(sent()).toMatchObject([
      { payload: { lightScene: { 1: { 2: { name: 'Read', modeId: 2, level: 1, temp: 80 } } } } },
    ]);
    // Skips the two 'back' entries of the pages above.
    expect(told.slice(2)).toEqual(['edit', 'back']);
  });

  it('proposes a name that its language allows, and sends none that it forbids', () => {
    const texts = TestBed.inject(TextService);
    vi.spyOn(texts, 'language', 'get').mockReturnValue('zh');
    // Every text is now this one word, so the name expected below is the word plus index 3 + 1.
    vi.spyOn(texts, 'get').mockReturnValue('情景模式');
    const page = edit(3, null);
    expect(page.draft().name).toBe('情景模式4');
    page.onName('a b');
    page.onSave();
    // The space makes the name invalid, so saving stops before anything is sent.
    expect([page.nameError(), sent()]).toEqual([true, []]);
  });

  it('closes on a late answer, but no other page', () => {
    const page = edit(0);
    TestBed.inject(CmdService).send = () => true;
    page.onSave();
    wait(20_000);
    // A report about something else than the scene must not pass for the awaited answer.
    change(NAME, { payload: { status: { 1: 1 } } });
    expect(told).toEqual([2014]);
    // What the page has sent, with level 0 raised to 1, so this report confirms it although 2014
    // was told already.
    const lightScene = { 1: { 0: { name: 'Read', level: 1, temp: 30 } } };
    change(NAME, { payload: { lightScene } });
    // Leaves after 'save' but before the page closes itself. A 'back' now would close whichever
    // page the user has gone to.
    page.ionViewWillLeave();
    wait(2000);
    expect(told).toEqual([2014, 'save']);
  });

  it('takes a refusal for a no, whatever the light reports next', () => {
    const page = edit(0);
    TestBed.inject(CmdService).send = () => true;
    page.onSave();
    const data = { error: 5, id: at.idOf(NAME) };
    // The refusal names this device. The status report after it must neither bring back the
    // waiting notice nor count as success.
    TestBed.inject(EventBusService).publish('device/cfg/rsp', { data });
    change(NAME, { payload: { status: { 1: 1 } } });
    wait(2000);
    expect([isWaiting, told]).toEqual([false, [2014]]);
  });

  it('lets the user leave a change that can’t be sent', () => {
    const page = edit(2);
    TestBed.inject(CmdService).send = () => false;
    page.onName('Other');
    // The first try to go back tells 2014 and stays; the second asks whether to discard, and the
    // dialog's immediate yes leads out.
    page.onBack();
    page.onBack();
    expect(told).toEqual([2014, 'common.sure_to_discard', 'back']);
  });
});

describe('an alarm with contacts', () => {
  const contact = (name: string) => ({ name, phone: '13800000421', address: 'Home' });
  // A function, because the home and its ids exist only once beforeEach has run.
  const sos = () => ({ id: at.idOf('Emergency button') });

  it('is shown as off once another phone has switched it off, whatever was kept', () => {
    answers('getSOSButtonAlertStatus', { duressAlarmEnable: true });
    const page = enter(SosSensorComponent, sos());
    expect(page.alertSwitch()).toBe(true);
    answers('getSOSButtonAlertStatus', { duressAlarmEnable: false });
    page.ionViewWillEnter();
    // The message marks a kept reply, which says on. It must not overrule the fresh off before it,
    // and the user hears of the network instead.
    answers('getSOSButtonAlertStatus', { duressAlarmEnable: true }, { message: 'offline' });
    page.ionViewWillEnter();
    expect([page.alertSwitch(), told]).toEqual([false, ['network_error']]);
  });

  it('stays off when the cloud has locked it, and asks no more', () => {
    answers('getSOSButtonAlertStatus', {});
    const put = answers('changeSOSButtonAlertStatus', {}, { code: 1204 });
    const page = enter(SosSensorComponent, sos());
    page.alertSwitch.set(true);
    page.alertSwitch.set(true);
    // After the refusal the switch is back to off and locked, so setting it a second time makes no
    // second call.
    expect([page.alertSwitch(), page.duressAlarmDisable(), put.mock.calls.length]).toEqual([
      false,
      true,
      1,
    ]);
  });

  it('says that it wasn’t switched on also to who has left', () => {
    // The reply is held back until the page has been left; the failure still has to be told, as
    // the user believes the alert to be on.
    answers('getSOSButtonAlertStatus', {});
    const reply = new Subject<Result>();
    at.cloud['changeSOSButtonAlertStatus'] = () => reply;
    const page = enter(SosSensorComponent, sos());
    page.alertSwitch.set(true);
    page.ionViewWillLeave();
    reply.next({ code: 1204, body: null });
    expect(told).toEqual([1204]);
  });

  it('takes a third contact only after one has gone', async () => {
    answers('getSOSButtonAlertStatus', { duressAlarmTargets: [contact('Anna'), contact('Ben')] });
    const page = enter(SosSensorComponent, sos());
    // The cloud has no answer ready for this call yet, so the delete fails with 2013, both
    // contacts stay and adding one is refused.
    page.deleteContact(page.contacts()[1]);
    await settle();
    page.addEmergencyContact();
    const remove = answers('deleteSOSEmergencyContact', undefined);
    // Now that the cloud confirms it, Ben goes and the way to the contact page opens.
    page.deleteContact(page.contacts()[1]);
    await settle();
    page.addEmergencyContact();
    expect(remove).toHaveBeenCalledWith(at.sim.homeId, sos().id, 'Ben');
    expect(page.contacts()).toEqual([contact('Anna')]);
    const question = 'Confirm to delete “Ben”？';
    // prettier-ignore
    expect(told).toEqual([question, 2013, 'contact_no_more_tip', question, 'delete', ['/manage/emergency-contact', sos()]]);
  });

  it.each([
    [undefined, 300],
    ['offline', undefined],
  ])('writes back a fall’s delay only as the cloud has just told it (%s)', (message, delay) => {
    answers('getSOSButtonAlertStatus', { duressAlarmEnable: true });
    answers(
      'getDeviceConfig',
      { fallDetectorDelayTime: 300, fallDetectorNotify: false },
      { message },
    );
    const post = answers('postFallDetectorTime', {});
    const id = at.idOf('Fall detector');
    const page = enter(FallDetectorAlertComponent, { id });
    // The cloud has the alert enabled, yet the switch is off because fallDetectorNotify is false.
    expect(page.alertSwitch()).toBe(false);
    page.alertSwitch.set(true);
    // A fresh reply has its 300 sent back along with the switch. From a kept one the delay goes
    // out as undefined, since another phone may have changed it.
    expect([page.alertSwitch(), post.mock.calls]).toEqual([
      true,
      [[delay, true, id, at.sim.homeId]],
    ]);
  });

  it('shows nothing as off, empty or chosen that the cloud hasn’t told', () => {
    const button = enter(SosSensorComponent, sos());
    // Undefined, not false: the page doesn't know, and showing off would be a statement.
    expect([button.alertSwitch(), button.isUnread()]).toEqual([undefined, true]);

    // The alert status alone isn't enough for this page, which also needs the device config.
    answers('getSOSButtonAlertStatus', {});
    const page = enter(FallDetectorAlertComponent, { id: at.idOf('Fall detector') });
    expect([page.alertSwitch(), page.isUnread()]).toEqual([undefined, true]);

    const config = { fallDetectorDelayTime: 300, fallDetectorNotify: true };
    answers('getDeviceConfig', config, { message: 'offline' });
    page.onRetry();
    page.toFallDetectionTimeSettingPage();
    // The kept config is shown, but the page still counts as unread.
    expect([page.alertSwitch(), page.isUnread()]).toEqual([true, true]);
    // An index of -1 marks no delay as chosen, although the kept config says 300.
    expect(told.at(-1)).toMatchObject([expect.anything(), { fallDetectorDelayTimeIndex: -1 }]);
  });

  it('sends a code to a real number only, and once in 90 seconds', () => {
    const send = answers('sendCode', undefined);
    const page = enter(EmergencyContactComponent, sos());
    // Each row sends and then waits. The first number is refused, the second gets its code, its
    // repeat 89 seconds later is dropped, and a different number is served once 90 seconds have
    // passed.
    for (const [phone, after] of [
      ['12800000000', 0],
      ['13800000421', 89_000],
      ['13800000421', 1000],
      ['13800000422', 0],
    ] as const) {
      page.phone.set(phone);
      page.sendCode();
      wait(after);
    }
    expect([told, send.mock.calls]).toEqual([
      ['phone_invalid'],
      [['13800000421'], ['13800000422']],
    ]);
  });

  it('asks nothing of who leaves without having typed', () => {
    enter(HijackAlarmInfoComponent, { phone: '138' }).onBack();
    // Just 'back', without a question about discarding, as the phone came with the page and wasn't
    // typed.
    expect(told).toEqual(['back']);
  });

  it('leaves a key alone that another phone has made a duress key meanwhile', async () => {
    // Holds the same key id as the page below, but with the contact of somebody else.
    const theirs = { keyId: 'k', source: '8', name: 'Ben', phone: '139' };
    answers('getCoerceFingerprint', { duressAlarmTargets: [theirs] });
    const create = (at.cloud['addCoerceFingerprint'] = vi.fn());
    const id = at.idOf('Front door');
    const page = enter(HijackAlarmInfoComponent, {
      id,
      phone: '138',
      key_id: 'k',
      key_name: 'Ann',
    });
    page.onType(page.address, 'Maple');
    // Awaited, as the page has to learn of the other contact before it decides not to create one.
    await page.onDone();
    expect([told, create.mock.calls]).toEqual([['one_lock_user_alert'], []]);
  });

  it.each([
    ['Fall detector', 'addSOSEmergencyContact', '/manage/fall-detector-alert'],
    ['Front door', 'addCoerceFingerprint', '/manage/lock-hijack'],
  ])('creates the contact of "%s" once, and returns to its list', async (name, call, list) => {
    // Whoever has no contact yet may have no list of them either.
    for (const read of ['getSOSButtonAlertStatus', 'getCoerceFingerprint']) answers(read, {});
    // Keeps its reply for late subscribers, so it doesn't matter whether the page subscribes
    // before or after next() below.
    const reply = new ReplaySubject<Result>();
    const create = (at.cloud[call] = vi.fn(() => reply));
    const id = at.idOf(name);
    const page = enter(HijackAlarmInfoComponent, {
      id,
      phone: '138',
      key_id: 'k',
      key_name: 'Lily',
    });
    page.onType(page.address, 'Maple');
    page.onDone();
    // A second tap while the first is still under way must not create the contact twice.
    page.onDone();
    reply.next({ code: 200, body: undefined });
    // Lets the reply through without moving the clock, so that the third tap falls between success
    // and leaving the page.
    await settle(0);
    page.onDone();
    await settle();
    expect(create.mock.calls).toEqual([expect.arrayContaining([id, '138', 'Lily', 'Maple'])]);
    expect(told).toEqual(['add', [list, { id }]]);
  });
});
