export const LETTERS = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ'];

/** The phone sorts Chinese characters by their reading: each of these is the first of its initial. */
const FIRSTS = [...'吖八嚓咑妸发旮哈丌咔垃呣拏喔妑七呥仨他屲夕丫帀'];
const INITIALS = 'ABCDEFGHJKLMNOPQRSTWXYZ';
/** Of two readings, the one that it has at the head of a name. */
const IN_NAMES: Partial<Record<string, string>> = { 长: 'C', 重: 'C', 厦: 'X' };

const byReading = new Intl.Collator('zh-u-co-pinyin');

/** The letter under which a brand is listed; none for a digit or a sign. */
export function getFirstEnChar(name: string): string | undefined {
  const [first = ''] = name.toUpperCase();
  if (LETTERS.includes(first)) return first;
  if (!/\p{Script=Han}/u.test(first)) return undefined;
  const place = FIRSTS.findLastIndex((each) => byReading.compare(each, first) <= 0);
  return IN_NAMES[first] ?? INITIALS[place];
}
