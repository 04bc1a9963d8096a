import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname, relative } from 'node:path';
import { stripVTControlCharacters } from 'node:util';

/**
 * What a test runner found, for tools/test.mjs.
 * @typedef {{ passed: number, faults: string[], remarks?: string[] }} Outcome
 */

/** Begins the lines in which a runner tells how far it is. */
export const COUNT = 'so far: ';

/** @param {Outcome} outcome */
export function writeOutcome(outcome) {
  const path = process.env['OUTCOME'];
  if (!path) return;
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, JSON.stringify(outcome));
}

/** One fault in words, with the places in our own files. @param {(string | undefined)[]} words */
export function fault(...words) {
  const lines = stripVTControlCharacters(words.filter(Boolean).join('\n'))
    .split('\n')
    .filter((line) => !/^\s+at .*(node_modules|node:|chunk-)/.test(line));
  // Both the reason, which comes first, and how to run it alone, which comes last.
  return [...lines.slice(0, 50), ...lines.slice(50).slice(-1)].join('\n');
}

/** As editors and runners take it. @param {{ file: string, line: number }} location */
export const place = ({ file, line }) => `${relative('', file)}:${line}`;
