/** What a set-up over the hotspot does, in order; each has its text under "gateway". */
export const STEPS = [
  'init_gateway',
  'connect_gateway',
  'config_wifi',
  'connect_wireless',
  'bind_gateway',
] as const;

export type Step = (typeof STEPS)[number];
/** "retry" has failed, and is about to be tried again. */
export type StepState = 'wait' | 'loading' | 'success' | 'fail' | 'retry';
/** A step that is missing waits. */
export type Progress = Partial<Record<Step, StepState>>;

/** The rows of the progress dialog. */
export const rowsOf = (progress: Progress, text: (key: string) => string) =>
  STEPS.map((step) => {
    const state = progress[step] ?? 'wait';
    const keys = {
      wait: ['wait', step],
      loading: [step, 'ing'],
      success: [step, 'success'],
      fail: [step, 'fail'],
      retry: [`${step}_retry`],
    }[state];
    return {
      status: state === 'retry' ? ('fail' as const) : state,
      text: keys.map((key) => text(`gateway.${key}`)).join(''),
    };
  });
