/*
 * Turns small cloud reports into the model with firmwareReport and compares the forced upgrades
 * found in them with what the home should be shown. Several cases share the reports of a hub, a
 * socket and a lock. The stub home decides which gateways are alive, which sub-gateways are held
 * and what type a lock has.
 */
import { firmwareReport } from '../model/firmware';
import { type UpgradedHome, forcedUpgrades } from './forced-upgrades';

const home: UpgradedHome = {
  isGatewayAlive: () => true,
  hasSubGateway: (id) => id === 'sub1',
  typeOf: (id) => (id === 'lock1' ? 'Lock_K241' : undefined),
};
const forced = (type: string, notes?: string) => ({
  type,
  forceUpgrade: true,
  noticeContent: notes && { en: notes },
});
const list = (reports: object[], { alive = true, language = 'en' as 'en' | 'zh' } = {}) =>
  forcedUpgrades(reports.map(firmwareReport), { ...home, isGatewayAlive: () => alive }, language);

describe('the firmware that a home must take', () => {
  // sub1 stands in both maps yet becomes one item; stray is left out because the home doesn't hold
  // it, and dev2 because it isn't forced.
  const hub = {
    serialNo: 'gw1',
    gateway: forced('Gateway'),
    subgateway: { sub1: forced('SubGateway_COO') },
    devices: {
      sub1: forced('SubGateway_COO', 'radio'),
      stray: forced('SubGateway_COO'),
      dev1: forced('Switch_1gang'),
      dev2: { type: 'Switch_1gang', latestVersion: '2' },
    },
  };
  const socket = {
    serialNo: 'ss1',
    gateway: forced('BlemeshGateway', 'a\nb'),
    devices: { ss1: forced('BlemeshGateway', 'c') },
  };
  const lock = {
    serialNo: 'lock1',
    smartLock: { Lock_WIFI: forced('Lock_WIFI', 'wifi'), Lock_MCU: forced('Lock_MCU', 'mcu') },
  };
  const entry = (id: string, type: string) => expect.objectContaining({ id, type });

  it('lists gateways, sub-gateways and devices in the cloud’s order, and locks last', () => {
    expect(list([lock, hub, socket])).toEqual([
      entry('gw1', 'Gateway'),
      entry('sub1', 'SubGateway'),
      entry('dev1', 'Switch_1gang'),
      entry('ss1', 'BlemeshGateway'),
      entry('lock1', 'Lock_K241'),
    ]);
  });

  // Gateway and device ss1 share an id, so "c" is appended to the lines "a" and "b" of the same
  // item. The lock's notes come MCU first, although its report names Lock_WIFI first.
  it('gathers the notes of what belongs together', () => {
    expect(list([socket, lock]).map(({ info }) => info)).toEqual([
      ['a', 'b', 'c'],
      ['mcu', 'wifi'],
    ]);
  });

  // Sockets and locks are listed without asking whether a gateway is alive.
  it('is silent about the hub’s devices while that is offline', () => {
    expect(list([hub, socket, lock], { alive: false })).toEqual([
      entry('ss1', 'BlemeshGateway'),
      entry('lock1', 'Lock_K241'),
    ]);
  });

  it.each([
    ['TouchPanelGateway', 'TouchPanelGateway'],
    ['SwitchGateway', 'SwitchGateway'],
    ['HalvoGateway_KQ4', 'Gateway'],
  ])('shows a %s as %s', (type, shown) => {
    expect(list([{ serialNo: 'gw2', gateway: forced(type) }])).toEqual([entry('gw2', shown)]);
  });

  // Notes are gathered from Lock_MCU and Lock_WIFI alone, and a lock without notes makes no item.
  it('leaves out locks of which only the video module is forced', () => {
    const smartLock = { Lock_STREAM: forced('Lock_STREAM') };
    expect(list([{ serialNo: 'lock2', smartLock }])).toEqual([]);
  });

  // A key matches when it contains the language: zh and zh_cn both do, and the later one wins. The
  // default text is split at its line break, which leaves a space before the second line.
  it.each([
    ['the last text of the language', { zh: '一', en: 'x', zh_cn: '二' }, ['二']],
    ['its own words when there is none', { en: 'x' }, ['1、bug fix；', ' 2、系统优化']],
  ])('takes %s', (_, noticeContent, info) => {
    const gateway = { ...forced('Gateway'), noticeContent };
    expect(list([{ serialNo: 'gw1', gateway }], { language: 'zh' })[0].info).toEqual(info);
  });
});
