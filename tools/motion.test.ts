import { readFileSync, readdirSync } from 'node:fs';

it('takes the time of each movement from the tokens; a figure is only ever a wait before one', () => {
  const own = readdirSync('src', { encoding: 'utf8', recursive: true })
    .filter((path) => path.endsWith('.scss'))
    .flatMap((path) => {
      const code = readFileSync(`src/${path}`, 'utf8');
      const rules = code.match(/(?<![\w-])(transition|animation)(-duration)?:[^;{}]*/g) ?? [];
      return rules
        .flatMap((rule) => rule.split(/[:,]\s/))
        .filter((move) => /^[1-9.]/.test(/var\(|\$|[\d.]+m?s\b/.exec(move)?.[0] ?? ''))
        .map((move) => `${path} ${move.trim()}`);
    });
  expect(own).toEqual([]);
});
