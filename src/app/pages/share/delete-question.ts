import type { Texts } from '../../service/text.service';

/** "Confirm to delete “Anna”？" */
export function delHeaderText(name: string, texts: Texts): string {
  const [before, after = ''] = texts.get('room_detail.ensure').split(',');
  return `${before}“${name}”${after}？`;
}
