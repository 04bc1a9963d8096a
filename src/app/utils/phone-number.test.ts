/*
 * Takes typed text through extraction first, then grouping and the validity check on its digits.
 */
import { groupDigits, isPhoneNumber, phoneDigits } from './phone-number';

describe('a phone number', () => {
  it.each([
    ['13800138000', '138 0013 8000', true],
    ['+86 138-0013-8000', '138 0013 8000', true],
    ['138001380001234', '138 0013 8000', true],
    ['1380a', '138 0', false],
    ['12800138000', '128 0013 8000', false],
    ['86', '86', false],
    ['', '', false],
  ])('%j is shown as %j', (typed, shown, valid) => {
    // Fifteen digits are cut to eleven; a lone 86 stays, since the prefix goes only from longer
    // input.
    const digits = phoneDigits(typed);
    expect(groupDigits(digits)).toBe(shown);
    expect(isPhoneNumber(digits)).toBe(valid);
  });
});
