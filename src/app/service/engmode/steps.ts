const STEPS = {
  template: [
    { path: 'create-template', title: 'create_template.first_step_title' },
    { path: 'complete-device-info', title: 'create_template.second_step_title' },
    { path: 'improve-gateway-info', title: 'create_template.third_step_title' },
    // Its title bar leads past the gateways, to the names; its "Prev" doesn't.
    { path: 'add-scene', title: 'create_template.fourth_step_title', back: 'complete-device-info' },
    { path: 'associate-scene', title: 'create_template.fifth_step_title' },
  ],
  installation: [
    { path: 'gateway-install', title: 'engmode.gateway_management' },
    { path: 'batch-add-device', title: 'engmode.batch_install' },
    { path: 'distribute-scene', title: 'engmode.scene_device_distribute' },
  ],
  // These bear the template's name.
  hotspot: [
    { path: 'install', title: '' },
    { path: 'wait-complete', title: '' },
    { path: 'complete', title: '' },
  ],
} as const;

type StepPath = (typeof STEPS)[keyof typeof STEPS][number]['path'];

/** A page of the wizard or of an installation, and the pages around it. */
export interface Step {
  /** Below "/engmode". */
  path: StepPath;
  title: string;
  next: string;
  previous: string;
  /** Where the back icon leads, and the phone's back button. */
  back: string;
}

/** Before each first step, and after each last one. */
const START = '/engmode';

export const stepPage = (path: StepPath): string => `${START}/${path}`;

/** What a page of the wizard or of an installation has to know of its place. */
export function stepOf(path: StepPath): Step {
  const steps: readonly { path: StepPath; title: string; back?: StepPath }[] = Object.values(
    STEPS,
  ).find((each) => each.some((step) => step.path === path))!;
  const place = steps.findIndex((step) => step.path === path);
  const pageAt = (index: number) => (steps[index] ? stepPage(steps[index].path) : START);
  const { title, back } = steps[place];
  const previous = pageAt(place - 1);
  return {
    path,
    title,
    next: pageAt(place + 1),
    previous,
    back: back ? stepPage(back) : previous,
  };
}
