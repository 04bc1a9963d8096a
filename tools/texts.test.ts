/*
 * Compares the text tables of the languages with the English one, then looks for keys that the app
 * uses and English lacks. Tables are flattened to dotted keys such as "home.title". TypeScript is
 * read as a syntax tree and HTML by pattern, and both yield keys in that form. A name computed at
 * run time goes unseen, unless it follows a literal beginning.
 */
import { readFileSync, readdirSync } from 'node:fs';
import ts from 'typescript';
import { LANGUAGES } from '../src/app/utils/languages';

type Table = Record<string, unknown>;
const load = (language: string) =>
  JSON.parse(readFileSync(`src/assets/i18n/${language}.json`, 'utf8')) as Table;
const en = load('en');

/** Every key in its order, tables included: "home", "home.title" … */
const keysOf = (table: Table, path = ''): string[] =>
  Object.entries(table).flatMap(([key, entry]) =>
    entry && typeof entry === 'object' && !Array.isArray(entry)
      ? [path + key, ...keysOf(entry as Table, `${path + key}.`)]
      : [path + key],
  );
const keys = new Set(keysOf(en));

/** The places for names and numbers in each text: "#day#", "$alias$", "#". */
const placesIn = (table: Table): string[][] =>
  Object.values(table).flatMap((entry) =>
    typeof entry === 'object'
      ? placesIn(entry as Table)
      : [
          String(entry)
            .match(/#\w+#|\$\w+\$|#/g)
            ?.sort() ?? [],
        ],
  );

/** The table in which each of these operations of `CustomToastService` looks its names up. */
const NAMES_IN: Record<string, string> = {
  showErrorToast: 'errors',
  showAlertErrorToast: 'errors',
  showMessageToast: 'errors',
  showSuccessMessageToast: 'success',
  showWaitMessageToast: 'wait',
  showAlertMessage: 'alert',
};
/**
 * These take the table as their first argument and the name in it as their second.
 */
const MODULE_FIRST = ['showModuleErrorToast', 'showModuleWaitMessageToast'];
/**
 * Where an argument may name the table, counted from 0; without a literal there, NAMES_IN decides.
 */
const MODULE_LAST: Record<string, number> = { showMessageToast: 2, showAlertMessage: 3 };

/** A text that begins with the name of a table and a dot is a key. */
const isKey = (text: string) => /^[a-z_]+(\.[\w ]+)+$/.test(text) && text.split('.')[0]! in en;

/** Some keys are built from a beginning and a name: 'home.scene_' + state. */
const exists = (key: string) =>
  keys.has(key) || (/[_.]$/.test(key) && [...keys].some((other) => other.startsWith(key)));

function keysInTemplate(template: string): string[] {
  // What is bound is code: only the texts within it count.
  const unbound = template.replace(/(?<=[\])]=)"([^"]*)"/g, '$1');
  const literals = unbound.matchAll(/(["'])((?:(?!\1)[^<>\n])*)\1(\s*\|\s*translate\b)?/g);
  // With the translate pipe a text counts whatever its form, so a misspelt table is still
  // reported; without it, only what isKey accepts.
  return [...literals]
    .filter(([, , text, pipe]) => pipe || isKey(text!))
    .map(([, , text]) => text!);
}

function keysInCode(path: string): string[] {
  const found: string[] = [];
  const textOf = (node?: ts.Node) => (node && ts.isStringLiteralLike(node) ? node.text : undefined);
  const visit = (node: ts.Node): void => {
    if (ts.isImportDeclaration(node) || ts.isExportDeclaration(node)) return;
    if (ts.isCallExpression(node) && ts.isPropertyAccessExpression(node.expression)) {
      const name = node.expression.name.text;
      const [first, second] = node.arguments.map(textOf);
      // showMessageToast('a', b, 'home') yields home.a, and without the third argument errors.a.
      // Index Infinity finds nothing, so the other operations go straight to NAMES_IN.
      const module = textOf(node.arguments[MODULE_LAST[name] ?? Infinity]) ?? NAMES_IN[name];
      if (module && first) found.push(`${module}.${first}`);
      if (name === 'showAlertMessage' && second) found.push(`${module}.${second}`);
      if (MODULE_FIRST.includes(name) && first && second) found.push(`${first}.${second}`);
    }
    const text = textOf(node);
    if (text?.includes('<')) found.push(...keysInTemplate(text));
    else if (text && isKey(text)) found.push(text);
    // `home.${name}` has the head 'home.', which isKey refuses, so it is tested as 'home._'. The
    // head itself is kept, and exists accepts it if some key begins with it.
    if (ts.isTemplateHead(node) && isKey(node.text.replace(/\.$/, '._'))) found.push(node.text);
    ts.forEachChild(node, visit);
  };
  visit(ts.createSourceFile(path, readFileSync(path, 'utf8'), ts.ScriptTarget.Latest));
  return found;
}

describe('the text tables', () => {
  it.each(LANGUAGES)('have the same keys in the same order in each language: %s', (language) => {
    // A Set keeps the order in which its keys were added, so a moved key fails too.
    expect(keysOf(load(language))).toEqual([...keys]);
  });

  it.each(LANGUAGES)('leave the same places for names in each language: %s', (language) => {
    // placesIn sorts within a text, so a translation may reorder its places but not drop or repeat
    // one.
    expect(placesIn(load(language))).toEqual(placesIn(en));
  });

  it('hold every text that the app asks for', () => {
    const files = readdirSync('src/app', { encoding: 'utf8', recursive: true })
      .filter((path) => /(?<!\.spec|\.test)\.(ts|html)$/.test(path))
      .map((path) => `src/app/${path}`);
    const missing = files.flatMap((path) =>
      (path.endsWith('.html') ? keysInTemplate(readFileSync(path, 'utf8')) : keysInCode(path))
        .filter((key) => !exists(key))
        .map((key) => `${path}: ${key}`),
    );
    expect(missing).toEqual([]);
  });
});
