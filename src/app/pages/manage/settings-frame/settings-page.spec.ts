/*
 * Runs a small settings page against a simulated home, with the sending of commands and the toasts
 * replaced. A choice goes from the control through the setting to the mocked send, and the answer
 * comes back as a device report, a refusal, a cloud result or silence. One shared list records
 * what was sent and told, so the tests can check the order as well as the outcome. Time is faked,
 * so waiting for an answer costs nothing.
 */
import { Component, signal } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { Subject } from 'rxjs';
import { TestHome } from '../../../../test-home';
import { CmdService } from '../../../service/cmd/cmd.service';
import { CustomToastService } from '../../../service/custom-toast.service';
import { EventBusService } from '../../../service/event/event-bus.service';
import { DiscoverHelperService } from '../../../service/helper/discover-helper.service';
import type { Result } from '../../../service/model/result';
import { ShareModule } from '../../share/share.module';
import { SettingsFrameComponent } from './settings-frame.component';
import { type DeviceSetting, SettingsPage } from './settings-page';

/**
 * Must be set before the page is created, since its `level` reads them in a field initialiser.
 */
let rules: Partial<DeviceSetting<number>>;

/**
 * The rows and the slider share one setting on purpose: whatever happens to a choice, both must
 * show the same value.
 */
@Component({
  template: `
    <app-settings-frame [page]="this">
      <app-choice-rows label="" [choices]="choices" [setting]="level" />
      <app-slider class="sheet" label="" [min]="0" [max]="2" [control]="level" />
      <app-switch-row label="" [setting]="notify" />
    </app-settings-frame>
  `,
  imports: [ShareModule, SettingsFrameComponent],
})
class Page extends SettingsPage {
  readonly choices = [0, 1, 2].map((value) => ({ value, label: '' }));
  readonly level = this.setting({
    read: ({ payload }) => payload?.sensitivity,
    send: (sensitivity) => this.configure({ sensitivity }),
    ...rules,
  });
  /**
   * The test answers a save by hand through this subject, at the moment it wants.
   */
  readonly cloud = new Subject<Result>();
  readonly notify = this.cloudSetting({ known: signal(false), save: () => this.cloud });
}

