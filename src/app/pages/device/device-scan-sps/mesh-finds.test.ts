/*
 * Feeds meshFinds overlapping answers: a MAC found twice keeps its first socket, S1, while null, a
 * numeric MAC and another type drop out.
 */
import { meshFinds } from './mesh-finds';

it('lists what any socket has found of the type, each device once', () => {
  const found = (mac: unknown, gateway: string, type = 'switch') => ({
    type,
    mac,
    gateway,
    rssi: 1,
  });
  const answers = [
    [found('a4c11B00', 'S1'), null, found(7, 'S1'), found('a4c10009', 'S1', 'motor')],
    [found('a4c11B00', 'S2'), found('a4c10002', 'S2')],
    [],
  ];
  expect(meshFinds(answers, 'switch', 'Switch')).toEqual([
    { ...found('a4c11B00', 'S1'), name: 'Switch1B00' },
    { ...found('a4c10002', 'S2'), name: 'Switch0002' },
  ]);
});
