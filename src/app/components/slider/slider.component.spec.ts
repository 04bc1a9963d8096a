/*
 * Drives a slider inside a host page with made-up pointer events, and checks the text it shows
 * against the values it sends through `settle`. The track gets a fixed box, so that a position
 * turns into a value by plain arithmetic. `point` and `report` end with a tick, so the view is up
 * to date before the next step. The host doesn't write settled values back into `value`: what a
 * device answers has to come through `report`.
 */
import { Component, computed, signal, viewChild } from '@angular/core';
import { type ComponentFixture, TestBed } from '@angular/core/testing';
import type { Control } from '../../service/cmd/control.service';
import { SliderComponent } from './slider.component';

@Component({
  template: `
    <app-slider
      label="Brightness"
      [restMs]="restMs()"
      [value]="value()"
      [control]="control()"
      (settle)="sent.push($event)"
    />
  `,
  imports: [SliderComponent],
})
class HostPage {
  readonly slider = viewChild.required(SliderComponent);
  readonly value = signal<number | undefined>(1);
  readonly restMs = signal(0);
  readonly control = signal<Control<number | undefined> | undefined>(undefined);
  readonly sent: number[] = [];
}

describe('a slider', () => {
  let fixture: ComponentFixture<HostPage>;
  let page: HostPage;
  let track: HTMLElement;

  const shown = () => fixture.nativeElement.querySelector('.value').textContent;
  /** The middle of the knob goes from 0 at 1% to 99 at 100%. */
  const point = (type: string, x: number, pointerId = 1) => {
    track.dispatchEvent(Object.assign(new Event(type), { clientX: x, button: 0, pointerId }));
    TestBed.tick();
  };
  const report = (value: number) => {
    page.value.set(value);
    TestBed.tick();
  };

  beforeEach(() => {
    fixture = TestBed.createComponent(HostPage);
    fixture.autoDetectChanges();
    page = fixture.componentInstance;
    track = fixture.nativeElement.querySelector('.track');
    track.setPointerCapture = () => undefined;
    // The slider takes 18 off either end, so the knob's lane starts at -18 + 18 = 0 and is 135 -
    // 36 = 99 wide: one pixel for each step from 1 to 100.
    track.getBoundingClientRect = () => ({ left: -18, width: 99 + 36 }) as DOMRect;
  });

  it('goes back when its control does not take the value', () => {
    const set = vi.fn(() => false);
    page.control.set(
      Object.assign(
        computed(() => 10),
        { set, hold: vi.fn(), giveUp: vi.fn(), isQueued: signal(false) },
      ),
    );
    // The knob for 10 stands at 9, too far off to be grasped, so a mere tap brings it to the
    // finger: 1 + 60 = 61.
    point('pointerdown', 60);
    point('pointerup', 60);
    expect([shown(), set.mock.calls]).toEqual(['10%', [[61]]]);
  });

  it('tells a value once, when the finger has gone', () => {
    point('pointerdown', 60);
    point('pointermove', 70);
    point('pointermove', 79);
    expect([shown(), page.sent]).toEqual(['80%', []]);
    point('pointerup', 79);
    // The second tap starts from 80, which then counts as told already, so it sends nothing.
    point('pointerdown', 79);
    point('pointerup', 79);
    expect(page.sent).toEqual([80]);
  });

  it('follows the finger that holds it, and no other beside it', () => {
    point('pointerdown', 60);
    point('pointermove', 70);
    point('pointerdown', 10, 2);
    point('pointermove', 20, 2);
    point('pointerup', 20, 2);
    expect([shown(), page.sent]).toEqual(['71%', []]);
    point('pointerup', 79);
    expect(page.sent).toEqual([80]);
  });

  it('hears nothing under the finger, and the device afterwards', () => {
    point('pointerdown', 60);
    point('pointermove', 70);
    report(30);
    expect(shown()).toBe('71%');
    point('pointerup', 70);
    // `value` is still 30, but it hasn't changed since the release, and only a change moves the
    // knob.
    expect(shown()).toBe('71%');
    report(69);
    expect(shown()).toBe('69%');
  });

  it('tells where the finger rests, and each value once', () => {
    vi.useFakeTimers();
    page.restMs.set(200);
    point('pointerdown', 60);
    point('pointermove', 70);
    // One millisecond short of a rest: the next move starts the wait anew, so 71 is never sent.
    vi.advanceTimersByTime(199);
    point('pointermove', 79);
    vi.advanceTimersByTime(200);
    expect(page.sent).toEqual([80]);
    point('pointermove', 70);
    point('pointermove', 79);
    point('pointerup', 79);
    vi.advanceTimersByTime(200);
    expect(page.sent).toEqual([80]);
  });

  it('goes back from under the finger to what the device has', () => {
    report(50);
    point('pointerdown', 60);
    point('pointermove', 70);
    // This ends the drag as well, so the move and the release after it find nothing to act on.
    page.slider().reset();
    point('pointermove', 79);
    point('pointerup', 79);
    expect([shown(), page.sent]).toEqual(['50%', []]);
  });

  it('does not jump when it is taken hold of beside its middle', () => {
    // The finger is 12 beside the knob at 0, near enough to keep that distance: at 22 the knob
    // stands at 10, which is 11, and not 23.
    point('pointerdown', 12);
    point('pointermove', 22);
    expect(shown()).toBe('11%');
  });

  it('stays when the page is scrolled over it', () => {
    point('pointerdown', 60);
    // Six pixels are more than the slack of 4, so the knob has really gone to 67 before the cancel
    // takes it back to 1.
    point('pointermove', 66);
    point('pointercancel', 66);
    expect([shown(), page.sent]).toEqual(['1%', []]);
  });

  it('moves by keyboard', () => {
    const input = fixture.nativeElement.querySelector('input') as HTMLInputElement;
    input.value = '2';
    input.dispatchEvent(new Event('input'));
    TestBed.tick();
    expect([shown(), page.sent]).toEqual(['2%', [2]]);
  });
});
