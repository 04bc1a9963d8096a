/*
 * Checks that the app's addresses have routes, by reading the source text instead of running the
 * router. Patterns over the routing module and the routes files that it loads give the set of
 * known addresses. TypeScript's parser finds the addresses used in code, and a pattern those in
 * templates. The tests then look for used addresses, and for device pages, that the set lacks.
 */
import { readFileSync, readdirSync } from 'node:fs';
import ts from 'typescript';
import { DEVICE_TYPES } from '../src/app/service/device/device-types';
import { panelOfCard, typeToRoute } from '../src/app/service/device/panel-routes';

const read = (path: string) => readFileSync(`src/app/${path}`, 'utf8');

/** The paths of a routes file, with those of the routes files that it takes in. */
function pathsIn(file: string): string[] {
  const code = read(file);
  // Takes a key indented by two spaces before an arrow function, or a `path: '…'`; another layout
  // of a routes file would hide its paths from the check.
  const own = code.matchAll(/^ {2}'?([\w/-]*)'?: \(\) =>|\bpath: '([\w/-]*)'/gm);
  const folder = file.slice(0, file.lastIndexOf('/'));
  // What stands in the pane is opened by its address over the screen.
  const others = file.endsWith('home.routes.ts')
    ? []
    : [...code.matchAll(/from '(\..*\.routes)'/g)];
  return [
    ...[...own].map(([, key, path]) => key ?? path!),
    ...others.flatMap(([, other]) => pathsIn(`${folder}/${other}.ts`)),
  ];
}

const areas = [
  ...read('app-routing.module.ts').matchAll(
    /path: '([\w-]+)',(?:data: \{.*\}|[^}])*?(?:import\('\.\/(.*?)'\)|component:)/g,
  ),
];
/**
 * Area `manage` with path `equip/detail` gives `/manage/equip/detail`; an empty path, or an area
 * without a routes file, gives the area alone.
 */
const addresses = new Set(
  areas.flatMap(([, area, file]) =>
    (file?.endsWith('.routes') ? pathsIn(`${file}.ts`) : ['']).map((path) =>
      path ? `/${area}/${path}` : `/${area}`,
    ),
  ),
);

const IN_AN_AREA = new RegExp(`^/(${areas.map(([, area]) => area).join('|')})(/|$)`);
const NAVIGATES = /\bnavigator\.(open|navigate\w+|isShown|isActive|getLastURLIndex)$/;

/** Texts that lie in an area, and whatever the navigator is given. */
function addressesInCode(path: string): string[] {
  const found: string[] = [];
  const visit = (node: ts.Node): void => {
    if (ts.isStringLiteralLike(node)) {
      const call = node.parent;
      // The navigator's first argument counts even outside the known areas, so a misspelt area is
      // caught too.
      const isGiven =
        ts.isCallExpression(call) &&
        call.arguments[0] === node &&
        NAVIGATES.test(call.expression.getText());
      if (isGiven || IN_AN_AREA.test(node.text)) found.push(node.text);
    }
    ts.forEachChild(node, visit);
  };
  // The last argument sets the parent links, without which `node.parent` would be undefined.
  visit(ts.createSourceFile(path, read(path), ts.ScriptTarget.Latest, true));
  return found;
}

const addressesInTemplate = (path: string) =>
  [...read(path).matchAll(/["'](\/[\w/-]+)["']/g)]
    .map(([, text]) => text!)
    .filter((text) => IN_AN_AREA.test(text));

describe('the routes', () => {
  it('hold every address that the app uses', () => {
    const used = readdirSync('src/app', { encoding: 'utf8', recursive: true })
      .filter((path) => /(?<!\.spec|\.test)\.(ts|html)$/.test(path))
      .flatMap((path) =>
        (path.endsWith('.html') ? addressesInTemplate(path) : addressesInCode(path)).map(
          (address) => ({ path, address }),
        ),
      );
    // Shows that the search finds something; with an empty list the next check would pass for
    // nothing.
    expect(used.map(({ address }) => address)).toContain('/manage/equip/detail');
    expect(used.filter(({ address }) => !addresses.has(address))).toEqual([]);
  });

  it('hold the page of every type of device, for its card and for a link', () => {
    const pages = DEVICE_TYPES.flatMap((type) => {
      const panel = panelOfCard(type);
      return [panel && `device/${panel}`, typeToRoute(type)];
    });
    expect(pages.filter((page) => page && !addresses.has(`/${page}`))).toEqual([]);
  });
});
