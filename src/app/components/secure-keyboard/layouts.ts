/** The rows of each layout. A name in braces is a function key; any other key types itself. */
const rows = {
  default: [
    'q w e r t y u i o p',
    'a s d f g h j k l',
    '{shift} z x c v b n m {backspace}',
    '{numbers} {space} {ent}',
  ],
  shift: [
    'Q W E R T Y U I O P',
    'A S D F G H J K L',
    '{shift} Z X C V B N M {backspace}',
    '{numbers} {space} {ent}',
  ],
  numbers: [
    '1 2 3 4 5 6 7 8 9 0',
    '- / : ; ( ) ¥ $ @ "',
    "{punc} . , ? ! ' {backspace}",
    '{abc} {space} {ent}',
  ],
  puncs: [
    '[ ] { } # % ^ * + =',
    '_ \\ | ~ < > $ € ￡ ·',
    "{numbers} . , ? ! & ' ` {backspace}",
    '{abc} {space} {ent}',
  ],
};

export type Layout = keyof typeof rows;

export const keysOf = (layout: Layout): string[][] => rows[layout].map((row) => row.split(' '));

export const ALL_KEYS: ReadonlySet<string> = new Set(
  Object.values(rows).flatMap((layout) => layout.flatMap((row) => row.split(' '))),
);

/** What stands on the function keys, and what a screen reader calls them. */
export const FUNCTION_KEYS: Readonly<Record<string, { label: string; name: string } | undefined>> =
  {
    '{numbers}': { label: '123', name: 'keyboard.numbers' },
    '{abc}': { label: 'ABC', name: 'keyboard.letters' },
    '{punc}': { label: '#+=', name: 'keyboard.symbols' },
    '{shift}': { label: '⇧', name: 'keyboard.shift' },
    '{backspace}': { label: '⌫', name: 'delete' },
    '{ent}': { label: 'return', name: 'keyboard.return' },
    '{space}': { label: ' ', name: 'keyboard.space' },
  };
