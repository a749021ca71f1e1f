import { execFile } from 'node:child_process';
import { createHash } from 'node:crypto';
import {
  cpSync,
  existsSync,
  globSync,
  mkdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import { dirname, join, relative } from 'node:path';
import { promisify } from 'node:util';
import { build as bundle, transform, type BuildOptions } from 'esbuild';
import { heaviestSources } from './heaviest-sources.mts';
import { addPrefixes, SCRIPT_TARGETS } from './oldest-browsers.mjs';
import { isForDevelopers, PAGE_SCRIPTS } from './page-scripts.mts';
import { writeTranslations } from './translations.mts';

const root = join(import.meta.dirname, '..');
/** What is deployed. */
const site = join(root, 'dist/site');
/** What only the stand-in servers serve, beside the site. */
const developerSite = join(root, 'dist/stand-ins/site');
const stamps = join(root, '.cache/build');

// Child processes start faster with a shared compile cache.
process.env['NODE_COMPILE_CACHE'] ??= join(root, '.cache/node');
// Rollup splits the code into fewer files than Rolldown, so a page's first opening loads 20 kB less.
process.env['NG_BUILD_CHUNKS_ROLLDOWN'] ??= 'false';

interface Step {
  name: string;
  /** The step runs again if these files or folders have changed. */
  inputs: string[];
  /** The step's output. The step always runs if any of it is missing. */
  outputs: string[];
  run: () => Promise<void>;
}

const run = async (script: string, ...args: string[]) => {
  try {
    const options = { cwd: root, maxBuffer: 64 * 1024 * 1024 };
    const { stdout, stderr } = await promisify(execFile)(process.execPath, [script, ...args], options);
    return stdout + stderr;
  } catch (error) {
    const { stdout, stderr } = error as { stdout?: string; stderr?: string };
    throw new Error([stdout, stderr].filter(Boolean).join('\n') || String(error));
  }
};
const ng = (project: string) => run('node_modules/@angular/cli/bin/ng.js', 'build', project);

const secondsSince = (start: number) => ((Date.now() - start) / 1000).toFixed(1);

/** A hash of the inputs. Tests are ignored, because they aren't built. */
function fingerprint(inputs: string[]): string {
  const hash = createHash('sha256');
  for (const input of inputs) {
    const path = join(root, input);
    if (!existsSync(path)) continue;
    const files = statSync(path).isDirectory()
      ? globSync('**/*', {
          cwd: path,
          exclude: name => /(^|\/)(dist|node_modules|generated|components\.d\.ts)$|\.spec\.tsx?$/.test(name),
        })
          .sort()
          .map(file => join(path, file))
      : [path];
    for (const file of files) {
      if (statSync(file).isFile()) hash.update(file.slice(root.length)).update(readFileSync(file));
    }
  }
  return hash.digest('hex');
}

async function runIfChanged({ name, inputs, outputs, run }: Step): Promise<void> {
  const stamp = join(stamps, name);
  const now = fingerprint(['package-lock.json', 'tsconfig.base.json', '.browserslistrc', ...inputs]);
  const isDone = existsSync(stamp) && readFileSync(stamp, 'utf8') === now;
  if (isDone && outputs.every(output => existsSync(join(root, output)))) return;
  const start = Date.now();
  rmSync(stamp, { force: true });
  mkdirSync(stamps, { recursive: true });
  await run();
  writeFileSync(stamp, now);
  console.log(`built ${name} in ${secondsSince(start)} s`);
}

/** Where a file of the plain pages goes. Source maps contain all the sources, so they aren't deployed. */
const placeOf = (file: string) => join(isForDevelopers(file) || file.endsWith('.map') ? developerSite : site, file);

/** Removes the plain pages of earlier builds, which would be deployed, too. Angular does this for the apps. */
function removePages(): void {
  const kept = ['handlers', 'web-components', ...Object.values(APPS).map(({ output }) => dirname(output))];
  for (const path of globSync('{*,handlers/*}', { cwd: site })) {
    if (!kept.includes(path)) rmSync(join(site, path), { recursive: true });
  }
  rmSync(developerSite, { recursive: true, force: true });
}

const RECOVERY = 'shell/common/recover-lost-files.html';

/** The script must be in the page itself: any other file may be lost, too. */
function insertRecovery(page: string): void {
  const script = readFileSync(join(root, RECOVERY), 'utf8');
  writeFileSync(
    page,
    readFileSync(page, 'utf8').replace('<!-- recover-lost-files -->', () => script),
  );
}

/** The shell's pages, the handlers, the developer pages and the phone: plain pages with classic scripts. */
async function bundlePages(): Promise<void> {
  removePages();
  const folders = ['shell', 'plugins', 'handlers', 'dev', 'stand-ins/phone', 'stand-ins/form-engine'];
  for (const folder of folders) {
    for (const file of globSync(`${folder}/**/*.{html,css,svg,png,json}`, {
      cwd: root,
      exclude: ['handlers/tov/**', 'dev/modules/**', 'dev/tovira/**', RECOVERY],
    })) {
      cpSync(join(root, file), placeOf(file));
      if (file.endsWith('.html')) insertRecovery(placeOf(file));
      if (file.endsWith('.css')) {
        writeFileSync(placeOf(file), await addPrefixes(readFileSync(join(root, file), 'utf8'), join(root, file)));
      }
    }
  }
  const { compileAsync } = await import('sass-embedded');
  const { css } = await compileAsync(join(root, 'shell/chrome/fonts.scss'), { style: 'compressed' });
  writeFileSync(join(site, 'shell/chrome/fonts.css'), css);
  // The workforce module's folder.
  cpSync(join(root, 'dev/modules'), join(developerSite, 'modules'), { recursive: true });
  for (const page of globSync('*.html', { cwd: join(root, 'dev/tovira') }))
    cpSync(join(root, 'dev/tovira', page), join(developerSite, 'tovira', page));
  cpSync(join(root, 'web-components/dist/examples.json'), join(developerSite, 'web-components/dist/examples.json'));
  // The iframe for the withholding form engine.
  cpSync(join(root, 'tovira/pay/tax/iframe/iframe.css'), join(site, 'withholding-form-iframe/iframe/iframe.css'));
  // Fallback for the apps if a language's own file can't be loaded.
  cpSync(join(root, 'frame/language/translations/en.json'), join(site, 'assets/translations/en.json'));
  // Both apps refer to these icons by their path on the server.
  cpSync(join(root, 'auth-flow/assets/icons'), join(site, 'assets/icons'), { recursive: true });
  cpSync(join(root, 'stand-ins/content-delivery'), site, { recursive: true });
  await Promise.all(
    Object.entries(PAGE_SCRIPTS).map(async ([script, entry]) => {
      const { outputFiles } = await bundle({
        absWorkingDir: root,
        entryPoints: [entry],
        outfile: join(site, script),
        write: false,
        bundle: true,
        format: 'iife',
        target: SCRIPT_TARGETS,
        minify: true,
        sourcemap: true,
        tsconfig: 'tsconfig.base.json',
        logLevel: 'error',
      });
      for (const { path, contents } of outputFiles) {
        const place = placeOf(relative(site, path));
        mkdirSync(dirname(place), { recursive: true });
        writeFileSync(place, contents);
      }
    }),
  );
}

export const SERVER_SCRIPT = 'dist/stand-ins/server.mjs';

export const serverBundle: BuildOptions = {
  absWorkingDir: root,
  entryPoints: ['stand-ins/servers/main.ts'],
  outfile: SERVER_SCRIPT,
  bundle: true,
  format: 'esm',
  platform: 'node',
  target: 'node24',
  packages: 'external',
  sourcemap: true,
  tsconfig: 'tsconfig.base.json',
  logLevel: 'error',
};

/** Runs every time, because that is faster than finding out what has changed. */
export const buildServers = () => bundle(serverBundle);

/** This file changes whenever the elements are rebuilt. */
const ELEMENTS = 'web-components/dist/sources.sha256';
/** Generated before each build, and included in the apps' output. */
const TRANSLATIONS = 'dist/translations';
const SHARED = [
  'frame',
  'session',
  'shell/common',
  'plugins',
  'web-components/bindings',
  'angular.json',
  'tsconfig.apps.json',
];

/**
 * Runs first, because everything else compiles against the elements. The script itself checks whether they are up to
 * date.
 */
export async function buildElements(): Promise<void> {
  const start = Date.now();
  const before = fingerprint([ELEMENTS]);
  await run('tools/build-elements.mjs');
  if (fingerprint([ELEMENTS]) !== before) console.log(`built elements in ${secondsSince(start)} s`);
}

export async function buildPages(): Promise<void> {
  await runIfChanged({
    name: 'pages',
    inputs: [
      'shell',
      'plugins',
      'handlers',
      'dev',
      'stand-ins/phone',
      'stand-ins/form-engine',
      // These files are shared with the servers.
      'stand-ins/servers/french-texts.ts',
      'stand-ins/records/workplace.ts',
      'frame/contracts/workforce-api.ts',
      'tovira/pay/tax/iframe',
      'frame/language/translations/en.json',
      'auth-flow/assets/icons',
      'stand-ins/content-delivery',
      'tools/page-scripts.mts',
      ELEMENTS,
    ],
    outputs: ['assets/translations/en.json', ...Object.keys(PAGE_SCRIPTS)].map(file => relative(root, placeOf(file))),
    run: bundlePages,
  });
  await runIfChanged({
    name: 'tembra',
    inputs: [ELEMENTS],
    outputs: ['dist/site/web-components/dist/tembra/tembra.esm.js'],
    run: async () => {
      rmSync(join(site, 'web-components'), { recursive: true, force: true });
      const library = 'web-components/dist/tembra';
      cpSync(join(root, library), join(site, library), { recursive: true });
    },
  });
}

const APPS = {
  'auth-flow': { inputs: ['auth-flow', ELEMENTS, TRANSLATIONS], output: 'auth-flow/index.html' },
  tovira: { inputs: ['tovira', 'auth-flow', ELEMENTS, TRANSLATIONS], output: 'tovira/index.html' },
  'tov-handler': {
    inputs: ['handlers', 'shell/chrome', 'tovira/pages.ts', 'tovira/core/menu'],
    output: 'handlers/tov/main.js',
  },
};
type AppName = keyof typeof APPS;

export const isBuilt = (app: AppName) => existsSync(join(site, APPS[app].output));

/**
 * Call this before writing other files into the app's output folder, so that the next build doesn't treat them as up to
 * date.
 */
export const forgetBuild = (app: AppName) => rmSync(join(stamps, app), { force: true });

/**
 * Angular joins the parts of a script after it has shortened their names, and adds numbers to those that clash.
 * Shortening them again saves 2 to 3 % of the compressed size.
 */
const minifyAgain = (folder: string) =>
  Promise.all(
    globSync('*.js', { cwd: folder }).map(async script => {
      const path = join(folder, script);
      const options = { minify: true, format: 'esm', target: SCRIPT_TARGETS } as const;
      const { code } = await transform(readFileSync(path, 'utf8'), options);
      writeFileSync(path, code);
    }),
  );

export const buildApp = (app: AppName) =>
  runIfChanged({
    name: app,
    inputs: [...APPS[app].inputs, ...SHARED],
    outputs: [`dist/site/${APPS[app].output}`],
    run: async () => {
      const output = await ng(app);
      renameSync(join(site, dirname(APPS[app].output), 'browser-stats.json'), join(stamps, `${app}-stats.json`));
      await minifyAgain(join(site, dirname(APPS[app].output)));
      if (APPS[app].output.endsWith('.html')) insertRecovery(join(site, APPS[app].output));
      // With an error instead of a warning, there would be no statistics that say what weighs most.
      const [excess] = /bundle initial exceeded.*total of [\d.]+ .B/.exec(output) ?? [];
      if (excess) throw new Error(`${app}: ${excess}. Most of it comes from\n${heaviestSources(app)}`);
    },
  });

/** Builds everything that has changed since the last build. */
export async function buildAll(): Promise<void> {
  await buildElements();
  writeTranslations();
  await Promise.all([buildPages(), buildServers(), ...(Object.keys(APPS) as AppName[]).map(buildApp)]);
}

if (import.meta.main) {
  await buildAll().catch((error: Error) => {
    console.error(error.message);
    process.exitCode = 1;
  });
}
