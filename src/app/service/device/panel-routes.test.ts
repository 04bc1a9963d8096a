import { typeToRoute } from './panel-routes';

it('opens the panel of a type, and nothing for other words of a link', () => {
  expect(typeToRoute('VeltaSwitch_2gang')).toBe('device/switch-1gang');
  expect(typeToRoute('Lock_K481')).toBeUndefined();
  expect(typeToRoute('constructor')).toBeUndefined();
});
