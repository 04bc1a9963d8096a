import { formatDate } from '@angular/common';

/** "1F·Kitchen"; empty for a device in no room. */
export const placeText = ({ floorName, roomName }: { floorName: string; roomName: string }) =>
  [floorName, roomName].filter(Boolean).join('·');

/** When something was last known; empty when nobody can say. */
export const timeText = (at?: number): string => (at ? formatDate(at, 'yyyy/M/d HH:mm', 'en') : '');