describe('a settings page', () => {
  let at: TestHome;
  let id: string;
  let fixture: ComponentFixture<Page>;
  /** What went out and what the user was told, in order. */
  let seen: unknown[];
  let isConnected: boolean;

  beforeEach(() => {
    vi.useFakeTimers();
    seen = [];
    isConnected = true;
    const toast = {
      showWaitToast: () => seen.push('waits'),
      hideToast: () => seen.push('hidden'),
      showErrorToast: (code: number) => seen.push(code),
      showSuccessMessageToast: (code: string) => seen.push(code),
    };
    TestBed.configureTestingModule({
      providers: [{ provide: CustomToastService, useValue: toast }],
    });
    at = new TestHome().open();
    id = at.idOf('Fall detector');
    // `push` returns the new length, which is at least 1, so a connected send gives true. Without
    // a connection nothing is recorded and the send fails.
    vi.spyOn(TestBed.inject(CmdService), 'send').mockImplementation(
      () => isConnected && !!seen.push('sent'),
    );
  });

  function open(own: typeof rules = {}, deviceId = id): Page {
    rules = own;
    fixture = TestBed.createComponent(Page);
    fixture.componentRef.setInput('id', deviceId);
    fixture.detectChanges();
    // No router outlet runs here, so the page's entering has to be called by hand.
    fixture.componentInstance.ionViewWillEnter();
    return fixture.componentInstance;
  }

  const inputs = (type: string) => {
    // Rendering comes first, so that the inputs found show the present state.
    fixture.detectChanges();
    const all = (fixture.nativeElement as HTMLElement).querySelectorAll(`input[type=${type}]`);
    return [...all] as HTMLInputElement[];
  };
  const choose = (value: number) => {
    // The choices are 0, 1 and 2 in that order, so a value is also the position of its radio
    // button.
    inputs('radio')[value]!.click();
    fixture.detectChanges();
  };
  // Gives -1 when no row is marked.
  const marked = () => inputs('radio').findIndex(({ checked }) => checked);
  const report = (payload: Record<string, number>, device = id) => {
    at.sim.change(device, { payload });
    // Reports do not arrive at once; half a second of fake time lets this one through.
    vi.advanceTimersByTime(500);
  };

  it('shows a choice at once, and waits until this device has it', () => {
    open();
    expect(marked()).toBe(2);
    choose(1);
    // The same value from another device must not count as the answer: the toast is still waiting
    // afterwards.
    report({ sensitivity: 1 }, at.idOf('Smoke detector'));
    expect([marked(), seen]).toEqual([1, ['waits', 'sent']]);
    report({ sensitivity: 1 });
    // A later report moves the mark to 0 but tells the user nothing more, as the choice was
    // already settled.
    report({ sensitivity: 0 });
    expect([marked(), seen.slice(2)]).toEqual([0, ['hidden', 'set']]);
  });

  it('takes nothing but the chosen value for a yes, and asks once after a report without one', () => {
    open();
    choose(1);
    // The first report without the chosen value brings a second "sent"; the two after it, one of
    // them with the old value 2, bring none.
    report({ firstAlarm: 0 });
    report({ firstAlarm: 1 });
    report({ sensitivity: 2 });
    expect(seen).toEqual(['waits', 'sent', 'sent']);
    // With the value 1 still not reported, the wait ends in error 2009 and the mark returns to 2.
    vi.advanceTimersByTime(20_000);
    expect([marked(), seen.slice(3)]).toEqual([2, ['hidden', 2009]]);
  });

  // The device starts at 2 and each row chooses 0, so an expected 2 means that the choice was
  // taken back. The last two rows expect an empty list: nothing sent and nothing told.
  it.each<[string, typeof rules, boolean, number, unknown[]]>([
    ['unanswered', {}, true, 2, ['waits', 'sent', 'hidden', 2009]],
    ['unanswered', { error: 2014 }, true, 2, ['waits', 'sent', 'hidden', 2014]],
    ['not sent', {}, false, 2, ['waits', 'hidden', 2014]],
    ['for a device out of reach', { guarded: true }, true, 2, []],
    ['that changes nothing', { same: () => true }, true, 2, []],
  ])('after a choice %s, mark and knob tell the same', (_, own, connected, expected, told) => {
    // Holds for every row, yet only the one with `guarded` is stopped by it.
    vi.spyOn(TestBed.inject(DiscoverHelperService), 'canDeviceEdit').mockReturnValue(false);
    isConnected = connected;
    const slide = (value: number) => {
      const [knob] = inputs('range');
      knob!.valueAsNumber = value;
      knob!.dispatchEvent(new Event('input'));
    };
    // Each control gets a fresh page and an empty record, because the outcome must not depend on
    // which of them was used.
    for (const act of [choose, slide]) {
      seen = [];
      open(own);
      act(0);
      fixture.detectChanges();
      vi.advanceTimersByTime(20_000);
      expect([marked(), inputs('range')[0]!.valueAsNumber, seen]).toEqual([
        expected,
        expected,
        told,
      ]);
    }
  });

  it('hears a refusal for its own device only', () => {
    open();
    choose(0);
    // The refusal carries error 5, but the user is told 2009.
    const refuse = (id: string) =>
      TestBed.inject(EventBusService).publish('device/cfg/rsp', { data: { error: 5, id } });
    refuse('another');
    expect(marked()).toBe(0);
    refuse(id);
    expect([marked(), seen.at(-1)]).toEqual([2, 2009]);
  });

  it('tells also who has left that it came to nothing, and shows the device’s value on return', () => {
    const page = open();
    choose(0);
    // Leaving does not end the wait: it runs out while the page is away, and its error is still
    // told.
    page.ionViewWillLeave();
    vi.advanceTimersByTime(60_000);
    page.ionViewWillEnter();
    expect([marked(), seen]).toEqual([2, ['waits', 'sent', 'hidden', 2009]]);
  });

  it('goes back to what the cloud has last accepted', () => {
    const { cloud } = open();
    const toggle = (code: number) => {
      inputs('checkbox')[0]!.click();
      fixture.detectChanges();
      cloud.next({ code, body: undefined });
      return [inputs('checkbox')[0]!.checked, seen.at(-1)];
    };
    // The first switch to on is refused and falls back to off. The second is accepted, so when
    // switching off is then refused, the switch falls back to on and not to its initial false.
    expect([toggle(500), toggle(200), toggle(1204)]).toEqual([
      [false, 2009],
      [true, 'set'],
      [true, 2009],
    ]);
  });

  it('has no rows for a device that is gone, and sends nothing', () => {
    // The setting is called directly, as there is no row to click.
    open({}, 'gone').level.set(1);
    expect([inputs('radio'), seen]).toEqual([[], []]);
  });
});
