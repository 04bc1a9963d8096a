import { IN_ALARM } from '../../service/model/security';

const MARKS = [
  { icon: 'security-close', text: 'security.disarmed', last: 'security.last_known.disarmed' },
  { icon: 'security-open', text: 'security.current_armed', last: 'security.last_known.armed' },
  { icon: 'security-warning', text: 'device.alarm', last: 'security.last_known.alarm' },
] as const;

/**
 * The shield over a home, and what it means.
 * @param status undefined when the home has never told it
 * @param isKnown the home can be asked; else this was told some time ago
 */
export function securityMark(status: number | undefined, isKnown: boolean) {
  const { icon, text, last } = MARKS[status ?? 0] ?? MARKS[0];
  if (isKnown) return { icon, text };
  if (status === undefined)
    return { icon: 'security-asked', text: 'security.last_known.none' } as const;
  return { icon: status === IN_ALARM ? icon : ('security-asked' as const), text: last };
}
