/**
 * Wall switches and sockets, which differ by how many keys and holes they have: the icon family has
 * one picture for all of them. Drawn on its grid of 24, outlines clockwise, holes the other way.
 */
export const PLATE =
  'M5 3H19A2 2 0 0 1 21 5V19A2 2 0 0 1 19 21H5A2 2 0 0 1 3 19V5A2 2 0 0 1 5 3M5 5V19H19V5Z';

const box = (x: number, y: number, width: number, height: number) =>
  `M${x} ${y}h${width}v${height}h${-width}Z`;

const dot = (x: number, y: number, radius: number) =>
  `M${x - radius} ${y}a${radius} ${radius} 0 0 1 ${2 * radius} 0a${radius} ${radius} 0 0 1 ${-2 * radius} 0Z`;

const arrows = (x: number) => `M${x - 2} 11l2 -4l2 4ZM${x - 2} 13l2 4l2 -4Z`;

const slider = (x: number) => box(x - 0.5, 7, 1, 10) + box(x - 1.75, 9, 3.5, 2.5);

const columns = (count: number) => [[12], [9, 15], [8, 12, 16]][count - 1];

const each = (places: number[], draw: (place: number) => string) =>
  PLATE + places.map(draw).join('');

const rocker = (x: number, gangs: number) =>
  box(x - (gangs === 3 ? 1.25 : 2), 7, gangs === 3 ? 2.5 : 4, 10);

/** The keys one by one from the left, without their plate. */
export const plateKeys = (kind: 'switch' | 'curtain', gangs: number): string[] =>
  (columns(gangs) ?? []).map((x) => (kind === 'curtain' ? arrows(x) : rocker(x, gangs)));

/** Rockers side by side. */
export const switchPlate = (gangs: 1 | 2 | 3) => each(columns(gangs), (x) => rocker(x, gangs));

export const dimmerPlate = (gangs: 1 | 2) => each(columns(gangs), slider);

export const curtainPlate = (gangs: 1 | 2) => each(columns(gangs), arrows);

/** Round keys in two columns. */
export const scenePlate = (keys: 2 | 4 | 6) => {
  const rows = { 2: [12], 4: [9.25, 14.75], 6: [8, 12, 16] }[keys];
  return each(
    rows,
    (y) => dot(9, y, keys === 6 ? 1.4 : 1.75) + dot(15, y, keys === 6 ? 1.4 : 1.75),
  );
};

const threePins = (y: number) =>
  `${box(11, y, 2, 3)}M8 ${y + 4.25}l1.8 1l-1.5 2.6l-1.8 -1ZM16 ${y + 4.25}l1.5 2.6l-1.8 1l-1.5 -2.6Z`;

const twoPins = box(8, 6.5, 2, 3) + box(14, 6.5, 2, 3);

export const threePinSocket = PLATE + threePins(8);
export const fivePinSocket = PLATE + twoPins + threePins(10);
export const usbSocket = PLATE + threePins(6) + box(7.5, 15, 3.5, 2) + box(13, 15, 3.5, 2);
