import { fault } from './outcome.mjs';

/** Prints what the measurements found, one figure a line. */
export default class {
  /** @param {import('@playwright/test/reporter').TestError} error */
  onError(error) {
    console.error(fault(error.message));
  }

  /** @param {import('@playwright/test/reporter').TestCase} test @param {import('@playwright/test/reporter').TestResult} result */
  onTestEnd({ title }, { annotations, errors }) {
    console.log(`\n${title}`);
    for (const { type, description } of annotations) {
      console.log(`  ${type.padEnd(46)} ${description?.padStart(12)}`);
    }
    for (const error of errors) console.error(fault(error.message));
  }
}
