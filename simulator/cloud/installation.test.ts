import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest';
import { execute } from '../home/commands.ts';
import { newThing } from '../home/new-thing.ts';
import { SimHome } from '../home/sim-home.ts';
import type { HouseTemplate } from './areas/template.ts';
import type { Household } from './households.ts';
import { Installation } from './installation.ts';

const place = (id: string, type: string, gatewayId?: string) => ({
  id,
  type,
  name: `Place ${id}`,
  icon: type,
  gatewayId,
});
const gateways = [place('1', 'TouchPanelGateway'), place('2', 'SwitchGateway')];
const devices = [
  place('3', 'VeltaSwitch_2gang', '1'),
  place('4', 'VeltaSwitch_2gang', '1'),
  place('5', 'SmokeDetector', '1'),
  place('6', 'WaterDetector', '2'),
  place('7', 'WaterDetector', '2'),
];
const template = {
  content: {
    rooms: [{ fullName: '2-Hall', devlists: ['1', '3', '4', '5'] }],
    gateways,
    devices: [...gateways, ...devices],
    scenes: [{ id: '1' }],
    automation: [],
  },
} as unknown as HouseTemplate;

describe('an installation', () => {
  let home: SimHome;
  let installation: Installation;

  const command = (topic: string, data: Record<string, unknown>, time = 5000) => {
    execute(home, { serial: 'TP1', topic, data }, () => undefined);
    vi.advanceTimersByTime(time);
  };
  const batch = (more = {}) =>
    command('device/add_3party', { enginstall: 1, eitimeout: '60', ...more });
  const idOf = (id: string) => home.site.mounted.find((each) => each.place === id)!.id;
  const progress = (gateway: string) => {
    const lists = installation.joinProgress(gateway) as Record<string, Record<string, string>[]>;
    const ids = (list: string) => lists[list].map((each) => each['deviceId'] ?? each['id']);
    return { finish: ids('finish'), confirm: ids('confirm'), uninstall: ids('uninstall') };
  };

  beforeEach(() => {
    vi.useFakeTimers();
    home = new SimHome(1, 'Site');
    installation = new Installation(template, { home } as Household);
    for (const [index, serial] of ['TP1', 'SG2'].entries()) {
      installation.bindGateway(gateways[index].id, 1 - index, () => {
        home.addThing(serial, newThing(serial, gateways[index].type));
        return serial;
      });
    }
  });
  afterEach(() => {
    home.close();
    vi.useRealTimers();
  });

  it('leaves equal devices to the installer, until one is left', () => {
    batch();
    expect(progress('TP1')).toEqual({
      finish: ['5'],
      confirm: [idOf('3'), idOf('4')],
      uninstall: ['3', '4'],
    });
    installation.bindDevice('TP1', '4', idOf('4'));
    expect(() => installation.bindDevice('TP1', '3', idOf('4'))).toThrow();
    expect(progress('TP1').finish).toEqual(['3', '4', '5']);
    expect(home.deviceNamed('Place 3')?.id).toBe(idOf('3'));
    expect(progress('').uninstall).toEqual(['6', '7']);
  });

  it.each([
    ['open', () => undefined, ['5']],
    ['closed', () => command('device/zigbeeNet', { enable: '0' }), []],
    ['over', () => vi.advanceTimersByTime(60_000), []],
  ])('meets a late device with a window that is %s', (_, meanwhile, finish) => {
    home.site.power('5', false);
    batch();
    meanwhile();
    home.site.power('5', true);
    vi.advanceTimersByTime(5000);
    expect(progress('TP1').finish).toEqual(finish);
  });

  it('has both gateways let devices in, each for an installer of its own', () => {
    home.site.power('3', false);
    batch();
    batch({ subgatewayid: 'SG2' });
    home.site.power('3', true);
    vi.advanceTimersByTime(5000);
    expect(progress('TP1').confirm).toEqual([idOf('4'), idOf('3')]);
  });

  it('lets devices without a sign of their own in one by one, on their own gateway', () => {
    batch({ subgatewayid: 'SG2' });
    expect(progress('SG2').confirm).toEqual([]);
    command('device/add_3party', { gateway: 0, subgatewayid: 'SG2' });
    expect(progress('SG2').confirm).toEqual([idOf('6')]);
  });

  it('fails a scene with an id of the template, and makes a good one only once', () => {
    const create = (id: string) => {
      installation.create('scene', '1', { sceneName: 'Leave', action: [{ id, device: {} }] });
      vi.advanceTimersByTime(2000);
      return installation.schedule();
    };
    batch();
    expect(create('5')).toMatchObject({ sceneList: [{ status: 2 }] });
    create(idOf('5'));
    expect(create(idOf('5'))).toMatchObject({ sceneList: [{ status: 1 }] });
    expect(home.scenes).toHaveLength(1);
    expect(installation.process).toBe('scene');
  });
});
