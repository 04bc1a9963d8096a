import { addingWay, hasLabel, labelPlace, pairingOf } from './ways';

describe('how a type is added', () => {
  it.each([
    ['BlemeshGateway', 'wifi'],
    ['TrackSocket', 'wifi'],
    ['SwitchGateway', 'wifi'],
    ['TouchPanelGateway', 'panelCode'],
    ['Gateway_COO', 'hub'],
    ['Lock', 'lock'],
    ['MODBUS', 'breaker'],
    ['curtainMotor_electrify', 'mesh'],
    ['Light_1gang', 'join'],
    ['ThirdPartyDevice', 'join'],
  ])('%s takes the way "%s" without a scan', (type, way) => {
    expect([addingWay(type), hasLabel(type)]).toEqual([way, false]);
  });

  it.each([
    ['Switch_2gang', 'normal', 'normal'],
    ['VeltaSwitch_2gang', 'normal', 'velta_normal'],
    ['VeltaFreshAir', 'normal', 'thermostat_vrf'],
    ['SceneController', 'bottom', 'all'],
    ['PIRSensorBattery', 'inside', 'normal'],
  ])('%s has its label at "%s", and pairs as "%s"', (type, place, pairing) => {
    expect([hasLabel(type), labelPlace(type), pairingOf(type)]).toEqual([true, place, pairing]);
  });
});
