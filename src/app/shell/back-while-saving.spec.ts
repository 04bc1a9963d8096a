/*
 * Presses back again and again while a page saves, and checks that the saving is done once at
 * most, that the user hears one ending and that the page is left properly. Each row of `kinds`
 * tells how to open a page, what to tap and how to count what is stored. `strike` spoils the one
 * call that the row names, then the test counts before and after. The helpers and rows share `at`,
 * `fixture`, `told`, `questions` and `went`, filled anew for each case, so rows may read them only
 * inside functions. Counting comes before the strike, and the strike before the taps.
 */
import { EnvironmentInjector, type Type } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { ChildrenOutletContexts } from '@angular/router';
import { firstValueFrom } from 'rxjs';
import { TestHousehold } from '../../test-cloud-calls';
import { createPage } from '../../test-page';
import { english } from '../../test-texts';
import { ToastWidgetComponent } from '../components/toast-widget/toast-widget.component';
import { SceneSortComponent } from '../pages/home/scene-sort/scene-sort.component';
import { BindDeviceComponent } from '../pages/manage/bind-device/bind-device.component';
import { CreateHomeComponent } from '../pages/manage/create-home/create-home.component';
import { HijackAlarmInfoComponent } from '../pages/manage/hijack-alarm-info/hijack-alarm-info.component';
import { LightGroupBindComponent } from '../pages/manage/light-group-bind/light-group-bind.component';
import { LightSceneSettingComponent } from '../pages/manage/light-scene-setting/light-scene-setting.component';
import { AddLockTempTenPasswordComponent } from '../pages/panel/add-lock-temp-ten-password/add-lock-temp-ten-password.component';
import { AddLockTemporaryPasswordComponent } from '../pages/panel/add-lock-temporary-password/add-lock-temporary-password.component';
import { AddTuyaLockTempPasswordComponent } from '../pages/panel/add-tuya-lock-temp-password/add-tuya-lock-temp-password.component';
import { AddTuyaOnlineLockTempPasswordComponent } from '../pages/panel/add-tuya-online-lock-temp-password/add-tuya-online-lock-temp-password.component';
import { LockOtherUserComponent } from '../pages/panel/lock-other-user/lock-other-user.component';
import { DetailComponent } from '../pages/scene/detail/detail.component';
import { LightGroupComponent } from '../pages/scene/light-group/light-group.component';
import { LinkageDetailComponent } from '../pages/scene/linkage-detail/linkage-detail.component';
import { PanelTimerDetailComponent } from '../pages/scene/panel-timer-detail/panel-timer-detail.component';
import { ScopeDetailComponent } from '../pages/security/scope-detail/scope-detail.component';
import { TimerDetailComponent } from '../pages/security/timer-detail/timer-detail.component';
import { LockSecurityPasswordComponent } from '../pages/manage/lock-security-password/lock-security-password.component';
import { ChangeNicknameComponent } from '../pages/user/center/change-nickname/change-nickname.component';
import { SimulatedTuyaLockSettings } from '../platform/simulated/tuya-lock-settings';
import { type TuyaLockSettings, tuya } from '../platform/tuya';
import { CmdService } from '../service/cmd/cmd.service';
import { type AlertButton, CustomToastService } from '../service/custom-toast.service';
import { DiscoverHelperService } from '../service/helper/discover-helper.service';
import { IntelligentService } from '../service/intelligent.service';
import type { DevicePayload } from '../service/model/device';
import type { EditingScene } from '../service/model/scene';
import { NavigatorService, type PageParams } from '../service/navigator/navigator.service';
import { SecurityService } from '../service/security.service';
import { UserInfoService } from '../service/user/user-info.service';
import { BackButton } from './back-button';

/**
 * The ending that is neither success nor failure. It is expected in one combination alone:
 * `createOfflinePassword` was carried out, but its answer never came.
 */
const UNTOLD = english.get('errors.temp_password_untold');

