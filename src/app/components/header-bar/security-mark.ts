const MARKS = [
  { icon: 'security-close', text: 'security.disarmed' },
  { icon: 'security-open', text: 'security.current_armed' },
  { icon: 'security-warning', text: 'device.alarm' },
] as const;

/** The shield over a home, and what it means. */
export const securityMark = (status: number) => MARKS[status] ?? MARKS[0];
