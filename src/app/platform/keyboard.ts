import type { KeyboardInfo, KeyboardPlugin } from '@capacitor/keyboard';
import { listen, phonePlugin } from './phone';

/** The phone's own keyboard. */
const keyboard = phonePlugin<KeyboardPlugin>(
  'Keyboard',
  SIMULATED_PHONE && (() => import('./simulated/keyboard').then((m) => new m.SimulatedKeyboard())),
);

/** Each returns the operation that stops listening. The height is in CSS pixels. */
export const onKeyboardShown = (receiver: (height: number) => void) =>
  listen<KeyboardInfo>(keyboard, 'keyboardDidShow', (info) => receiver(info.keyboardHeight));
export const onKeyboardHidden = (receiver: () => void) =>
  listen(keyboard, 'keyboardDidHide', receiver);
