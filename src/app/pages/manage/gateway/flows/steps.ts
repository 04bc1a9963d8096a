/** What a set-up over the hotspot does, in order; each has its text under "gateway". */
export const STEPS = [
  'init_gateway',
  'connect_gateway',
  'config_wifi',
  'connect_wireless',
  'bind_gateway',
] as const;

export type Step = (typeof STEPS)[number];
/** "retry" has failed, and is about to be tried again; "late" takes longer than it should. */
export type StepState = 'wait' | 'loading' | 'late' | 'success' | 'fail' | 'retry';
/** A step that is missing waits. */
export type Progress = Partial<Record<Step, StepState>>;

const SIGNS = {
  wait: 'wait',
  loading: 'loading',
  late: 'loading',
  success: 'success',
  fail: 'fail',
  retry: 'fail',
} as const;

/** The rows of the progress dialog. */
export const rowsOf = (
  progress: Progress,
  text: (key: string) => string,
  steps: readonly Step[] = STEPS,
) =>
  steps.map((step) => {
    const state = progress[step] ?? 'wait';
    const keys = {
      wait: ['wait', step],
      loading: [step, 'ing'],
      late: ['bind_dialog.likely_password'],
      success: [step, 'success'],
      fail: [step, 'fail'],
      retry: [`${step}_retry`],
    }[state];
    return {
      status: SIGNS[state],
      text: keys.map((key) => text(`gateway.${key}`)).join(''),
    };
  });
