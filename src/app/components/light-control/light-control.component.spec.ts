/*
 * Works the light sheet as a user would: `set` opens it, may move the temperature slider, presses
 * a button by its text and returns what `confirm` has emitted. An empty list means that nothing
 * was sent.
 */
import { TestBed } from '@angular/core/testing';
import { LightControlComponent } from './light-control.component';

describe('setting a light', () => {
  const set = async (
    temp: number | undefined,
    level: number | undefined,
    moved: number | undefined,
    button: string,
  ) => {
    const fixture = TestBed.createComponent(LightControlComponent);
    fixture.autoDetectChanges();
    const confirmed: unknown[] = [];
    fixture.componentInstance.confirm.subscribe((value) => confirmed.push(value));
    fixture.componentInstance.show(temp, level);
    await fixture.whenStable();
    const slider = document.querySelector<HTMLInputElement>('[aria-label=Temperature]')!;
    // A value set by code fires no event, so the input event is sent by hand.
    if (moved) {
      slider.value = String(moved);
      slider.dispatchEvent(new Event('input'));
    }
    const buttons = [...document.querySelectorAll<HTMLElement>('[role=dialog] button')];
    buttons.find(({ textContent }) => textContent?.trim() === button)?.click();
    await fixture.whenStable();
    expect(document.querySelector('[role=dialog]')).toBeNull();
    return confirmed;
  };

  // In the second row the missing brightness comes out as -1; in the third both values are -1, so
  // `onConfirm` closes the sheet without emitting.
  it.each([
    ['as it was', 1, 1, undefined, 'Confirm', [{ lightTemp: 1, lightLevel: 1 }]],
    ['without a brightness', 10, undefined, 40, 'Confirm', [{ lightTemp: 40, lightLevel: -1 }]],
    ['without any value', undefined, undefined, undefined, 'Confirm', []],
    ['not at all', 10, 10, 40, 'Cancel', []],
  ])('sets it %s', async (_, temp, level, moved, button, expected) => {
    expect(await set(temp, level, moved, button)).toEqual(expected);
  });
});
