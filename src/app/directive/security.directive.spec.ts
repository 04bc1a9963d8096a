/*
 * Tests the cleaning of a text field that is bound with `ngModel`. Most checks compare the field's
 * text with the form's name, since the cleaning has to happen before the binding reads the field.
 * Text goes in either whole, like a paste, or character by character, and the two differ because
 * each input loses at most one tag and one character.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { FormsModule } from '@angular/forms';
import { SecurityDirective } from './security.directive';

@Component({
  template: '<input [appSecurity]="kind" [(ngModel)]="name" />',
  imports: [FormsModule, SecurityDirective],
})
class FormComponent {
  kind = 'device_name';
  name = '';
}

describe('a cleaned text field', () => {
  let form: FormComponent;
  let field: HTMLInputElement;

  const start = async (kind = 'device_name') => {
    const fixture = TestBed.createComponent(FormComponent);
    form = fixture.componentInstance;
    form.kind = kind;
    fixture.detectChanges();
    // `ngModel` writes its first value asynchronously; without the wait it could overwrite what
    // the test inserts.
    await fixture.whenStable();
    field = (fixture.nativeElement as HTMLElement).querySelector('input')!;
  };
  const insert = (text: string) => {
    field.setRangeText(text, field.selectionStart!, field.selectionEnd!, 'end');
    field.dispatchEvent(new Event('input', { bubbles: true }));
  };
  // Spreading goes by code points, so an emoji arrives in one piece.
  const type = (text: string) => [...text].forEach(insert);

  // In the first row 18 letters and "<b>" make 21 characters, but the tag goes before the length
  // is checked, so all 18 letters stay. Blanks at the end don't count towards the 20, and ten
  // Chinese characters already fill the limit.
  it.each([
    ['a tag that is typed', 'device_name', 'abcdefghijklmnopqr', '<b>', 'abcdefghijklmnopqr'],
    ['no comparison', 'device_name', '', 'a < b', 'a < b'],
    ['a 21st character', 'device_name', 'abcdefghijklmnopqrst', 'u', 'abcdefghijklmnopqrst'],
    ['no blanks around', 'device_name', 'abcdefghijklmnopqrst', '  ', 'abcdefghijklmnopqrst  '],
    [
      'an 11th Chinese character',
      'device_name',
      '客厅主灯卧室走廊阳台',
      '门',
      '客厅主灯卧室走廊阳台',
    ],
    ['a whole emoji', 'device_name', 'abcdefghijklmnopqr', '🙂', 'abcdefghijklmnopqr'],
    ['nothing without a limit', '', 'abcdefghijklmnopqrst', 'uvw', 'abcdefghijklmnopqrstuvw'],
  ])('loses %s', async (_, kind, before, typed, after) => {
    await start(kind);
    insert(before);
    type(typed);
    expect([field.value, form.name]).toEqual([after, after]);
  });

  // The second insert first loses "</i>", which leaves 23 characters, and then only the "t" at the
  // end: 22 remain, still above the limit.
  it('loses one tag and one character at a time', async () => {
    await start();
    insert('<i>one</i>');
    expect(form.name).toBe('one</i>');
    insert('abcdefghijklmnopqrst');
    expect(form.name).toBe('oneabcdefghijklmnopqrs');
  });

  it('keeps the caret where the user types', async () => {
    await start();
    insert('abcdefghijklmnopqrst');
    field.setSelectionRange(2, 2);
    type('X');
    expect([field.value, field.selectionStart]).toEqual(['abXcdefghijklmnopqrs', 3]);
  });

  // Twelve characters stay untouched while composing; the end takes off one, so eleven are left in
  // both the field and the form.
  it('waits until an input method has put the text together', async () => {
    await start();
    field.dispatchEvent(new Event('compositionstart'));
    insert('客厅主灯卧室走廊阳台大门');
    expect(field.value).toBe('客厅主灯卧室走廊阳台大门');
    field.dispatchEvent(new Event('compositionend'));
    expect([field.value, form.name]).toEqual(Array(2).fill('客厅主灯卧室走廊阳台大'));
  });
});
