import { relative } from 'node:path';
import { fault, place, writeOutcome } from './outcome.mjs';

export default class {
  /** @type {NonNullable<import('vitest/node').Reporter['onTestRunEnd']>} */
  onTestRunEnd(modules, errors) {
    const faults = modules.flatMap((module) => [
      // A group whose preparation fails has errors, and no test that failed.
      ...[module, ...module.children.allSuites()].flatMap((group) =>
        group.errors().map((error) => fault(module.relativeModuleId, explain(error))),
      ),
      ...[...module.children.allTests('failed')].map((test) =>
        fault(
          `${module.relativeModuleId}: ${test.fullName}`,
          ...(test.result().errors ?? []).map(explain),
          `Alone: ${commandOf(module.relativeModuleId, test.fullName)}`,
        ),
      ),
    ]);
    faults.push(...errors.map((error) => fault('Outside of every test', explain(error))));
    const passed = modules.flatMap((module) => [...module.children.allTests('passed')]).length;
    writeOutcome({ passed, faults });
  }
}

/** @param {import('vitest/node').SerializedError} error */
function explain({ message, stacks = [], stack, diff }) {
  const own = stacks.filter(({ file }) => !relative('', file).startsWith('..'));
  const places = own.length
    ? own.map((each) => `    at ${place(each)}`)
    : (stack?.split('\n').filter((line) => /^\s+at /.test(line)) ?? []);
  return [message, diff, ...places].filter(Boolean).join('\n');
}

/** @param {string} file @param {string} name */
function commandOf(file, name) {
  // The runners take a pattern, and the shell takes no quotes in it.
  const pattern = name.replace(/[^\p{L}\p{N} >]/gu, '.').replaceAll(' > ', '.+');
  const command = file.endsWith('.spec.ts')
    ? `npx ng test --include ${file} --filter "${pattern}"`
    : `npx vitest run ${file} -t "${pattern}"`;
  return `TZ=${process.env['TZ']} ${command}`;
}
