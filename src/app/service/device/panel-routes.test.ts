import { typeToRoute } from './panel-routes';

it('opens the panel of a type, and nothing for other words of a link', () => {
  expect(typeToRoute('VeltaSwitch_2gang')).toBe('device/switch-1gang');
  expect(typeToRoute('Dimmer_Switch_1gang')).toBe('device/light');
  expect(typeToRoute('PLC_CurtainMotor')).toBeUndefined();
  expect(typeToRoute('constructor')).toBeUndefined();
});
