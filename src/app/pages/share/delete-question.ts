/*
 * Joins the translated question, the name in curly quotes and a full-width question mark.
 */
import type { Texts } from '../../service/text.service';
import { around } from '../../utils/around';

/** "Confirm to delete “Anna”？" */
export function delHeaderText(name: string, texts: Texts): string {
  return `${around(texts.get('room_detail.ensure'), `“${name}”`)}？`;
}
