import { DEVICE_TYPES } from './device-types';
import { typeToRoute } from './panel-routes';

it('opens the panels of 72 types, and nothing for other words of a link', () => {
  expect(DEVICE_TYPES.filter(typeToRoute)).toHaveLength(72);
  expect(typeToRoute('VeltaSwitch_2gang')).toBe('device/switch-1gang');
  expect(typeToRoute('Lock_K481')).toBeUndefined();
  expect(typeToRoute('constructor')).toBeUndefined();
});
