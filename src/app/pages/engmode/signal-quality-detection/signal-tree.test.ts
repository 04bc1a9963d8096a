/*
 * Feeds hand-made reports into a SignalTree and compares the outcome as one line of text. A tree
 * is planted from five devices and takes the given reports in order, so a later report starts from
 * what the earlier ones left. The levels are then drawn recursively: "B(A+(C~)) D S+" means that
 * B, D and S stand on the first level, A hangs on B and C on A. The calls to a device are gathered
 * in a list of ids, and the blinking runs on fake timers.
 */
import { afterEach, describe, expect, it, vi } from 'vitest';
import { Visit } from '../../../utils/visit';
import {
  SUB_GATEWAY,
  type SignalDevice,
  type SignalNode,
  SignalTree,
  getSignal,
} from './signal-tree';

/** Four devices and the sub-gateway S; any other address is the coordinator's. */
function plant(...reports: unknown[]) {
  const called: string[] = [];
  const devices = [...'ABCDS'].map((name): SignalDevice => ({
    deviceId: name,
    type: name === 'S' ? SUB_GATEWAY : 'Switch_1gang',
    name,
    icon: '',
    place: '',
  }));
  const tree = new SignalTree(devices, new Visit(), ({ deviceId }) => called.push(deviceId));
  for (const report of reports) tree.take(report);
  return { tree, called };
}

/**
 * Weak has no mark, so a bare name in an expected text is a device with a weak signal.
 */
const MARKS = { 'icon-signal-strong': '+', 'icon-signal-mid': '~', 'icon-signal-weak': '' };
const drawn = (level: readonly SignalNode[]): string =>
  level
    .map(({ name, signal, children }) => {
      return name + MARKS[signal()] + (children().length ? `(${drawn(children())})` : '');
    })
    .join(' ');

/** The first is heard well, the others fairly. */
const hears = (id: string, others: string, StartIndex: unknown = '0') => ({
  id,
  type: 'Neighbors',
  StartIndex,
  Neighbors: [...others].map((Address, place) => ({ Address, LQI: place ? '-60' : '-30' })),
});
/**
 * ParentLQI "1" would count as strong and ZedLQI "4" as mid, so a "~" behind the child proves that
 * the latter was read. StartIndex "8" shows that, unlike with neighbours, a later part of this
 * table counts too.
 */
const serves = (id: string, others: string) => ({
  id,
  type: 'Children',
  StartIndex: '8',
  Children: [...others].map((Address) => ({ Address, ParentLQI: '1', ZedLQI: '4' })),
});

describe('the signal tree', () => {
  afterEach(() => vi.useRealTimers());

  // The bounds are the point: -40 and 3 lie in both the strong and the mid range, and strong is
  // tested first. -0.5 falls in the gap between -1 and 0 and belongs to neither.
  it.each([
    ['strong', ['-1', '-40', '0', '3']],
    ['mid', ['-41', '-80', '3.5', '5']],
    ['weak', ['-81', '-0.5', '6', 'far', undefined]],
  ])('calls a signal %s', (level, values) => {
    expect(values.map(getSignal)).toEqual(values.map(() => `icon-signal-${level}`));
  });

  // Worked through for the two that change places: the serving reports give A(B~(D~) C~) S+. Then
  // A hears B, its own child, so B first moves to A's old level, behind S, and A is hung on B
  // behind D with C still below it: S+ B~(D~ A+(C~)).
  it.each([
    ['stands odd reports', [null, { type: 'Neighbors', StartIndex: 0 }], 'A B C D S+'],
    [
      'reads only the first part of the neighbours',
      [hears('A', 'B', '1'), hears('A', 'B', null)],
      'A B C D S+',
    ],
    [
      'hangs a branch on its first neighbour',
      [serves('A', 'C'), hears('A', 'BD')],
      'B(A+(C~)) D S+',
    ],
    ['prefers the coordinator', [hears('A', 'B0')], 'A~ B C D S+'],
    ['prefers a sub-gateway', [hears('A', 'BS')], 'B C D S+(A~)'],
    [
      'lets two change places',
      [serves('A', 'BC'), serves('B', 'D'), hears('A', 'B')],
      'S+ B~(D~ A+(C~))',
    ],
    [
      'does so further down, too',
      [serves('D', 'AC'), serves('A', 'B'), hears('A', 'B')],
      'D(C~ B~(A+)) S+',
    ],
    [
      'passes over who hears himself, and strangers',
      [hears('A', 'AB'), hears('X', 'A')],
      'A B C D S+',
    ],
    ['never moves a sub-gateway', [hears('S', 'A'), serves('A', 'S')], 'A B C D S~'],
    [
      'takes only signals from the coordinator',
      [serves('A', 'B'), serves('0', 'BCX')],
      'A(B~) C~ D S+',
    ],
    ['leaves a known child in its place', [serves('A', 'BC'), serves('A', 'DB')], 'A(B~ C~ D~) S+'],
    [
      'loses nobody in a loop',
      [serves('A', 'B'), serves('B', 'C'), serves('C', 'CA'), hears('A', 'C')],
      'A+(B~(C~)) D S+',
    ],
  ])('%s', (_, reports, expected) => {
    expect(drawn(plant(...reports).tree.list())).toBe(expected);
  });

  it('calls the way up to the gateway, once in three seconds, also when a device moves meanwhile', () => {
    vi.useFakeTimers();
    const { tree, called } = plant(serves('A', 'B'), serves('B', 'C'));
    const last = tree.list()[0].children()[0].children()[0];
    tree.rollCall(last);
    vi.advanceTimersByTime(2999);
    tree.rollCall(last);
    // Emptied while compared, so that the last expectation sees just the calls made after the
    // three seconds. The second roll call, at 2999 ms, added none.
    expect(called.splice(0)).toEqual(['C', 'B', 'A']);
    tree.take(serves('D', 'C'));
    vi.advanceTimersByTime(1);
    tree.rollCall(last);
    expect(called).toEqual(['C', 'D']);
  });
});
