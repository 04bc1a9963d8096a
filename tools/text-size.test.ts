/*
 * Searches the source under src for text sizes in pixels, and lists each find with its path.
 */
import { readFileSync, readdirSync } from 'node:fs';

it('measures all text in points, which grow with the phone’s text size', () => {
  const fixed = readdirSync('src', { encoding: 'utf8', recursive: true })
    .filter((path) => /(?<!\.spec)\.(scss|ts|html)$/.test(path))
    .flatMap((path) => {
      const code = readFileSync(`src/${path}`, 'utf8');
      // A px followed by ` * var(--unscaled)` or `) * ` is let through.
      const sizes =
        code.match(
          /(?<![\w-])(?:font|font-size|line-height):[^;{}]*?\dpx(?! \* var\(--unscaled\)|\) \* )/g,
        ) ?? [];
      return sizes.map((size) => `${path} ${size}`);
    });
  expect(fixed).toEqual([]);
});
