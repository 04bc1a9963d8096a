/*
 * Runs both name lists over one table of things. Each row holds a thing, the names expected from
 * firstChannels and those from trialChannels, with undefined where no list may come back.
 */
import { type NewThing, firstChannels, trialChannels } from './first-names';

/**
 * Gives back the second part of the key, so 'device_type.light' becomes 'light'.
 */
const texts = { language: 'en', get: (key: string) => key.split('.')[1], find: () => undefined };
const named = (thing: Partial<NewThing>, list: typeof firstChannels) =>
  list({ type: 'Switch_2gang', name: 'New', ...thing }, texts)?.map(({ name }) => name);

describe('the first names of channels', () => {
  // Support 5 is binary 101, so the first and third thermostat parts are expected; without support
  // the list is empty, not undefined.
  it.each<[Partial<NewThing>, string[] | undefined, string[] | undefined]>([
    [{}, ['New1', 'New2'], ['New 1', 'New 2']],
    [{ type: 'Switch_1gang' }, ['New'], ['New 1']],
    [{ type: 'Socket_3gang' }, ['New1', 'New2', 'New3'], ['New', 'USB 1', 'USB 2']],
    [{ type: 'VeltaSocket_2gang', modelId: '_TZ321A_itzfcbxx' }, ['New'], ['New', 'New']],
    [{ icon: '[{"name":"Desk"},null]' }, ['New1', 'New2'], ['Desk', 'New 2']],
    [{ type: 'SwitchGateway' }, ['New', 'light1', 'light2'], undefined],
    [
      { type: 'ThermostatMulti', payload: { support: 5 } },
      ['VeltaAirCondition', 'VeltaFreshAir'],
      undefined,
    ],
    [{ type: 'ThermostatDual' }, [], undefined],
    [{ type: 'DoorSensor' }, undefined, undefined],
  ])('of %j', (thing, usual, inTrial) => {
    expect(named(thing, firstChannels)).toEqual(usual);
    expect(named(thing, trialChannels)).toEqual(inTrial);
  });
});
