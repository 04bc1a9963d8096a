/*
 * Emits keyboard events on a simulated Android phone and iPhone, and checks the room left free,
 * the visible signal and the scrolling to the focused field.
 */
import { TestBed } from '@angular/core/testing';
import { simulatedPhone } from '../platform/simulated/phone';
import { PhoneKeyboardService } from './phone-keyboard.service';

it.each([
  ['android', '300px'],
  ['ios', ''],
] as const)('the app on %s leaves %j free for the keyboard', async (kind, room) => {
  vi.spyOn(console, 'log').mockImplementation(() => undefined);
  const phone = simulatedPhone();
  phone.kind = kind;
  const keyboard = TestBed.inject(PhoneKeyboardService);
  keyboard.listen();
  await vi.dynamicImportSettled();
  const field = document.body.appendChild(document.createElement('input'));
  const scroll = (field.scrollIntoView = vi.fn());
  field.focus();
  const free = () => document.documentElement.style.getPropertyValue('--phone-keyboard');

  phone.emit('keyboardDidShow', { keyboardHeight: 300 });
  expect([free(), keyboard.visible()]).toEqual([room, true]);
  // The scroll comes 200 ms after the event, so it has to be waited for.
  await vi.waitFor(() => expect(scroll).toHaveBeenCalled());
  phone.emit('keyboardDidHide');
  expect([free() || '0px', keyboard.visible()]).toEqual(['0px', false]);
  field.remove();
  // The root element outlives a case: the 0px left by Android would break the empty value expected
  // on iOS.
  document.documentElement.removeAttribute('style');
});
