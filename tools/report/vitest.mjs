import { fault, writeOutcome } from './outcome.mjs';

export default class {
  /** @type {NonNullable<import('vitest/node').Reporter['onTestRunEnd']>} */
  onTestRunEnd(modules, errors) {
    const faults = modules.flatMap((module) => [
      ...module.errors().map((error) => fault(module.relativeModuleId, explain(error))),
      ...[...module.children.allTests('failed')].map((test) =>
        fault(
          `${module.relativeModuleId}: ${test.fullName}`,
          ...(test.result().errors ?? []).map(explain),
        ),
      ),
    ]);
    faults.push(...errors.map((error) => fault('Outside of every test', explain(error))));
    const passed = modules.flatMap((module) => [...module.children.allTests('passed')]).length;
    writeOutcome({ passed, faults });
  }
}

/** @param {{ message: string, stack?: string, diff?: string }} error */
function explain({ message, stack, diff }) {
  const places = stack?.split('\n').filter((line) => /^\s+at /.test(line));
  return [message, diff, ...(places ?? [])].filter(Boolean).join('\n');
}
