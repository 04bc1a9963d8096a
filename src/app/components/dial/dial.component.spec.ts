/*
 * Turns a dial with made-up pointer events and checks what it emits once the finger is lifted.
 * Angles are clockwise from the top, and the track begins 135 degrees before it: a tap at 90 lies
 * at 225 of 270, which is 22.5 above 10, so 32.5.
 */
import { TestBed } from '@angular/core/testing';
import { DialComponent } from './dial.component';

/** From 10 to 37, so that a degree is ten degrees of arc; 23.5 stands at the top. */
it.each([
  ['goes where the track is tapped', [90], [32.5]],
  ['does not jump when the knob is held beside its middle', [9], []],
  ['turns by the way that the finger makes', [9, 29], [25.5]],
  ['stays at its end when the finger crosses the gap', [0, 90, 170, 230], [37]],
  ['takes no touch in the gap', [180], []],
])('a dial %s', (_, angles, expected) => {
  const fixture = TestBed.createComponent(DialComponent);
  const inputs = { label: 'Temperature', min: 10, max: 37, value: 23.5 };
  for (const [name, value] of Object.entries(inputs)) fixture.componentRef.setInput(name, value);
  fixture.detectChanges();
  const settled: number[] = [];
  fixture.componentInstance.settle.subscribe((value) => settled.push(value));
  const grip = (fixture.nativeElement as HTMLElement).querySelector('.grip')!;
  grip.setPointerCapture = () => undefined;
  // Puts the dial's middle at 0, 0, so the points below need no offset.
  grip.getBoundingClientRect = () => ({ left: -1000, top: -1000, width: 2000 }) as DOMRect;
  const point = (type: string, fromTop: number) => {
    const turn = (fromTop * Math.PI) / 180;
    const at = { clientX: 900 * Math.sin(turn), clientY: -900 * Math.cos(turn) };
    grip.dispatchEvent(new PointerEvent(type, { ...at, pointerId: 1 }));
  };

  angles.forEach((angle, place) => point(place ? 'pointermove' : 'pointerdown', angle));
  // Only ends the turn; its position is not read.
  point('pointerup', angles.at(-1)!);
  expect(settled).toEqual(expected);
});
