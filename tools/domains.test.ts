/*
 * Holds the table in the document's first `##` chapter against what the repository contains. The
 * backticked names of a column become patterns, which are compared with folders, text keys or
 * journey files. A name that matches nothing fails, and so does an entry that no name covers,
 * except among the texts.
 */
import { readFileSync, readdirSync } from 'node:fs';
import en from '../src/assets/i18n/en.json';

// The table of docs/architecture.md that tells where what lies.

const chapter = readFileSync('docs/architecture.md', 'utf8').split(/^## /m)[1]!;
/**
 * The first two lines are the heading and the rule below it. The outer bars are already cut off,
 * so index 0 is the first cell.
 */
const rows = [...chapter.matchAll(/^\|(.*)\|$/gm)].slice(2).map(([, row]) => row!.split('|'));
const cell = (column: number) =>
  rows.flatMap((row) => [...row[column]!.matchAll(/`([^`]+)`/g)].map(([, name]) => name!));

const foldersIn = (path: string): string[] =>
  readdirSync(`src/app/${path}`, { withFileTypes: true })
    .filter((entry) => entry.isDirectory())
    .map(({ name }) => name);
/** These two hold the pages of all kinds of devices, so their folders are listed one by one. */
const SPLIT = ['manage', 'panel'];
const pages = foldersIn('pages').flatMap((folder) =>
  SPLIT.includes(folder)
    ? foldersIn(`pages/${folder}`).map((inner) => `${folder}/${inner}`)
    : folder,
);
const journeys = readdirSync('e2e').flatMap((file) => /(.+)\.journey\.ts/.exec(file)?.[1] ?? []);

it.each<[string, number, string[]]>([
  ['pages', 1, [...pages, 'device/infrared']],
  ['services', 2, foldersIn('service')],
  ['texts', 3, Object.keys(en)],
  ['journeys', 4, journeys],
])('the table of the house has the %s that there are', (what, column, there) => {
  const patterns = cell(column).map((name) => new RegExp(`^${name.replaceAll('*', '[^/]*')}$`));
  const isMissing = patterns.filter((pattern) => !there.some((name) => pattern.test(name)));
  expect(isMissing, `in "Where what lies" of docs/architecture.md, but not there`).toEqual([]);
  if (what === 'texts') return;
  const isUnlisted = there.filter((name) => !patterns.some((pattern) => pattern.test(name)));
  expect(isUnlisted, `to be listed in "Where what lies" of docs/architecture.md`).toEqual([]);
});
