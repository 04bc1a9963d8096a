/*
 * Builds the sentence that names the scenes and linkages a device is used in. A record with
 * conditions whose name contains "Device Timer" goes by its time instead, which getAutoName puts
 * together.
 */
import { getRepeatTimeText } from '../../../service/intelligent/weekdays';
import type { EditingScene, LinkageRecord } from '../../../service/model/scene';
import type { Texts } from '../../../service/text.service';

const DAY_MINUTES = 24 * 60;

const twoDigits = (value: number) => String(value).padStart(2, '0');

/** A device's timer has no name that its owner would know: "Every day 23:30 ~ 2nd day 00:15". */
export function getAutoName(
  { conditions, actions }: Pick<EditingScene, 'conditions' | 'actions'>,
  texts: Texts,
): string {
  const timer = conditions[0]?.payload ?? {};
  const { time = '' } = timer;
  const start = `${getRepeatTimeText(timer, texts)} ${time}`;
  const [hours, minutes] = time.split(':').map(Number);
  const from = hours * 60 + minutes;
  // One action alone has no end to show. A missing time leaves minutes undefined, and so from is
  // NaN.
  if (actions.length < 2 || Number.isNaN(from)) return start;

  const longest = Math.max(...actions.map(({ delay }) => Number(delay) || 0));
  // Delays are seconds: 23:30 is 1410, a delay of 2700 adds 45, and 1455 % 1440 gives 15, so 00:15
  // on the next day.
  const until = (from + Math.floor(longest / 60)) % DAY_MINUTES;
  const day = until < from ? `${texts.get('panel_timer.morrow')} ` : '';
  return `${start} ~ ${day}${twoDigits(Math.floor(until / 60))}:${twoDigits(until % 60)}`;
}

/** "The current device is used in scene: “Leave”, “Film”" */
export function usedInText(users: readonly (EditingScene | LinkageRecord)[], texts: Texts): string {
  const names = users.map((user) =>
    'conditions' in user && user.name.includes('Device Timer')
      ? getAutoName(user, texts)
      : user.name,
  );
  return `${texts.get('manage.used_in_scene')} ${names.map((name) => `“${name}”`).join(', ')}`;
}
