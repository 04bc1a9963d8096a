import { relative } from 'node:path';
import { fault, writeOutcome } from './outcome.mjs';

export default class {
  /** @type {string[]} */
  errors = [];

  /** @param {import('@playwright/test/reporter').FullConfig} _ @param {import('@playwright/test/reporter').Suite} suite */
  onBegin(_, suite) {
    this.suite = suite;
  }

  /** @param {import('@playwright/test/reporter').TestError} error */
  onError(error) {
    this.errors.push(fault(error.message));
  }

  onEnd() {
    const tests = this.suite?.allTests() ?? [];
    const failed = tests.filter((test) => !test.ok());
    const faults = failed.map(({ title, location, results }) => {
      const { errors, stdout, attachments } = results[results.length - 1];
      return fault(
        `${relative('', location.file)}:${location.line}: ${title}`,
        ...errors.map((error) => error.message),
        ...stdout.map(String),
        ...attachments.map(({ name, path }) => `${name}: ${path && relative('', path)}`),
      );
    });
    const remarks = tests
      .filter((test) => test.outcome() === 'flaky')
      .map((test) => `Only the second try passed: ${test.title}`);
    const passed = tests.filter((test) => test.ok() && test.outcome() !== 'skipped').length;
    writeOutcome({ passed, faults: [...this.errors, ...faults], remarks });
  }
}
