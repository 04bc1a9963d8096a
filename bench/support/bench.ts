import { journey } from '../../e2e/support/journey.ts';

interface Fixtures {
  /** Puts a figure into the report. */
  figure(name: string, value: number, unit: 'ms' | 'kB' | 'MB' | '%'): void;
  /** Does the work several times, and reports the median of what it took, or of what it returns. */
  measure(name: string, work: () => unknown, times?: number): Promise<void>;
}

/** A measurement, with all that journeys have: `bench('a home with 2000 devices', async ({ open, measure }) => { … })`. */
export const bench = journey.extend<Fixtures>({
  // eslint-disable-next-line no-empty-pattern
  figure: async ({}, use, info) => {
    await use((type, value, unit) => {
      const digits = value < 10 ? 2 : value < 100 ? 1 : 0;
      info.annotations.push({ type, description: `${value.toFixed(digits)} ${unit}` });
    });
  },
  measure: async ({ figure }, use) => {
    await use(async (name, work, times = 5) => {
      const taken: number[] = [];
      for (let run = 0; run < times; run++) {
        const start = performance.now();
        const own = await work();
        taken.push(typeof own === 'number' ? own : performance.now() - start);
      }
      figure(name, taken.sort((a, b) => a - b)[Math.floor(times / 2)]!, 'ms');
    });
  },
});
