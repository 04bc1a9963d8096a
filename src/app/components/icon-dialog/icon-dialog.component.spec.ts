/*
 * Opens the icon dialog for each type and checks that the buttons' labels are all different and
 * readable.
 */
import { TestBed } from '@angular/core/testing';
import { IconDialogComponent } from './icon-dialog.component';

describe('the choice of an icon', () => {
  it.each([
    ['device', 49],
    ['scene', 15],
  ])('calls each one for a %s by words of its own', (type, count) => {
    const fixture = TestBed.createComponent(IconDialogComponent);
    fixture.componentRef.setInput('type', type);
    fixture.componentInstance.show();
    fixture.detectChanges();
    const names = [...document.querySelectorAll('.icons button')].map((button) =>
      button.getAttribute('aria-label'),
    );
    // The set drops repeated labels, so two icons with the same words would make the count too
    // small.
    expect(new Set(names).size).toBe(count);
    // A dot, underscore or hyphen hints at a raw key instead of words.
    expect(names.filter((name) => /[._-]/.test(name!))).toEqual([]);
  });
});
