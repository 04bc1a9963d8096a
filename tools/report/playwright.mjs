/*
 * Collects what a Playwright run finds and hands it to writeOutcome when the run ends. onBegin
 * keeps the suite, from which the later steps take the total and the results. While tests run,
 * only a progress line is printed for each finished one; errors outside of tests and the
 * simulators' complaints are kept until the end.
 */
import { relative } from 'node:path';
import { COUNT, fault, place, writeOutcome } from './outcome.mjs';

/** @typedef {import('@playwright/test/reporter').TestCase} TestCase */

export default class {
  /** @type {string[]} */
  errors = [];
  /** What the simulators complained about. */
  complaints = '';
  ended = 0;
  failed = 0;

  /** @param {import('@playwright/test/reporter').FullConfig} _ @param {import('@playwright/test/reporter').Suite} suite */
  onBegin(_, suite) {
    this.suite = suite;
  }

  /** @param {import('@playwright/test/reporter').TestError} error */
  onError(error) {
    this.errors.push(fault(error.message));
  }

  /** @param {string | Buffer} words @param {TestCase} [test] */
  onStdErr(words, test) {
    // Output that belongs to no test comes from processes beside them. It is reported only if a
    // test failed.
    if (!test) this.complaints += words;
  }

  /** @param {TestCase} test @param {import('@playwright/test/reporter').TestResult} result */
  onTestEnd(test, { retry }) {
    // A failed try that will be repeated isn't counted yet: with two retries, tries 0 and 1 return
    // here and try 2 counts.
    if (!test.ok() && retry < test.retries) return;
    this.ended++;
    if (!test.ok()) this.failed++;
    const failures = this.failed ? `, ${this.failed} failed` : '';
    console.log(`${COUNT}${this.ended} of ${this.suite?.allTests().length}${failures}`);
  }

  onEnd() {
    const tests = this.suite?.allTests() ?? [];
    const faults = tests
      .filter((test) => !test.ok())
      .map((test) => {
        // The last try tells why the test failed in the end; a flaky test below shows its first
        // try instead.
        const { errors, stdout, attachments } = test.results[test.results.length - 1];
        return fault(
          `${startOf(test)} ${test.title}`,
          ...errors.map(wordsOf),
          ...stdout.map(String),
          ...attachments.map(({ name, path }) => `${name}: ${path && relative('', path)}`),
          `Alone: npx playwright test ${startOf(test)}`,
        );
      });
    const remarks = tests
      .filter((test) => test.outcome() === 'flaky')
      .map(
        (test) =>
          `Failed at first, and passed on try ${test.results.length}: ${startOf(test)} ${test.title}\n` +
          fault(...test.results[0].errors.map(wordsOf)),
      );
    if (faults.length && this.complaints) remarks.unshift(fault(this.complaints));
    // ok() is true for skipped tests, too, so they are taken out by their outcome.
    const passed = tests.filter((test) => test.ok() && test.outcome() !== 'skipped').length;
    writeOutcome({ passed, faults: [...this.errors, ...faults], remarks });
  }
}

/** @param {TestCase} test */
const startOf = ({ location }) => place(location);

/** @param {import('@playwright/test/reporter').TestError} error */
function wordsOf({ message, snippet, stack = '' }) {
  // Only the stack's places are kept, as the message already stands before them, and they are
  // shortened to paths within the project.
  const places = stack.split('\n').filter((line) => /^\s+at /.test(line));
  return [message, snippet, ...places.map((line) => line.replace(`${process.cwd()}/`, ''))]
    .filter(Boolean)
    .join('\n');
}
