/*
 * Checks which page a tap on a card opens and what that page is told. The expected values were
 * chosen per device type, since both the panel and the extra parameters hang on the type, and for
 * some types on the channel as well.
 */
import type { Equipment } from '../../../service/model/device';
import { cardPage } from './card-page';

describe('a tap on a card', () => {
  // The caller stays the same, so the cases differ by the card alone.
  const open = (type: string, more: Partial<Equipment> = {}) =>
    cardPage(
      { id: 'd1', type: type as Equipment['type'], ...more },
      { from: '/myHome', roomId: '7' },
    );

  // The channel comes from three places. A card's own index is kept, as with the dimmer's 2; a
  // light without one, such as the group, gets 1; a curtain motor gets 1 from the extras. For the
  // switch gateway, index 2 means a light and opens a switch panel, while 0 is the gateway itself
  // and opens the detail page.
  it.each<[string, Partial<Equipment>, string, object]>([
    [
      'VeltaAirCondition',
      {},
      '/device/air-conditioner',
      { deviceId: 'd1', roomId: '7', from: '/myHome' },
    ],
    ['FallDetector', {}, '/device/pir-sensor', {}],
    ['VeltaSocket_2gang', { switchIndex: 2 }, '/device/socket', { switchIndex: 2 }],
    ['CurtainMotorAuxSwitch_2gang', { switchIndex: 2 }, '/device/curtain', { switchIndex: 2 }],
    ['curtainMotor_battery', {}, '/device/curtain', { switchIndex: 1 }],
    ['Dimmer_Switch_2gang', { switchIndex: 2 }, '/device/light', { switchIndex: 2 }],
    ['group', {}, '/device/light', { switchIndex: 1 }],
    [
      'a_c',
      { irDeviceId: 'hub', brandName: 'Gree' },
      '/device/air-conditioner-infrared',
      { irDeviceId: 'hub', brandName: 'Gree', isTestRC: false },
    ],
    ['Lock_K241NP_K251P_K265P', {}, '/device/lock', {}],
    ['SwitchGateway', { switchIndex: 2 }, '/device/switch-1gang', { switchIndex: 2 }],
    [
      'SwitchGateway',
      { switchIndex: 0 },
      '/manage/equip/detail',
      { id: 'd1', isTouchPanelScreen: true },
    ],
    ['SosSensor', {}, '/manage/equip/detail', { id: 'd1' }],
    [
      'Dimmer_Switch_Scene_1gang',
      {},
      '/device/remote-controller',
      { virtual_type: 'Dimmer_Switch_Scene_1gang' },
    ],
    ['VeltaSceneSwitch_4gang', {}, '/device/remote-controller', {}],
    ['BlemeshFreeLocationSwitch_1gang', {}, '/device/blefree-switch', {}],
    ['BlemeshSwitch_3gang', { switchIndex: 3 }, '/device/switch-1gang', { switchIndex: 3 }],
    ['Lock_K251H_K251P', {}, '/device/lock', { deviceId: 'd1' }],
    ['auxSwitch_1gang', {}, '/manage/equip/detail', { id: 'd1' }],
    ['Switch_4gang', { switchIndex: 4 }, '/device/switch-1gang', { switchIndex: 4 }],
    ['AuxiliarySwitch_2gang', {}, '/device/auxiliary-switch', {}],
  ])('of type %s %o opens %s', (type, more, url, params) => {
    // Only the named parameters are compared, so a row may leave out the rest, such as the address
    // the tap came from.
    expect(open(type, more)).toMatchObject({ url, params });
  });

  it.each(['Socket_2gang', 'ThermostatMulti', 'Kettle'])(
    'of type %s, which has no panel, opens the detail page',
    (type) =>
      expect(open(type)).toMatchObject({ url: '/manage/equip/detail', params: { id: 'd1' } }),
  );

  it.each([
    ['curtainMotor_battery', false],
    ['ThirdPartyDevice', false],
    ['TouchPanelGateway', true],
  ])('of type %s covers the screen even in two panes: %s', (type, covers) => {
    // The flag may be missing or undefined as well as false; all three mean that the page doesn't
    // cover the screen.
    expect(!!open(type).coversScreen).toBe(covers);
  });
});
