import { TestBed } from '@angular/core/testing';
import { EMPTY, filter, of } from 'rxjs';
import { Visit } from '../../utils/visit';
import { CustomToastService } from '../custom-toast.service';
import { EventBusService } from '../event/event-bus.service';
import { ConfirmCommandService, type ConfirmedCommand } from './confirm-command.service';
import type { DeviceReport } from './device-reports';

describe('a setting that the device confirms', () => {
  let commands: ConfirmCommandService;
  let bus: EventBusService;
  let visit: Visit;
  /** What the user sees and the page hears, in order. */
  let seen: unknown[];

  beforeEach(() => {
    vi.useFakeTimers();
    seen = [];
    visit = new Visit();
    const toast = {
      showWaitToast: () => seen.push('waits'),
      showWaitMessageToast: (code: string) => seen.push(`waits: ${code}`),
      hideToast: () => seen.push('hidden'),
      showErrorToast: (code: number) => seen.push(code),
    };
    TestBed.configureTestingModule({
      providers: [{ provide: CustomToastService, useValue: toast }],
    });
    commands = TestBed.inject(ConfirmCommandService);
    bus = TestBed.inject(EventBusService);
  });

  const set = (options: Partial<ConfirmedCommand<NonNullable<DeviceReport>>> = {}) =>
    commands.confirm(visit, {
      send: () => !!seen.push('sent'),
      effect: commands.reportsOf('d1'),
      done: (report) => seen.push(report),
      failed: () => seen.push('failed'),
      ...options,
    });

  const report = (devices: object, data: object = {}) =>
    bus.publish('shadow/update', {
      gatewayType: 'gateway',
      gateway: 'GW1',
      data: { state: { reported: { devices } }, ...data },
    });

  it('is done with the device’s own report', () => {
    set();
    report({ d2: { payload: {} } });
    vi.advanceTimersByTime(19_999);
    expect(seen).toEqual(['waits', 'sent']);

    report({ d1: { payload: { ledStatus: 1 } } });
    report({ d1: { payload: { ledStatus: 0 } } });
    expect(seen.slice(2)).toEqual(['hidden', { payload: { ledStatus: 1 } }]);
    expect(vi.getTimerCount()).toBe(0);
  });

  it('can ask for a report of a certain kind', () => {
    const effect = commands.reportsOf('d1').pipe(filter((it) => it.volume !== undefined));
    set({ effect, notice: 'save' });
    report({ d1: { alive: 1 } });
    report({ d1: { volume: 2 } });
    expect(seen).toEqual(['waits: save', 'sent', 'hidden', { volume: 2 }]);
  });

  it.each<[string, Parameters<typeof set>[0], () => void, unknown[]]>([
    ['without an answer', {}, () => vi.advanceTimersByTime(20_000), ['hidden', 2009, 'failed']],
    [
      'in the time and words of its page',
      { ms: 500, error: 'control_failed', notice: false },
      () => vi.advanceTimersByTime(500),
      ['control_failed', 'failed'],
    ],
    [
      'when the device refuses',
      {},
      () => report({ d1: {} }, { error: 5 }),
      ['hidden', 2009, 'failed'],
    ],
    [
      'when the gateway refuses',
      { reply: 'device/cfg/rsp', error: () => seen.push('offline') },
      () => {
        bus.publish('device/cfg/rsp', { data: { error: 0 } });
        bus.publish('device/cfg/rsp', { data: { data: { error: 5 } } });
      },
      ['hidden', 'offline', 'failed'],
    ],
    ['when it is not sent', { send: () => false }, () => undefined, ['hidden', 2014, 'failed']],
  ])('fails %s', (_, options, happens, end) => {
    set(options);
    happens();
    expect(seen.filter((it) => it !== 'waits' && it !== 'sent')).toEqual(end);
    vi.advanceTimersByTime(60_000);
    report({ d1: {} });
    expect(seen.at(-1)).toBe('failed');
  });

  it.each([
    ['leaves once, when the road is open', 2_900, 'CmdNetConnecting', ['sent']],
    ['is given up while the road still opens', 4_000, 'CmdNetConnecting', [2018, 'failed']],
    ['is given up when no road opens', 4_000, 'CmdNetClosed', [2014, 'failed']],
  ] as const)('%s', (_, openAfter, event, end) => {
    let hasRoad = false;
    const send = () => {
      if (hasRoad) seen.push('sent');
      else bus.publish('no_road', false);
      return hasRoad;
    };
    set({ send, notice: false });
    bus.publish(event, { status: 0 });
    vi.advanceTimersByTime(openAfter);
    hasRoad = true;
    bus.publish('CmdNetConnected', { status: 1 });
    bus.publish('CmdNetConnected', { status: 1 });
    expect(seen).toEqual(end);
  });

  it('isn’t sent any more when the phone has slept since', () => {
    let hasRoad = false;
    const send = () => {
      if (hasRoad) seen.push('sent');
      else bus.publish('no_road', true);
      return hasRoad;
    };
    set({ send, notice: false });
    vi.setSystemTime(Date.now() + 600_000);
    hasRoad = true;
    bus.publish('CmdNetConnected', { status: 1 });
    expect(seen).toEqual([2014, 'failed']);
  });

  it.each([
    ['a yes', of({ code: 200, body: 'saved' }), ['saved']],
    ['another code', of({ code: 1204, body: '' }), [2009, 'refused']],
    ['no reply', of(null), [2009, 'refused']],
    ['a call that ends in silence', EMPTY, [2009, 'refused']],
  ])('takes %s from the cloud', (_, request, end) => {
    commands.confirm(visit, {
      effect: commands.accepted<string>(request),
      done: (body) => seen.push(body),
      failed: (failure) => seen.push(failure),
    });
    expect(seen).toEqual(['waits', 'hidden', ...end]);
    expect(vi.getTimerCount()).toBe(0);
  });

  it('is forgotten when the page is left, and not sent after that', () => {
    set();
    visit.unsubscribe();
    set();
    report({ d1: {} });
    vi.advanceTimersByTime(60_000);
    expect(seen).toEqual(['waits', 'sent', 'hidden']);
  });

  it('gives way to the next one', () => {
    set();
    vi.advanceTimersByTime(15_000);
    set();
    vi.advanceTimersByTime(15_000);
    report({ d1: {} });
    expect(seen).toEqual(['waits', 'sent', 'hidden', 'waits', 'sent', 'hidden', {}]);
  });
});
