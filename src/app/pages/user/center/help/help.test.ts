/*
 * Checks which addresses `ownPage` lets through, and that the manuals in both sets of JSON files
 * fit the files on disk. The JSON is read while the tests are being collected, by paths relative
 * to the working directory, so they must run from the project's root.
 */
import { existsSync, readFileSync } from 'node:fs';
import { type ManualEntry, type ManualSeries, manualAt } from './manuals';
import { helpPage, noticePage, ownPage } from './web-pages';

describe('the page that shows a web page', () => {
  it.each([helpPage('VeltaPro/Switch/en.html'), noticePage('app-4.0.4.html')])('loads %s', (url) =>
    expect(ownPage(url)).toBe(url),
  );

  it.each([
    '',
    'javascript:alert(1)',
    'https://example.com/help/en.html',
    'http://localhost@example.com/help/en.html',
    'http://localhost/helper/en.html',
    'http://localhost/help/../login',
    'http://localhost/help/..%2Flogin',
    'http://localhost/cities.json',
  ])('refuses "%s"', (url) => expect(ownPage(url)).toBeUndefined());
});

describe.each(['', '_en'])('the manuals%s', (suffix) => {
  const read = (name: string) =>
    JSON.parse(readFileSync(`src/assets/json/${name}${suffix}.json`, 'utf8'));
  const series: ManualSeries[] = read('manuals');
  const locks: ManualEntry[] = read('lock');

  it('have all their pictures and web pages', () => {
    // An entry without a `url` adds no page, and only parts of type `img` name a picture.
    // Comparing the missing files with an empty list makes a failure print their names.
    const files = [...series.flatMap(({ devices }) => devices), ...locks].flatMap(
      ({ url, content }) => [
        ...(url ? [`help-site/public/${url}`] : []),
        ...content
          .flatMap((chapter) => chapter.content)
          .flatMap(({ type, text }) => (type === 'img' ? `src/manual-pictures/${text}` : [])),
      ],
    );
    expect(files.filter((file) => !existsSync(file))).toEqual([]);
  });

  it('have today’s style: `node help-site/build.mjs` puts it there', () => {
    const [built, ...parts] = [
      'help-site/public/manual.css',
      'src/theme/tokens.css',
      'help-site/manual.css',
    ].map((path) => readFileSync(path, 'utf8'));
    // Both sources must stand word for word in the built file, so a change to either fails until
    // the style is built again.
    expect(parts.filter((part) => !built.includes(part))).toEqual([]);
  });

  it('are found by their place, and are empty where there is none', () => {
    // Places are strings here and count from 0. These lines also fix the order of the entries in
    // both languages: moving one in the JSON breaks them.
    expect(manualAt(series, { seriesIndex: '3', index: '0' }).icon).toBe('Gateway');
    expect(manualAt(locks, { index: '5' }).name).toBe('K591');
    // The locks have no series, so a place with a `seriesIndex` finds nothing there; neither does
    // a series out of range with an index that is no number.
    expect(manualAt(locks, { seriesIndex: '0', index: '0' }).content).toEqual([]);
    expect(manualAt(series, { seriesIndex: '9', index: 'x' }).content).toEqual([]);
  });
});
