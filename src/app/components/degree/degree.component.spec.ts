/*
 * Checks that the unit stands between the degrees and the rounded tenth, so that 21.299999 gives
 * 21℃.3, and that 0 shows the word for unknown.
 */
import { TestBed } from '@angular/core/testing';
import { DegreeComponent } from './degree.component';

it.each([
  [24, '24℃.0'],
  [23.9, '23℃.9'],
  [21.299999, '21℃.3'],
  [-0.5, '-0℃.5'],
  [0, 'Unknown'],
])('shows %d degrees as "%s"', (value, expected) => {
  const fixture = TestBed.createComponent(DegreeComponent);
  fixture.componentRef.setInput('value', value);
  fixture.componentRef.setInput('unknown', 'Unknown');
  fixture.detectChanges();
  expect((fixture.nativeElement as HTMLElement).textContent.trim()).toBe(expected);
});
