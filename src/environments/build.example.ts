import { build as example, type BuildSettings } from './build.production.example';

export type { BuildSettings } from './build-settings';

/** The published app as the tests and the benchmarks build it. */
export const build: BuildSettings = { ...example, AES_KEY: 'examplestore' };