/**
 * Lets `strike` look up a method of the simulated platform by its name and wrap it, whatever it
 * takes and gives.
 */
type Call = (wish: unknown) => Promise<unknown>;

/**
 * No router outlet surrounds the page here, so the test calls the first hook itself and the
 * replaced navigation calls the second.
 */
interface Page {
  ionViewWillEnter(): void;
  ionViewWillLeave(): void;
}

/**
 * `params`, `does` and `count` are functions because ids and services exist only once `beforeEach`
 * has run, long after the table is built. `count` is read twice and must differ by exactly one if
 * the saving was carried out; a yes or no is therefore given as 1 or 0.
 */
interface Saving {
  page: Type<Page>;
  params?(): PageParams;
  /** What the user types and taps; the last tap saves. */
  does(): Promise<void>;
  /** Whom the page asks: a verb and path of the cloud's, a command to the gateway, or a call of a lock's platform. */
  asks: string;
  /** How many there are. */
  count(): number | Promise<number>;
  /** Its digits are seen only once, on the next page. */
  isCode?: boolean;
}

describe('back while something is saved', () => {
  let at: TestHousehold;
  let fixture: ComponentFixture<Page>;
  let toast: ComponentFixture<ToastWidgetComponent>;
  /** How it ended, as the user hears it. */
  let told: string[];
  // The buttons of each alert that was asked for. None is ever tapped, so a question stays
  // unanswered for the rest of the case.
  let questions: AlertButton[][];
  // The arguments of each navigation, in order. Its length also tells whether the page has left,
  // after which nobody presses back any more.
  let went: unknown[][];

  // Renders first, so that what the last tap changed is in place before the clock moves, and once
  // more afterwards, so that the next tap finds the result. Even with 0 ms the wait lets settled
  // promises run on.
  const pass = async (ms = 0) => {
    fixture.detectChanges();
    await vi.advanceTimersByTimeAsync(ms);
    toast.detectChanges();
    fixture.detectChanges();
  };
  // Of several matches the last in the document is taken. White space is collapsed and only the
  // beginning compared, so "Save" would also hit a longer label that starts with it. If nothing
  // matches, the click throws and the case ends there.
  const tap = async (text: string) => {
    const all = [...document.querySelectorAll<HTMLElement>('button, label.row')];
    all.findLast((it) => it.textContent.replace(/\s+/g, ' ').trim().startsWith(text))!.click();
    await pass();
  };
  // `place` counts from 0 among the inputs that aren't checkboxes. A value set by script raises no
  // event, so without the dispatched one the page would not learn of the text.
  const type = async (text: string, place = 0) => {
    const field = document.querySelectorAll<HTMLInputElement>('input:not([type=checkbox])')[place];
    field.value = text;
    field.dispatchEvent(new Event('input'));
    await pass();
  };
  // Opens the choice anew for each name. The four rounds of 20 ms render in between, which a
  // single wait of 80 ms would not do, so that steps begun by one rendering can go on in the next.
  const pick = async (...names: string[]) => {
    for (const name of names) {
      await tap('Select Device');
      for (let frame = 0; frame < 4; frame++) await pass(20);
      await tap(name);
    }
  };
  // Gives a function instead of the ids, as `at` is still unset while the table is built. Both
  // keys carry the same id because the pages don't agree on the parameter's name.
  const lock = (name: string) => () => ({ deviceId: at.idOf(name), id: at.idOf(name) });
  const held = (name: string) => at.sim.device(at.idOf(name))!.payload as DevicePayload;
  const gateway = () => at.sim.things[at.sim.mainGateway!];
  /** As the cloud tells it. */
  const listed = async (call: string, ...args: string[]) => {
    // Counting keys works for a list as well as for an object: three entries give 3 either way.
    const reply = await firstValueFrom(at.cloud[call](...(args as never[])));
    return Object.keys(reply!.body as object).length;
  };

  const password = (page: Type<Page>, name: string): Saving => ({
    page,
    params: lock(name),
    does: async () => {
      await tap('Random');
      await tap('Confirm');
    },
    asks: 'POST lock-management/lock-temporarykey-service',
    count: () => listed('getTemporaryPasswordList', at.idOf(name), at.sim.homeId),
    isCode: true,
  });
  // Keeps the parameters and `isCode` of `password` and replaces the rest. `asks` is a bare method
  // name here, without space or slash, by which `strike` knows that it has to wrap the simulated
  // platform.
  const onPlatform = (page: Type<Page>, name: string, asks: keyof TuyaLockSettings): Saving => ({
    ...password(page, name),
    does: () => tap('Confirm'),
    asks,
    count: async () => {
      const { list } = await tuya.getTempPasswords({ iotId: `iot-${at.idOf(name)}` });
      return (list as unknown[]).length;
    },
  });
  const scene = (conditions: EditingScene['conditions']): Saving => ({
    page: DetailComponent,
    // The page takes its scene from the service and not from its parameters, so the scene must be
    // set before the page is created.
    params: () => {
      const actions = [{ type: 'notification' }];
      TestBed.inject(IntelligentService).setCurrentScene({ conditions, actions });
      return {};
    },
    does: () => tap('Save'),
    asks: 'POST automation-management',
    count: () => at.sim.scenes.length,
  });

  const kinds: Record<string, Saving> = {
    'six digits for a lock': password(AddLockTemporaryPasswordComponent, 'Front door'),
    'ten digits for a lock': password(AddLockTempTenPasswordComponent, 'Garden gate'),
    'a code of a lock’s platform': onPlatform(
      AddTuyaLockTempPasswordComponent,
      'Garage door',
      'createOfflinePassword',
    ),
    'digits for a platform’s lock': {
      ...onPlatform(AddTuyaOnlineLockTempPasswordComponent, 'Wine cellar', 'createOnlinePassword'),
      does: password(AddTuyaOnlineLockTempPasswordComponent, '').does,
    },
    'a lock user': {
      page: LockOtherUserComponent,
      params: lock('Front door'),
      does: async () => {
        await type('Ours');
        await tap('Save');
      },
      asks: 'POST lock-management',
      count: () => at.sim.lockKeys[at.idOf('Front door')].length,
    },
    'a contact': {
      page: HijackAlarmInfoComponent,
      params: () => ({ phone: '13800138009' }),
      does: async () => {
        await type('Ours');
        await type('Here', 1);
        await tap('Done');
      },
      asks: 'POST room-management/sos-button-service',
      count: () => listed('getSecurityEmergencyContact', at.sim.homeId),
    },
    'whom a key under duress calls': {
      page: HijackAlarmInfoComponent,
      // The same page as for a contact. With a lock and one of its keys given too, the number goes
      // to the duress service, and is counted there.
      params: () => ({
        ...lock('Front door')(),
        key_id: at.sim.lockKeys[at.idOf('Front door')][0].id,
        phone: '13800138009',
      }),
      does: async () => {
        await type('Ours');
        await type('Here', 1);
        await tap('Done');
      },
      asks: 'POST lock-management/duress-alarm-service',
      count: async () => {
        const reply = await firstValueFrom(
          at.cloud['getCoerceFingerprint'](...([at.idOf('Front door')] as never[])),
        );
        return (reply!.body as { duressAlarmTargets: [] }).duressAlarmTargets.length;
      },
    },
    'a range': {
      page: ScopeDetailComponent,
      does: async () => {
        await tap('Smoke detector');
        await tap('Save');
      },
      asks: 'POST automation-management/security-service/range',
      count: () => at.sim.security.range.length,
    },
    'an arming timer': {
      page: TimerDetailComponent,
      does: async () => {
        await tap('Disarm');
        await tap('OK');
        await tap('Save');
      },
      asks: 'POST automation-management/security-service/timer',
      count: () => at.sim.security.timer.length,
    },
    'a scene': scene([{ type: 'manual' }]),
    'an automation': scene([{ type: 'timer', payload: { time: 'sunset', oneTime: 1 } }]),
    'the order of scenes': {
      page: SceneSortComponent,
      does: async () => {
        await tap('Move down');
        await tap('Done');
      },
      asks: 'POST app-management/raw-data',
      // Sorting adds no entry that could be counted, so this tells whether any order is stored at
      // all: 0 before, 1 after.
      count: () => Number(!!TestBed.inject(UserInfoService).getSceneOrder().length),
    },
    'a home': {
      page: CreateHomeComponent,
      does: async () => {
        await type('Ours');
        await tap('Create');
      },
      asks: 'POST member-management/create-home-service',
      count: () => at.homes().length,
    },
    'a nickname': {
      page: ChangeNicknameComponent,
      does: async () => {
        await type('Ours');
        await tap('OK');
      },
      asks: 'POST user-management',
      count: () => Number(TestBed.inject(UserInfoService).getNickName() === 'Ours'),
    },
    'the locks’ second password': {
      page: LockSecurityPasswordComponent,
      params: () => ({ ...lock('Front door')(), action: 'set_new_password' }),
      does: async () => {
        await type('2468');
        await type('2468', 1);
        await tap('Confirm');
      },
      asks: 'PUT user-management/security-password-service',
      // The cloud doesn't hand out the password, so it is asked whether the typed one is right: 0
      // before the saving, 1 after it.
      count: async () => {
        const reply = await firstValueFrom(at.cloud['checkSecondPsw'](...(['2468'] as never[])));
        return Number((reply!.body as { correct: boolean }).correct);
      },
    },
    'a linkage': {
      page: LinkageDetailComponent,
      does: async () => {
        await pick('Reading lamp', 'Worktop light');
        await tap('Save');
      },
      asks: 'linkage/add',
      count: () => Object.keys(at.sim.linkages).length,
    },
    'a light group': {
      page: LightGroupComponent,
      does: async () => {
        await pick('Table light', 'Ceiling light');
        await tap('Save');
      },
      asks: 'linkage/add',
      count: () => Object.keys(at.sim.linkages).length,
    },
    'a device’s timer': {
      page: PanelTimerDetailComponent,
      params: () => ({ deviceId: at.idOf('Study climate'), type: 'VeltaFloorHeating' }),
      does: () => tap('Save'),
      asks: 'automation/add',
      count: () => Object.keys(gateway().automation ?? {}).length,
    },
    'a light’s scene': {
      page: LightSceneSettingComponent,
      params: () => ({ id: at.idOf('Ceiling light'), index: 3 }),
      does: () => tap('Save'),
      asks: 'device/cfg',
      count: () => Object.keys(held('Ceiling light').lightScene?.[1] ?? {}).length,
    },
    'the light that a key drives': {
      page: LightGroupBindComponent,
      params: () => ({ id: at.idOf('Kitchen switch'), switchIndex: 1 }),
      does: async () => {
        await tap('Ceiling light');
        await tap('Save');
      },
      asks: 'device/cfg',
      count: () => Number(!!held('Kitchen switch')[1]?.bindDstAddr),
    },
    'a light’s scene that is left': {
      page: LightSceneSettingComponent,
      params: () => ({ id: at.idOf('Ceiling light'), index: 0, type: 'edit' }),
      does: async () => {
        await type('Ours');
        // The arrow belongs to the saving itself, whichever phone the case is for. `back` is
        // declared further down, which works because this runs only within a test.
        back.ios();
      },
      asks: 'device/cfg',
      count: () => Number(held('Ceiling light').lightScene?.[1]?.[0]?.name === 'Ours'),
    },
    'a scene’s name, with the cursor still in it': {
      page: DetailComponent,
      params: () => {
        const [first] = TestBed.inject(IntelligentService).getSceneList();
        TestBed.inject(IntelligentService).setCurrentScene(first);
        return {};
      },
      // Taps no button that saves: the field still has the focus when the test's loop presses back
      // for the first time.
      does: async () => {
        document.querySelector<HTMLInputElement>('input.name-field')!.focus();
        await type('Ours');
      },
      asks: 'PUT automation-management',
      // A new name leaves the number of scenes as it was, so only those that bear the typed name
      // are counted.
      count: () => at.sim.scenes.filter(({ sceneName }) => sceneName === 'Ours').length,
    },
    'what a key does': {
      page: BindDeviceComponent,
      params: () => ({ deviceId: at.idOf('Light keys'), index: 1 }),
      does: async () => {
        await tap('Reading lamp');
        await tap('Save');
      },
      asks: 'device/cfg',
      count: () => Number(!!held('Light keys')[1]?.bindDstAddr),
    },
  };

  beforeEach(async () => {
    // The plug-in's simulated side loads with its first call.
    await tuya.getTempPasswords({ iotId: 'any' });
    // Must come before any service is created, or timers started by then would run on the real
    // clock and `pass` could not move them.
    vi.useFakeTimers();
    [told, questions, went] = [[], [], []];
    TestBed.configureTestingModule({
      providers: [
        {
          provide: ChildrenOutletContexts,
          useValue: {
            // Read anew at each press, since `fixture` is set only after this. The empty contexts
            // below end the search for an inner page, so that the page under test is the one
            // asked.
            getContext: () => ({
              outlet: { isActivated: true, component: fixture.componentInstance },
              children: new ChildrenOutletContexts(TestBed.inject(EnvironmentInjector)),
            }),
          },
        },
      ],
    });
    at = new TestHousehold();
    at.open();
    await vi.advanceTimersByTimeAsync(100);
    at.connect();
    TestBed.inject(UserInfoService).setUserName('13700000001');
    toast = TestBed.createComponent(ToastWidgetComponent);
    const notices = TestBed.inject(CustomToastService);
    const { showToast } = notices;
    notices.showToast = (notice) => {
      // A notice to wait is no ending. If it were noted, the loop would stop pressing back before
      // the answer was there.
      if (notice.type !== 'wait') told.push(notice.message ?? '');
      showToast(notice);
    };
    notices.showAlertDialog = (_, __, ...buttons) => void questions.push(buttons as AlertButton[]);
    // Nothing really navigates: the page stays in the document and is merely told that it leaves.
    // A second navigation would be noted too, and fail the case.
    const leave = (...where: unknown[]) => {
      went.push(where);
      fixture.componentInstance.ionViewWillLeave();
    };
    const ways = ['pop', 'open', 'navigateBack', 'navigateForward', 'navigateRoot'] as const;
    for (const way of ways) TestBed.inject(NavigatorService)[way] = leave;
    // Fixed answers, so that how a case ends depends on the strike and not on rights or on devices
    // being away.
    Object.assign(TestBed.inject(DiscoverHelperService), {
      canHomeEdit: () => true,
      isZigbeeOffline: () => false,
      isDeviceOffline: () => false,
    });
    TestBed.inject(SecurityService).getSecurityConfig();
    // The case that renames a scene takes the first of this list, so it has to be fetched before
    // the page opens.
    TestBed.inject(IntelligentService).getSceneListFromCloud(at.sim.homeId);
  });

  /** On Android the phone's button, which an open dialog hears first; on an iPhone the arrow. */
  const back = {
    android: () => {
      // Events are dispatched synchronously, so whoever listens has registered by the time of
      // sorting. Only the highest acts: a handler at 100 keeps `press` at 0 from being called.
      const handlers = [{ priority: 0, act: (): unknown => TestBed.inject(BackButton).press() }];
      const register = (priority: number, act: () => unknown) => handlers.push({ priority, act });
      document.dispatchEvent(new CustomEvent('ionBackButton', { detail: { register } }));
      handlers.sort((one, other) => other.priority - one.priority)[0].act();
    },
    ios: () => document.querySelector<HTMLElement>('vob-nav-bar .start > button')!.click(),
  };

  // Long enough for about ten presses, one each 500 ms, to fall between the tap and the answer.
  const LATE = 5000;
  type Answer = 'late' | 'lost' | 'refused';
  // The form of `asks` decides who is struck. The space must be looked for first, since a verb
  // with a path may hold a slash as well and would pass for a command to the gateway.
  function strike(asks: string, answer: Answer): void {
    const isRefused = answer === 'refused';
    if (asks.includes(' ')) {
      // A refusal is delayed too; at once, it would leave no time to press back during the saving.
      const fault = {
        late: { late: LATE },
        lost: { lost: true },
        refused: { code: 500, delay: LATE },
      };
      at.fail({ operation: asks, ...fault[answer] });
    } else if (asks.includes('/')) {
      // A gateway that takes nothing doesn't say so.
      if (isRefused) TestBed.inject(CmdService).send = () => true;
      else at.sim.faults = answer === 'late' ? { lateBy: LATE } : { lost: asks };
    } else {
      const platform = SimulatedTuyaLockSettings.prototype as unknown as Record<string, Call>;
      // Taken before the spy replaces it; looked up later, it would be the spy itself and call
      // itself without end.
      const call = platform[asks];
      vi.spyOn(platform, asks).mockImplementation(async function (this: unknown, wish) {
        // The work is done before the wait, so a lost answer still leaves a stored password. For
        // "lost" the promise below never settles, and the page has to give up by itself.
        const done = isRefused ? undefined : await call.call(this, wish);
        await new Promise((resolve) => answer !== 'lost' && setTimeout(resolve, LATE));
        if (isRefused) throw new Error('refused');
        return done;
      });
    }
  }

  const phones = ['android', 'ios'] as const;
  // 23 kinds, 2 phones and 3 answers make 138 cases; a further row adds six. The order within each
  // entry has to match the title's placeholders.
  const cases = Object.keys(kinds).flatMap((kind) =>
    phones.flatMap((phone) =>
      (['late', 'lost', 'refused'] as const).map((answer) => [kind, answer, phone] as const),
    ),
  );
  it.each(cases)('%s, the answer %s, on %s', async (kind, answer, phone) => {
    const { page, params, does, asks, count, isCode } = kinds[kind];
    fixture = createPage(page, params?.());
    fixture.detectChanges();
    fixture.componentInstance.ionViewWillEnter();
    await pass(1000);
    const before = await count();
    strike(asks, answer);
    await does();
    // Ends with the first message, or after 100 rounds of 500 ms, which is 50 s. Once the page has
    // left, time still passes but nobody presses.
    for (let presses = 0; !told.length && presses < 100; presses++) {
      if (!went.length) back[phone]();
      await pass(500);
    }
    // A lost answer counts as done, as only the reply went missing. The difference must then be
    // exactly 1: if a press had saved again it would be 2.
    const isDone = answer !== 'refused';
    expect((await count()) - before).toBe(Number(isDone));
    if (!went.length) back[phone]();
    // Time for a second message to turn up, which the comparison with a list of one would then
    // reveal.
    await pass(10_000);
    const isLost = answer === 'lost' && asks === 'createOfflinePassword';
    expect(told).toEqual([
      isLost ? UNTOLD : expect.stringMatching(isDone ? /succe|change/i : /fail|error/i),
    ]);
    if (isDone) expect([questions, went.length]).toEqual([[], 1]);
    // What was typed is asked for now.
    else expect(questions.length + went.length).toBe(1);
    // The digits must travel in the second argument of the navigation. Where the platform's answer
    // was lost the page never got them, so nothing is checked.
    if (isCode && isDone && !isLost) {
      expect(went[0][1]).toMatchObject({ password: expect.stringMatching(/^\d{6,10}$/) });
    }
  });
});
