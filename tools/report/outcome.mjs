import { mkdirSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';
import { stripVTControlCharacters } from 'node:util';

/**
 * What a test runner found, for tools/test.mjs.
 * @typedef {{ passed: number, faults: string[], remarks?: string[] }} Outcome
 */

/** @param {Outcome} outcome */
export function writeOutcome(outcome) {
  const path = process.env['OUTCOME'];
  if (!path) return;
  mkdirSync(dirname(path), { recursive: true });
  writeFileSync(path, JSON.stringify(outcome));
}

/** One fault in words, with the places in our own files. @param {(string | undefined)[]} words */
export function fault(...words) {
  return stripVTControlCharacters(words.filter(Boolean).join('\n'))
    .split('\n')
    .filter((line) => !/^\s+at .*(node_modules|node:|chunk-)/.test(line))
    .slice(0, 50)
    .join('\n');
}
