// Builds the design system: the elements, their types, their Angular wrappers, and the files they load.
// Does nothing when no source has changed since the last build; --force builds in any case.
import { spawnSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync } from 'node:fs';
import { appendFile, glob, mkdir, readFile, rm, writeFile } from 'node:fs/promises';
import { basename, join, resolve } from 'node:path';
import { designSystemVersion } from '../web-components/tembra/utils/version.ts';
import { buildIcons } from './build-icons.mjs';
import { buildTokens } from './build-tokens.mjs';
import {
  patchLoader,
  patchRuntime,
  patchStandaloneRuntime,
  patchVersion,
  patchWrappers,
} from './patch-compiled-elements.mjs';

const root = resolve(import.meta.dirname, '..');
const source = join(root, 'web-components/tembra');
const dist = join(root, 'web-components/dist');
const wrappers = join(root, 'web-components/bindings/generated');
const allWrappers = join(wrappers, 'elements.ts');
const stamp = join(dist, 'sources.sha256');
/** The version number of the build that pages load as a single script. */
const STANDALONE_VERSION = '5.6.1';
/** The elements on the product app's first screen. */
const FIRST_SCREEN = ['zuv-tembra-shell', 'zuv-icon', 'zuv-button', 'zuv-badge', 'zuv-live-region'];
/**
 * The elements above, and those that the sign-in, the home page and their dialogs use, including inside other elements.
 */
const DEFINED_AT_START = [
  ...FIRST_SCREEN,
  'zuv-backdrop',
  'zuv-button-group',
  'zuv-carousel',
  'zuv-divider',
  'zuv-img',
  'zuv-input',
  'zuv-item',
  'zuv-list',
  'zuv-progress-circular',
  'zuv-switch',
  'zuv-textarea',
];
/** The icons of the home page and the tab bar. As separate files, their HTTP headers would be larger than the icons. */
const FIRST_ICONS = [
  'airplane-sharp',
  'alarm-outline',
  'calendar-outline',
  'chat',
  'close',
  'document',
  'gift-outline',
  'heart',
  'help',
  'home-sharp',
  'logo-usd',
  'menu-caret-right',
  'newspaper-outline',
  'notifications-outline',
  'notifications-sharp',
  'people',
  'people-circle',
  'person-sharp',
  'school',
  'search',
  'search-sharp',
  'settings-sharp',
  'time-outline',
];

const started = performance.now();
const sources = await hashSources();
const isCurrent = (await read(stamp)) === sources && existsSync(allWrappers);
if (isCurrent && !process.argv.includes('--force')) {
  console.log('Elements are up to date.');
} else {
  await buildTokens();
  await compile();
  await Promise.all([
    finishTypes(),
    splitWrappers(),
    patchVersion(join(dist, 'tembra'), designSystemVersion, STANDALONE_VERSION).then(() =>
      patchStandaloneRuntime(join(dist, 'tembra')),
    ),
    patchRuntime(join(dist, 'esm')).then(writeFirstScreen),
    copyTexts().then(splitLoader),
    buildIcons().then(writeFirstIcons),
    collectExamples(),
  ]);
  await writeFile(stamp, sources);
  console.log(`Built the elements in ${((performance.now() - started) / 1000).toFixed(1)} s.`);
}

async function hashSources() {
  const files = [
    'tools/build-elements.mjs',
    'tools/build-icons.mjs',
    'tools/build-tokens.mjs',
    'tools/oldest-browsers.mjs',
    'tools/patch-compiled-elements.mjs',
    '.browserslistrc',
    'web-components/sass-plugin.mjs',
    'package-lock.json',
  ].map(file => join(root, file));
  for await (const file of glob('**/*.*', { cwd: source, exclude: name => name === 'generated' })) {
    if (!/components\.d\.ts$|\.spec\.tsx?$/.test(file)) files.push(join(source, file));
  }
  const hash = createHash('sha256');
  for (const file of files.sort()) hash.update(file.slice(root.length)).update((await read(file)) ?? '');
  return hash.digest('hex');
}

async function compile() {
  // Removes the files of deleted elements.
  await rm(wrappers, { recursive: true, force: true });
  let result = runCompiler();
  const types = join(source, 'components.d.ts');
  if (result.status !== 0 && existsSync(types)) {
    // The first run checked against the types of the last build, which lack new elements. Now those types exist.
    await rm(types);
    result = runCompiler();
  }
  const { status, stdout, stderr } = result;
  if (status !== 0) {
    console.error(stdout + stderr);
    process.exit(status ?? 1);
  }
  const warnings = stdout.indexOf('[ WARN');
  if (warnings >= 0) console.warn(stdout.slice(warnings));
}

/** Doesn't use workers: loading the compiler in each takes longer than the work they would take over. */
function runCompiler() {
  const stencil = join(root, 'node_modules/@stencil/core/bin/stencil');
  return spawnSync(
    process.execPath,
    [stencil, 'build', '--config', join(source, 'stencil.config.ts'), '--max-workers=0'],
    {
      cwd: source,
      encoding: 'utf8',
    },
  );
}

/** Puts the types next to the script, so that imports find them. */
async function finishTypes() {
  await writeFile(join(dist, 'index.d.ts'), "export * from './types/index';\n");
}

/**
 * The generator writes all wrappers into one file. This splits it into one file for each element, so that apps include
 * only those they use.
 */
async function splitWrappers() {
  const [head, ...classes] = patchWrappers(await readFile(allWrappers, 'utf8')).split(/^(?=@ProxyCmp\()/m);
  const tags = await Promise.all(
    classes.map(async code => {
      const { tag } = /selector: '(?<tag>[^']+)'/.exec(code).groups;
      await writeFile(join(wrappers, `${tag}.ts`), head + code);
      return tag;
    }),
  );
  await writeFile(allWrappers, tags.map(tag => `export * from './${tag}';\n`).join(''));
}

