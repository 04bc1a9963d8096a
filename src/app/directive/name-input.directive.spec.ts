/*
 * Tests the name field together with the element that shows its error, by sending it the events a
 * browser would send. The form under test has two fields, so that one can be typed in while the
 * other is composing. Each step renders at once, so the checks see the signals, the field's text
 * and the error in the same state.
 */
import { Component, signal } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import { NameErrorComponent } from '../components/name-error/name-error.component';
import { TextService } from '../service/text.service';
import type { NameKind } from '../utils/input-rules';
import { NameInputDirective } from './name-input.directive';

@Component({
  template: `
    <input #field="nameInput" [appNameInput]="kind()" [(value)]="name" [fault]="fault()" />
    <p [appNameError]="field"></p>
    <input appNameInput="room_name" />
  `,
  imports: [NameErrorComponent, NameInputDirective],
})
class FormComponent {
  readonly kind = signal<NameKind>('device_name');
  readonly name = signal('Lamp');
  readonly fault = signal('');
}

describe('a field for a name', () => {
  let fixture: ComponentFixture<FormComponent>;
  let form: FormComponent;
  let field: HTMLInputElement;
  let other: HTMLInputElement;

  beforeEach(async () => {
    await TestBed.inject(TextService).use('en');
    fixture = TestBed.createComponent(FormComponent);
    form = fixture.componentInstance;
    // Only in the document can the field take the focus, and `getElementById` find the error.
    document.body.append(fixture.nativeElement);
    fixture.detectChanges();
    [field, other] = fixture.nativeElement.querySelectorAll('input');
  });

  const send = (event: Event, to = field) => {
    to.dispatchEvent(event);
    fixture.detectChanges();
  };
  // Puts the text in at the caret as typing does. The `data` matters: without it the directive
  // checks the text but takes nothing out.
  const insert = (data: string) => {
    field.setRangeText(data, field.selectionStart!, field.selectionEnd!, 'end');
    send(new InputEvent('input', { data, bubbles: true }));
  };
  /** As a screen reader finds it. */
  const error = () => {
    const id = field.getAttribute('aria-describedby');
    // Both attributes have to come and go together: without an id this expects null, with one
    // 'true'.
    expect(field.getAttribute('aria-invalid')).toBe(id && 'true');
    return id && document.getElementById(id)!.textContent;
  };

  // With the caret at 2, '#' makes "La#mp" for a moment; what stands before the caret is cleaned
  // to "La", so the caret goes back to 2.
  it('takes out what no such name has, says so, and leaves the caret', () => {
    field.setSelectionRange(2, 2);
    insert('#');
    expect([form.name(), field.value, field.selectionStart]).toEqual(['Lamp', 'Lamp', 2]);
    expect(error()).toBe('The name must not contain special characters');
    insert('i');
    expect([form.name(), error()]).toEqual(['Laimp', null]);
  });

  // The first kind loses the full stop and one blank and ends at 20 characters, the second keeps
  // both and ends at 20 too, the third loses them but keeps all 24.
  it.each<[NameKind, string, string]>([
    ['device_name', '1.  abcdefghijklmnopqrstuv', '1 abcdefghijklmnopqr'],
    ['home_name', '1.  abcdefghijklmnopqrstuv', '1.  abcdefghijklmnop'],
    ['lightScene_name', '1.  abcdefghijklmnopqrstuv', '1 abcdefghijklmnopqrstuv'],
  ])('keeps to the rules of a %s', (kind, typed, name) => {
    form.kind.set(kind);
    form.name.set('');
    fixture.detectChanges();
    // One character at a time, because the length check takes off just one for each input.
    [...typed].forEach(insert);
    expect(form.name()).toBe(name);
  });

  // Until `compositionend` the text reaches the form uncleaned, and Enter is passed over. Each
  // field has its own composing state, so input in the other one must not end it.
  it('leaves a text alone that is being put together, whatever happens in another field', () => {
    field.value = '';
    send(new CompositionEvent('compositionstart'));
    insert("d'eng");
    send(new InputEvent('input', { data: 'a', bubbles: true }), other);
    send(new KeyboardEvent('keydown', { key: 'Enter' }));
    expect([form.name(), field.value, error()]).toEqual(["d'eng", "d'eng", null]);
    field.value = '灯,';
    send(new CompositionEvent('compositionend', { data: '灯,' }));
    expect([form.name(), field.value]).toEqual(['灯', '灯']);
    field.focus();
    // Comes after the composition has ended, so only the key code tells that it belongs to it; the
    // field must keep the focus.
    send(new KeyboardEvent('keydown', { key: 'Enter', keyCode: 229 }));
    expect(document.activeElement).toBe(field);
  });

  // The fault is given as a key and read back as its English text.
  it('says what its page finds wrong', () => {
    form.fault.set('device.duplicate_msg');
    fixture.detectChanges();
    expect(error()).toBe('Duplicate name in this room');
  });
});
