export interface FaultTexts {
  description: string;
  fix: string;
}

/** One cause stands alone. Of several, each text ends as its place in the list says, also where a fix is missing. */
export function faultTexts(causes: readonly { errorInfo: string; scheme?: string }[]): FaultTexts {
  const end = (place: number) => (place < causes.length - 1 ? ';' : place ? '。' : '');
  const join = (texts: (string | undefined)[]) =>
    texts.map((text, place) => (text?.trim() ? text + end(place) : '')).join('');
  return {
    description: join(causes.map(({ errorInfo }) => errorInfo)),
    fix: join(causes.map(({ scheme }) => scheme)),
  };
}
