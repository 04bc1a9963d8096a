/*
 * Puts tables of typed text, versions and times to CommonService and compares the answers. The
 * name field's handlers are driven by events on an input element instead. Two things carry over
 * between calls within a test: the language chosen in TextService, and the flag that a character
 * is being composed.
 */
import { TestBed } from '@angular/core/testing';
import { CommonService } from './common.service';
import { TextService } from './text.service';

const common = () => TestBed.inject(CommonService);

// Six characters with a Latin letter and a digit are enough, and others may stand among them; five
// 密 and a 1 lack the letter.
it.each([
  [undefined, undefined],
  ['', undefined],
  ['ab1', 'minimum_length'],
  ['abcdefg', 'password_format_incorrect'],
  ['1234567', 'password_format_incorrect'],
  ['密密密密密1', 'password_format_incorrect'],
  [`a1${'!'.repeat(24)}`, 'password_format_incorrect'],
  ['abc123', ''],
  ['# a1 密码', ''],
])('judges the password %j: %j', (password, verdict) => {
  expect(common().validatePassword(password)).toBe(verdict);
});

// At the limit of 20, 灯 counts 2 (11 make 22) and 💡 counts 4 (6 make 24). Spaces around the name
// don't count.
it.each([
  ['a'.repeat(20), 'device_name', true],
  ['a'.repeat(21), 'device_name', false],
  [`  ${'a'.repeat(20)}  `, 'device_name', true],
  ['灯'.repeat(10), 'device_name', true],
  ['灯'.repeat(11), 'device_name', false],
  ['💡'.repeat(5), 'device_name', true],
  ['💡'.repeat(6), 'device_name', false],
  ['a'.repeat(40), 'template_name', true],
  ['a'.repeat(99), 'lightScene_name', true],
])('measures the name %j as a %s: %s', (name, kind, legal) => {
  expect(common().nameLengthLegal(name, kind)).toBe(legal);
});

it.each([
  ['en', 'my  lamp #1', 'my lamp 1', true],
  ['en', 'my lamp', 'my lamp', false],
  ['en', 'A.C. 2!', 'A.C. 2', true],
  ['en', 'Thermostat(A/C)1', 'Thermostat(A/C)1', false],
  ['zh', '客厅 lamp-1', '客厅lamp1', true],
  ['zh', '客厅1', '客厅1', false],
] as const)('cleans a name in %s: %j', async (language, name, cleaned, special) => {
  // The language must be in use first: cleaning reads it from TextService at each call.
  await TestBed.inject(TextService).use(language);
  const service = common();
  expect(service.afterCurrentLangReg(name)).toBe(cleaned);
  // Asked twice, because a regular expression with the "g" flag can keep its position from one
  // call to the next.
  expect([service.isHasSpecialChar(name), service.isHasSpecialChar(name)]).toEqual([
    special,
    special,
  ]);
});

describe('a name field', () => {
  const type = (field: HTMLInputElement, value: string, event: Event) => {
    field.value = value;
    field.dispatchEvent(event);
  };
  const typed = (data: string | null) => new InputEvent('input', { data, bubbles: true });

  it('is cleaned while the user types, but not while a character is composed', () => {
    const service = common();
    const field = document.createElement('input');
    const heard: string[] = [];
    field.addEventListener('input', (event) => service.inputCharEvent(event));
    // Must be added after the cleaner: listeners run in order, so the first value heard is already
    // clean.
    field.addEventListener('input', () => heard.push(field.value));

    type(field, 'lamp#', typed('#'));
    expect(field.value).toBe('lamp');
    expect(heard.at(0)).toBe('lamp');

    service.onCompositionStart();
    type(field, "lamp d'eng", typed("d'eng"));
    expect(field.value).toBe("lamp d'eng");
    // Only the "input" that the cleaning itself sends can tell the other listener of this change.
    field.addEventListener('compositionend', (event) => service.onCompositionend(event));
    type(field, 'lamp灯,', new CompositionEvent('compositionend'));
    expect(field.value).toBe('lamp灯');
    expect(heard.at(-1)).toBe('lamp灯');
  });
});

// Parts compare as numbers, so 10 beats 3; without three numeric parts on both sides the answer is
// no.
it.each([
  ['1.2.3', '1.2.10', true],
  ['1.2.3', '1.2.3', false],
  ['1.2', '1.3.0', false],
  ['1.2.3', '2.0', false],
  ['1.2.3', 'a.b.c', false],
])('from %s, version %s is newer: %s', (current, target, newer) => {
  expect(common().isVersionBiger(current, target)).toBe(newer);
});

it('offers the next whole hours of the clock of UTC+8', () => {
  // This is 23:20:30 in UTC+8, so the next whole hour is midnight of March 2, written in the UTC
  // fields.
  vi.useFakeTimers({ now: new Date('2026-03-01T15:20:30Z') });
  expect(
    common()
      .getNextHourlyTimes(2)
      .map((time) => time.toISOString()),
  ).toEqual(['2026-03-02T00:00:00.000Z', '2026-03-02T01:00:00.000Z']);
});
