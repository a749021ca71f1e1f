/*
 * Sets up linting for the whole repository: general TypeScript rules first, then narrower entries
 * for folders and kinds of file, with the project's own rules from `tools` plugged in beside those
 * of Angular and NgRx. Much of it guards how the code is split: which imports may reach an app's
 * start, and what index, area and root files may contain. Rules on promises need type information,
 * which comes from the project named in `LINT_PROJECT`, or from the project service when that is
 * unset or empty. The restrictions used in more than one entry are constants, so that their
 * wording stays the same.
 */
import ngrx from '@ngrx/eslint-plugin';
import angular from 'angular-eslint';
import { defineConfig, globalIgnores } from 'eslint/config';
import tseslint from 'typescript-eslint';
import { browserSupport } from './tools/browser-support.mjs';
import { importBorders } from './tools/import-borders.mjs';
import { pageQuery } from './tools/page-query.mjs';
import { spaceTokens, styleSheets } from './tools/space-tokens.mjs';

// `npm test -- --lint <folder>` names a project of only those files, so that the types of all others aren't read.
const project = process.env.LINT_PROJECT;

/** Imports that would make every app's start larger, or that the house has its own way for. */
const RESTRICTED_IMPORTS = {
  paths: [
    {
      name: '@angular/common',
      importNames: ['CurrencyPipe', 'DatePipe', 'DecimalPipe', 'PercentPipe', 'TitleCasePipe'],
      message: "What users read goes through the pipes of @tovira/ui/formats, in the user's language.",
    },
    { name: '@angular/core', importNames: ['resource'], message: 'A screen reads with injectAnswer.' },
    { name: '@angular/core/rxjs-interop', importNames: ['rxResource'], message: 'A screen reads with injectAnswer.' },
    { name: '@angular/common/http', importNames: ['httpResource'], message: 'A screen reads with injectAnswer.' },
  ],
  patterns: [
    {
      regex: '^@ionic/angular/(lazy|(action-sheet|alert|loading|modal|popover|toast)-controller)$',
      message:
        'Overlays load with the first that opens: use the classes of @frame/ui/overlays, and OverlayService or PopoverService for sheets and popovers.',
    },
    {
      regex: '^@ionic/angular$',
      allowTypeImports: true,
      message:
        'Import each part of Ionic by itself, such as @ionic/angular/ion-content, and overlays from @frame/ui/overlays.',
    },
    {
      regex:
        '^@ionic/angular(/ion-(checkbox|datetime|input|input-otp|radio|radio-group|range|searchbar|segment|select|textarea|toggle))$',
      allowTypeImports: true,
      message: "Ionic's form controls pull @angular/forms into the first screen: use the zuv-* controls.",
    },
  ],
};

/** In strict mode this is a tail call, for which Safari drops the caller. */
const RETURNED_POST_MESSAGE = {
  selector:
    ':matches(ArrowFunctionExpression > .body, ReturnStatement > .argument)[callee.property.name="postMessage"]:not([callee.object.type="ThisExpression"])',
  message: 'In Safari, the message would seem to come from the receiving window itself: use braces without `return`.',
};