/**
 * An app that imports "tembra/first-screen" has these elements in its main script. The loader would fetch them as about
 * twenty small files, which compress badly. The module registers them in the runtime's own list of loaded files.
 */
async function writeFirstScreen(runtime) {
  const imports = [`import { fetchedBundles } from './esm/${basename(runtime)}';\n`];
  const bundles = [];
  const missing = new Set(FIRST_SCREEN);
  for await (const file of glob('*.entry.js', { cwd: join(dist, 'esm') })) {
    const code = await readFile(join(dist, 'esm', file), 'utf8');
    const holds = tag => new RegExp(` as ${tag.replaceAll('-', '_')}\\b`).test(code);
    for (const tag of missing) if (holds(tag)) missing.delete(tag);
    if (holds('zuv-tembra-shell')) {
      // Created lazily, because the app's texts aren't registered yet, and the element would load its own.
      imports.push(`import './esm/${file}';\n`);
    } else if (FIRST_SCREEN.some(holds)) {
      imports.push(`import * as bundle${bundles.length} from './esm/${file}';\n`);
      bundles.push(`fetchedBundles.set('${basename(file, '.entry.js')}', bundle${bundles.length});\n`);
    }
    // Only the sign-in has an input field, but the helpers that it shares with other elements are too small for
    // separate files. The build leaves out imports that nothing uses.
    if (holds('zuv-input')) {
      const helpers = [...code.matchAll(/^import \{ (.+) \} from '\.\/.+';$/gm)];
      imports.push(...helpers.map(([line]) => `${line.replace('./', './esm/')}\n`));
      const names = helpers.flatMap(([, names]) => names.split(', ')).map(name => name.split(' as ').pop());
      bundles.push(`fetchedBundles.set('helpers', [${names}]);\n`);
    }
  }
  if (missing.size) throw new Error(`No file in dist/esm exports ${[...missing].join(' or ')} of FIRST_SCREEN.`);
  await writeFile(join(dist, 'first-screen.js'), [...imports.sort(), ...bundles].join(''));
  await writeFile(join(dist, 'first-screen.d.ts'), 'export {};\n');
}

/** An app that imports "tembra/first-icons" has these drawings in its main script. */
async function writeFirstIcons() {
  const drawings = await Promise.all(
    FIRST_ICONS.map(async name => [name, await readFile(join(dist, `tembra/svg/${name}.svg`), 'utf8')]),
  );
  await writeFile(
    join(dist, 'first-icons.js'),
    `const icons = (window.zuvIconMap ??= new Map());
for (const [name, svg] of ${JSON.stringify(drawings)}) icons.set(name, 'data:image/svg+xml,' + encodeURIComponent(svg));
`,
  );
  await writeFile(join(dist, 'first-icons.d.ts'), 'export {};\n');
}

/**
 * The loader's table with the members of all elements is 10 kB. "start-loader" and "later-loader" contain a part of it
 * each. "later-loader" also adds the English texts; the elements of the first screen have theirs built in.
 */
async function splitLoader() {
  const loader = await readFile(join(dist, 'esm/loader.js'), 'utf8');
  const isAtStart = ([, elements]) => elements.some(([, tag]) => DEFINED_AT_START.includes(tag));
  const parts = { 'start-loader': isAtStart, 'later-loader': bundle => !isAtStart(bundle) };
  for (const [name, isPart] of Object.entries(parts)) {
    await writeFile(join(dist, `esm/${name}.js`), patchLoader(loader, isPart));
    await writeFile(join(dist, `esm/${name}.d.ts`), 'export function defineCustomElements(): Promise<void>;\n');
  }
  const texts = await readFile(join(dist, 'tembra/localization/translations/zuv/zuv.en-US.json'), 'utf8');
  await appendFile(join(dist, 'esm/later-loader.js'), `\nexport const englishTexts = ${texts};\n`);
  await appendFile(
    join(dist, 'esm/later-loader.d.ts'),
    'export const englishTexts: Record<string, Record<string, Record<string, string>>>;\n',
  );
}

/** Removes the descriptions, which are for translators and make up half of each table. */
async function copyTexts() {
  const sharedWith = {
    'zuv.en-US.json': ['zuv.json', 'zuv.en-CA.json', 'zuv.en-GB.json'],
    'zuv.es-MX.json': ['zuv.es-PR.json', 'zuv.es-US.json'],
    'zuv.fil-PH.json': ['zuv.tl-PH.json'],
    'zuv.zh-CN.json': ['zuv.za-CN.json'],
  };
  const folder = join(dist, 'tembra/localization/translations/zuv');
  const tables = join(source, 'foundation/texts/tables');
  await mkdir(folder, { recursive: true });
  for await (const file of glob('*.json', { cwd: tables })) {
    const table = JSON.parse(await readFile(join(tables, file), 'utf8'));
    const texts = JSON.stringify(table, (key, value) => (key === 'description' ? undefined : value));
    for (const name of [file, ...(sharedWith[file] ?? [])]) await writeFile(join(folder, name), texts);
  }
}

/** Collects the examples next to the elements' sources, for the page that shows all elements. */
async function collectExamples() {
  const examples = [];
  for await (const file of glob('**/*.example.html', { cwd: source })) {
    examples.push({ element: basename(file, '.example.html'), markup: await readFile(join(source, file), 'utf8') });
  }
  examples.sort((a, b) => a.element.localeCompare(b.element));
  await mkdir(dist, { recursive: true });
  await writeFile(join(dist, 'examples.json'), JSON.stringify(examples));
}

async function read(file) {
  return readFile(file, 'utf8').catch(() => undefined);
}
