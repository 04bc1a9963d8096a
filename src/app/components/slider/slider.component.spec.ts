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
  const point = async (type: string, x: number, pointerId = 1) => {
    track.dispatchEvent(Object.assign(new Event(type), { clientX: x, button: 0, pointerId }));
    await fixture.whenStable();
  };
  const report = async (value: number) => {
    page.value.set(value);
    await fixture.whenStable();
  };

  beforeEach(() => {
    fixture = TestBed.createComponent(HostPage);
    fixture.autoDetectChanges();
    page = fixture.componentInstance;
    track = fixture.nativeElement.querySelector('.track');
    track.setPointerCapture = () => undefined;
    track.getBoundingClientRect = () => ({ left: -18, width: 99 + 36 }) as DOMRect;
  });

  it('goes back when its control does not take the value', async () => {
    const set = vi.fn(() => false);
    page.control.set(
      Object.assign(
        computed(() => 10),
        { set, hold: vi.fn(), giveUp: vi.fn(), isQueued: signal(false) },
      ),
    );
    await point('pointerdown', 60);
    await point('pointerup', 60);
    expect([shown(), set.mock.calls]).toEqual(['10%', [[61]]]);
  });

  it('tells a value once, when the finger has gone', async () => {
    await point('pointerdown', 60);
    await point('pointermove', 70);
    await point('pointermove', 79);
    expect([shown(), page.sent]).toEqual(['80%', []]);
    await point('pointerup', 79);
    await point('pointerdown', 79);
    await point('pointerup', 79);
    expect(page.sent).toEqual([80]);
  });

  it('follows the finger that holds it, and no other beside it', async () => {
    await point('pointerdown', 60);
    await point('pointermove', 70);
    await point('pointerdown', 10, 2);
    await point('pointermove', 20, 2);
    await point('pointerup', 20, 2);
    expect([shown(), page.sent]).toEqual(['71%', []]);
    await point('pointerup', 79);
    expect(page.sent).toEqual([80]);
  });

  it('hears nothing under the finger, and the device afterwards', async () => {
    await point('pointerdown', 60);
    await point('pointermove', 70);
    await report(30);
    expect(shown()).toBe('71%');
    await point('pointerup', 70);
    expect(shown()).toBe('71%');
    await report(69);
    expect(shown()).toBe('69%');
  });

  it('tells where the finger rests, and each value once', async () => {
    vi.useFakeTimers();
    page.restMs.set(200);
    await point('pointerdown', 60);
    await point('pointermove', 70);
    vi.advanceTimersByTime(199);
    await point('pointermove', 79);
    vi.advanceTimersByTime(200);
    expect(page.sent).toEqual([80]);
    await point('pointermove', 70);
    await point('pointermove', 79);
    await point('pointerup', 79);
    vi.advanceTimersByTime(200);
    expect(page.sent).toEqual([80]);
  });

  it('goes back from under the finger to what the device has', async () => {
    await report(50);
    await point('pointerdown', 60);
    await point('pointermove', 70);
    page.slider().reset();
    await point('pointermove', 79);
    await point('pointerup', 79);
    expect([shown(), page.sent]).toEqual(['50%', []]);
  });

  it('does not jump when it is taken hold of beside its middle', async () => {
    await point('pointerdown', 12);
    await point('pointermove', 22);
    expect(shown()).toBe('11%');
  });

  it('stays when the page is scrolled over it', async () => {
    await point('pointerdown', 60);
    await point('pointermove', 66);
    await point('pointercancel', 66);
    expect([shown(), page.sent]).toEqual(['1%', []]);
  });

  it('moves by keyboard', async () => {
    const input = fixture.nativeElement.querySelector('input') as HTMLInputElement;
    input.value = '2';
    input.dispatchEvent(new Event('input'));
    await fixture.whenStable();
    expect([shown(), page.sent]).toEqual(['2%', [2]]);
  });
});