export default defineConfig(
  globalIgnores(['**/dist/', 'web-components/bindings/generated/', '**/components.d.ts', '.angular/', '.cache/']),
  {
    files: ['**/*.ts', '**/*.tsx', '**/*.mts'],
    extends: [tseslint.configs.recommended],
    plugins: { borders: { rules: { 'import-borders': importBorders } } },
    languageOptions: {
      parserOptions: { ...(project ? { project } : { projectService: true }), tsconfigRootDir: import.meta.dirname },
    },
    rules: {
      'borders/import-borders': 'error',
      '@typescript-eslint/no-floating-promises': 'error',
      '@typescript-eslint/await-thenable': 'error',
      '@typescript-eslint/no-unused-vars': [
        'error',
        {
          argsIgnorePattern: '^_',
          varsIgnorePattern: '^(h|Fragment|_.*)$',
          caughtErrors: 'none',
          ignoreRestSiblings: true,
        },
      ],
      '@typescript-eslint/no-unused-expressions': ['error', { allowShortCircuit: true, allowTernary: true }],
      eqeqeq: ['error', 'always', { null: 'ignore' }],
      'no-restricted-syntax': ['error', RETURNED_POST_MESSAGE],
      'no-console': 'off',
    },
  },
  {
    files: ['{shell,plugins,handlers,frame,session,auth-flow,tovira,web-components}/**/*.{ts,tsx}'],
    ignores: ['**/*.spec.ts', '**/testing/**', '**/stencil.config.ts'],
    plugins: { browsers: { rules: { 'browser-support': browserSupport } } },
    rules: { 'browsers/browser-support': 'error' },
  },
  {
    files: ['web-components/tembra/**'],
    // A value that a page gives an element comes back as it was: with "unknown", each page would have to cast it.
    rules: { '@typescript-eslint/no-explicit-any': 'off' },
  },
  {
    files: ['{frame,session,auth-flow,tovira,handlers/tov,web-components/bindings}/**/*.ts'],
    ignores: ['**/*.spec.ts'],
    extends: [angular.configs.tsRecommended],
    plugins: { '@ngrx': ngrx },
    processor: angular.processInlineTemplates,
    rules: {
      '@ngrx/no-dispatch-in-effects': 'error',
      '@ngrx/no-effects-in-providers': 'error',
      '@ngrx/no-multiple-global-stores': 'error',
      '@ngrx/avoid-cyclic-effects': 'error',
      '@ngrx/avoid-mapping-selectors': 'error',
      // Classes that callers build with "new" take their parts by constructor.
      '@angular-eslint/prefer-inject': 'off',
      // The names of outputs and selectors are those that the screens and the shell agreed on.
      '@angular-eslint/no-output-native': 'off',
      '@angular-eslint/no-output-on-prefix': 'off',
      '@angular-eslint/directive-selector': 'off',
      '@angular-eslint/component-selector': 'off',
      '@angular-eslint/component-class-suffix': 'off',
    },
  },
  {
    files: ['{frame,session,auth-flow,tovira}/**/*.ts'],
    ignores: ['**/*.spec.ts'],
    rules: { 'no-restricted-imports': ['error', RESTRICTED_IMPORTS] },
  },
  {
    files: ['tovira/*/*.root.ts'],
    rules: {
      'no-restricted-imports': [
        'error',
        {
          ...RESTRICTED_IMPORTS,
          patterns: [
            ...RESTRICTED_IMPORTS.patterns,
            {
              regex: '^(moment|moment-timezone|apollo-angular|@apollo/client|graphql)(/|$)',
              allowTypeImports: true,
              message: 'This file runs at the start of the app: import() it when it is first needed.',
            },
          ],
        },
      ],
    },
  },
  {
    files: ['tovira/**/*.ts'],
    ignores: ['**/*.spec.ts', 'tovira/{ui,playground,time/workforce/library}/**'],
    rules: {
      'no-restricted-syntax': [
        'error',
        RETURNED_POST_MESSAGE,
        {
          selector:
            'CallExpression[callee.property.name="format"] > Literal.arguments:first-child[value=/^(h:|LT|l|L)|Do\\b|MMM|ddd/], CallExpression[callee.property.name=/^(fromNow|humanize|toLocale(Date|Time)?String)$/]',
          message: 'What users read goes through the pipes of "tovira/ui/formats": `moment` writes English only.',
        },
      ],
    },
  },
  {
    files: ['tovira/**/*.ts'],
    // A guard runs before there is a page.
    ignores: ['**/*.spec.ts', 'tovira/core/root/in-page-redirect.ts'],
    plugins: { pages: { rules: { 'page-query': pageQuery } } },
    rules: { 'pages/page-query': 'error' },
  },
  {
    files: ['tovira/*/*.area.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: 'Program:not(:has(ExportAllDeclaration[source.value="@tovira/ui/area-kit"]))',
          message:
            "Add `export * from '@tovira/ui/area-kit'`: the kit then comes in one piece, and not in dozens of files.",
        },
      ],
    },
  },
  {
    files: ['{frame,session,auth-flow,tovira}/**/index.ts'],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector: 'Program > :not(ExportAllDeclaration, [exportKind="type"])',
          message: 'A door holds only `export * from`: anything else can pull the whole folder into the first screen.',
        },
      ],
    },
  },
  {
    files: ['{frame,session,auth-flow,tovira}/**/*.css'],
    // The form engine's page has no tokens.
    ignores: ['tovira/pay/tax/iframe/**'],
    processor: styleSheets,
  },
  {
    files: ['{frame,session,auth-flow,tovira}/**/*.ts', '**/*.css/*.js'],
    plugins: { styles: { rules: { 'space-tokens': spaceTokens } } },
    rules: { 'styles/space-tokens': 'error' },
  },
  {
    files: ['{frame,session,auth-flow,tovira}/**/*.html', '{frame,session,auth-flow,tovira}/**/*.ts/*.html'],
    extends: [angular.configs.templateRecommended, angular.configs.templateAccessibility],
    rules: {
      'no-restricted-syntax': [
        'error',
        {
          selector:
            'Element[name="zuv-list-item"]:not(:has(> BoundEvent)):not(:has(> :matches(TextAttribute, BoundAttribute)[name="tabindex"])):not(:has(Element[name=/^(a|button|input|select|textarea|zuv-button|zuv-image-button|zuv-switch)$/]))',
          message: 'Screen readers take a row for a button. With nothing to press, give it tabindex="-1".',
        },
        {
          selector: 'Element[name="ion-title"]:not(:has(> TextAttribute[name="role"]))',
          message: 'A title is a heading only with role="heading" aria-level="1".',
        },
      ],
    },
  },
);
