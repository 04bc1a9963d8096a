/** What can set off an automation: its words under "scene.", and the page on which it is chosen. */
export const TRIGGER_KINDS = {
  timer: ['action_time', '/scene/condition_timer', {}],
  sensor: ['action_sensor', '/scene/device', { type: 'sensor' }],
  device: ['action_switch', '/scene/device', { type: 'switch', bleFreeDeviceShouldShow: true }],
} as const;
