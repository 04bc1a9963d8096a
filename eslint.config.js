/*
 * Lints the TypeScript and templates of an Angular app, and holds its folders to an order of
 * layers. The lists at the top become regular expressions and selectors, which the exported list
 * of entries hands to ESLint. Where several entries match a file and set the same rule, the later
 * one's options replace the earlier one's and aren't merged with them. So each entry repeats in
 * full what must still hold, and the order of entries matters.
 */
import eslint from '@eslint/js';
import angular from 'angular-eslint';
import tseslint from 'typescript-eslint';

/** The toolkit's main entry and its controllers in one piece add about 110 kB to the first page. */
const packages = [
  {
    name: '@ionic/angular',
    message: "Take each component and controller from its own entry: '@ionic/angular/ion-button'.",
    allowTypeImports: true,
  },
  {
    name: '@ngx-translate/core',
    importNames: ['TranslateService', 'TranslatePipe', 'TranslateModule', 'TranslateDirective'],
    message:
      "Texts come from TextService and from ShareModule's pipe: only they know an empty text.",
  },
];

/** Known by these names for long; every other component's begins with `app-`. */
const shortNames = `
  alarm-dialog base-dialog device-dialog device-dropdown-menu distribute-scene dropdown-menu
  equip-card gateway-dialog gateway-install gateway-progress-dialog header-bar header-line
  icon-dialog image-card infrared-scheme-card remote-controller-circle room-select-dialog
  scan-code-widget scene-dialog scope-dialog select-wireless series-devices set-wireless
  signal-device sub-gateway toast-widget verification-code-input vob-nav-bar
`;

/**
 * Reports a `selector` that is neither prefixed, nor listed above, nor written with a bracket:
 * 'app-clock', 'header-bar' and 'button[round]' pass, 'clock' doesn't.
 */
const componentName = {
  selector: `Decorator[expression.callee.name='Component'] Property[key.name='selector'] > Literal:not([value=/^(app-.+|.*\\[.+|${shortNames.trim().split(/\s+/).join('|')})$/])`,
  message: "A component's selector begins with `app-`.",
};

const mode = {
  selector: 'MemberExpression[property.name=/^(checkIfInEngMode|getIsTrial)$/]',
  message: 'UIDataService answers for the mode: see "The mode" in docs/architecture.md.',
};

/** Imports go one way, from each layer to those before it. */
const layers = [
  ['utils'],
  ['platform'],
  ['service'],
  ['pipes', 'directive'],
  ['components'],
  ['pages'],
  ['shell', '_guards'],
];

/**
 * The last layer has nothing above it, so it gets no entry here and keeps the general one. Folders
 * of one layer may import each other.
 */
const oneWay = layers.slice(0, -1).flatMap((layer, at) => {
  // For `service` this gives `^(\.\./)+(pipes|directive|components|pages|shell|_guards)/`, so
  // '../../pages/home' is caught.
  const above = `^(\\.\\./)+(${layers
    .slice(at + 1)
    .flat()
    .join('|')})/`;
  const message = `Imports go one way, and what is in ${layer.join('/ and ')}/ stands below this.`;
  // The import rule sees static imports only; this catches `import('../pages/home')`. A slash
  // would end the selector's regular expression, hence the escaping.
  const lazy = {
    selector: `ImportExpression > Literal[value=/${above.replaceAll('/', '\\/')}/]`,
    message,
  };
  return {
    files: layer.map((folder) => `src/app/${folder}/**/*.ts`),
    ignores: ['**/*.{spec,test}.ts'],
    rules: {
      '@typescript-eslint/no-restricted-imports': [
        'error',
        {
          paths: packages,
          patterns: [{ regex: above, message, allowTypeImports: layer.includes('utils') }],
        },
      ],
      'no-restricted-syntax': ['error', componentName, mode, lazy],
    },
  };
});

/**
 * The two entries that switch a rule off for one service file must follow `oneWay`, whose entry
 * for `service` would switch it on again.
 */
export default tseslint.config(
  { ignores: ['dist', '.angular', 'out-tsc', '.local', 'coverage', 'android', 'ios'] },
  {
    files: ['**/*.{ts,js,mjs}'],
    extends: [eslint.configs.recommended, ...tseslint.configs.recommended],
    // The type check finds these, and knows more.
    rules: { 'no-undef': 'off' },
  },
  {
    files: ['src/**/*.ts'],
    extends: [...angular.configs.tsRecommended],
    processor: angular.processInlineTemplates,
  },
  {
    files: ['src/**/*.ts'],
    ignores: ['**/*.{spec,test}.ts'],
    rules: {
      '@typescript-eslint/no-restricted-imports': ['error', { paths: packages }],
      'no-restricted-syntax': ['error', componentName, mode],
    },
  },
  ...oneWay,
  {
    files: ['src/app/service/helper/ui-data.service.ts'],
    rules: { 'no-restricted-syntax': 'off' },
  },
  {
    files: ['src/app/service/text.service.ts'],
    rules: { '@typescript-eslint/no-restricted-imports': 'off' },
  },
  {
    files: ['src/**/*.html'],
    extends: [...angular.configs.templateRecommended, ...angular.configs.templateAccessibility],
  },
);
