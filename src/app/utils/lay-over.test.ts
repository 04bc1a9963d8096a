/*
 * Checks how a user's edit is merged into a record that has changed elsewhere since it was opened.
 * Each row gives four states: the record as opened, as the user left it, as it stands by now, and
 * the merge that is expected. The scenes take the merge through their fields and, by way of their
 * actions, through lists whose entries are matched by key.
 */
import { describe, expect, it } from 'vitest';
import { layOver } from './lay-over';

const scene = (name: string, ...actions: object[]) => ({ name, icon: 'film', actions });
/**
 * The default key reads the id, so these entries can be followed from one list to another. Numbers
 * have no such key, which is why the row with days takes the user's list whole.
 */
const [lamp, sofa, door, tv, fan] = ['lamp', 'sofa', 'door', 'tv', 'fan'].map((id) => ({
  id,
  status: 0,
}));
/**
 * Same id as the lamp with another status, so it counts as that entry changed. Where one list
 * holds both, their keys are "lamp 0" and "lamp 1".
 */
const lit = { ...lamp, status: 1 };

describe('an edit, laid over what another phone has changed', () => {
  it.each([
    [
      'a rename keeps new actions',
      scene('A', lamp),
      scene('B', lamp),
      scene('A', lit, door),
      scene('B', lit, door),
    ],
    ['the later of two names holds', scene('A'), scene('B'), scene('C'), scene('B')],
    [
      'both have added',
      scene('A', lamp),
      scene('A', lamp, sofa),
      scene('A', lamp, door),
      scene('A', lamp, door, sofa),
    ],
    [
      'what either has taken away is gone',
      scene('A', lamp, sofa, door),
      scene('A', sofa, door),
      scene('A', lamp, sofa),
      scene('A', sofa),
    ],
    [
      'an entry that was changed outlives its removal',
      scene('A', lamp),
      scene('A', lit),
      scene('A'),
      scene('A', lit),
    ],
    [
      'the user’s order holds',
      scene('A', lamp, sofa),
      scene('A', sofa, lamp),
      scene('A', lamp, sofa, door),
      scene('A', sofa, lamp, door),
    ],
    [
      'what the user has put in between stays there',
      scene('A', lamp, sofa),
      scene('A', lamp, door, sofa),
      scene('A', lit, sofa),
      scene('A', lit, door, sofa),
    ],
    [
      '… and at the beginning, also when its neighbour is gone',
      scene('A', lamp, sofa, tv),
      scene('A', door, lamp, sofa, fan, tv),
      scene('A', lamp, tv),
      scene('A', door, lamp, fan, tv),
    ],
    [
      '… after what another has put there',
      scene('A', lamp, sofa),
      scene('A', lamp, door, fan, sofa),
      scene('A', lamp, tv, sofa),
      scene('A', lamp, tv, door, fan, sofa),
    ],
    [
      'what another has put in between stays there when the user has sorted the rest',
      scene('A', lamp, sofa, tv),
      scene('A', tv, lamp, sofa),
      scene('A', lamp, door, sofa, tv),
      scene('A', tv, lamp, door, sofa),
    ],
    [
      'equal entries are told apart by their order',
      scene('A', lamp, lit),
      scene('A', lamp, lit, lamp),
      scene('A', lamp, lit, door),
      scene('A', lamp, lit, door, lamp),
    ],
    [
      'texts are entries',
      { ids: ['a', 'b'] },
      { ids: ['b', 'd'] },
      { ids: ['a', 'b', 'c'] },
      { ids: ['b', 'c', 'd'] },
    ],
    [
      'the days of a week are one value',
      { days: [1, 1, 0] },
      { days: [1, 0, 0] },
      { days: [0, 1, 1] },
      { days: [1, 0, 0] },
    ],
    [
      'a field that was taken away is gone',
      { a: 1, delay: 5 },
      { a: 1 },
      { a: 2, delay: 5 },
      { a: 2 },
    ],
    ['fields of no concern stay', { a: 1 }, { a: 2 }, { a: 1, other: null }, { a: 2, other: null }],
  ])('%s', (_, opened, now, fresh, expected) => {
    expect(layOver<object>(opened, now, fresh)).toEqual(expected);
    // The same edit laid over its own result must change nothing, so that repeating it adds
    // nothing twice: sofa, once put after lamp and door, stays single.
    expect(layOver<object>(opened, now, expected)).toEqual(expected);
  });
});
