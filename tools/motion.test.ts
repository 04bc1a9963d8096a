/*
 * Checks the stylesheets for stray or costly movement by searching their text, without compiling
 * or rendering them. The .scss files under src are read once and shared by the tests. Each test
 * gathers what breaks its rule and compares that with an empty list, so a failure names the files.
 */
import { readFileSync, readdirSync } from 'node:fs';

const sheets = readdirSync('src', { encoding: 'utf8', recursive: true })
  .filter((path) => path.endsWith('.scss'))
  .map((path) => ({ path, code: readFileSync(`src/${path}`, 'utf8') }));

// The first time in a move decides: "opacity 200ms" gives 200 and is reported, while "opacity
// var(--t) 200ms" gives NaN and passes.
it('takes the time of each movement from the tokens; a figure is only ever a wait before one', () => {
  const own = sheets.flatMap(({ path, code }) => {
    const rules = code.match(/(?<![\w-])(transition|animation)(-duration)?:[^;{}]*/g) ?? [];
    return rules
      .flatMap((rule) => rule.split(/[:,]\s/))
      .filter((move) => parseFloat(/var\(|\$|[\d.]+m?s\b/.exec(move)?.[0] ?? '') > 0)
      .map((move) => `${path} ${move.trim()}`);
  });
  expect(own).toEqual([]);
});

// "width 0.2s" is reported, but "width 0s 0.2s" passes, since it jumps once after a wait.
it('moves nothing by its size or its place, for which the page would be laid out in each frame', () => {
  const PLACE = '(all|width|height|top|right|bottom|left|inset|margin|padding|flex|gap)[\\w-]*';
  const own = sheets.flatMap(({ path, code }) => {
    const changes = code.match(/(?<![\w-])transition:[^;{}]*/g) ?? [];
    const steps = code.match(/@keyframes[^{]*\{([^{}]*\{[^{}]*\})*/g) ?? [];
    const moves = changes.flatMap((rule) => rule.split(/[:,]\s+/));
    return [
      ...moves.filter((move) => new RegExp(`^${PLACE} (?!0s )`).test(move)),
      ...steps.filter((step) => new RegExp(`[{;]\\s*${PLACE}:`).test(step)),
    ].map((move) => `${path} ${move}`);
  });
  expect(own).toEqual([]);
});

it('looks for no part of a class, for which all that stands in an element is styled anew with its classes', () => {
  const own = sheets.filter(({ code }) => /\[class\W*=/.test(code)).map(({ path }) => path);
  expect(own).toEqual([]);
});
