// npm test                          format, lint, types, build and all tests
// npm test -- <folder or file> ...  only these tests, and only what they need is built and type-checked
// npm test -- "<words>"             the tests with these words in their name
// npm test -- --lint <folder> ...   only lints these, or everything
// npm test -- --no-build journeys/… against the apps as they are, such as those of a running `npm run dev`
import { spawn } from 'node:child_process';
import { existsSync, globSync, mkdirSync, readFileSync, rmSync, statSync, writeFileSync } from 'node:fs';
import { join, relative } from 'node:path';
import { createInterface } from 'node:readline';
import { parseArgs } from 'node:util';
import { buildAll, buildElements, buildPages, buildServers, isBuilt } from './build.mts';
import { findChromium } from './chromium.mjs';
import { writeTranslations } from './translations.mts';

const root = join(import.meta.dirname, '..');
const reports = join(root, '.cache/test');
const APPS = /^(frame|session|auth-flow|tovira|handlers\/tov|web-components\/bindings)\//;
const BROWSER = /\.browser\.spec\.tsx?$/;
const VITEST = 'node_modules/vitest/vitest.mjs';
const TSC = 'node_modules/typescript/bin/tsc';
const ESLINT = 'node_modules/eslint/bin/eslint.js';
const NG = 'node_modules/@angular/cli/bin/ng.js';
const KNIP = 'node_modules/knip/bin/knip.js';

let passed = 0;
let failed = 0;
/** What went wrong besides failed tests. It is printed at the end, where nobody overlooks it. */
const troubles: string[] = [];
const failures: string[] = [];
const unsteady: string[] = [];
/** Whether checks run in parallel. Then their output is printed line by line, so that it doesn't get mixed up. */
let runsSideBySide = false;

function run(script: string, ...args: string[]): Promise<boolean> {
  const output = runsSideBySide ? 'pipe' : 'inherit';
  return new Promise(resolve => {
    const child = spawn(process.execPath, [script, ...args], { cwd: root, stdio: ['ignore', output, output] });
    for (const stream of [child.stdout, child.stderr]) {
      if (stream) createInterface(stream).on('line', line => console.log(line));
    }
    child.on('close', code => resolve(code === 0));
  });
}

/** Runs a check without tests. Its output is already printed, so only its exit code matters here. */
async function check(name: string, script: string, ...args: string[]): Promise<void> {
  if (!(await run(script, ...args))) troubles.push(`${name} found something to mend, see above.`);
}

interface Report {
  numPassedTests: number;
  numFailedTests: number;
  testResults: { name: string; assertionResults: { fullName: string; status: string; failureMessages: string[] }[] }[];
}

/** The tests that failed at first and finally had this status, each with its first error. */
const troubled = ({ testResults }: Report, ended: 'passed' | 'failed') =>
  testResults.flatMap(({ name, assertionResults }) =>
    assertionResults
      .filter(({ status, failureMessages }) => status === ended && failureMessages.length > 0)
      .map(({ fullName, failureMessages }) => `${relative(root, name)}: ${fullName}\n  ${failureMessages[0]}`),
  );

async function runTests(name: string, script: string, ...args: string[]): Promise<void> {
  const report = join(reports, `${name}.json`);
  rmSync(report, { force: true });
  const [reporter, outputFile] = script === NG ? ['--reporters', '--output-file'] : ['--reporter', '--outputFile'];
  const output = [`${reporter}=default`, `${reporter}=json`, `${outputFile}=${report}`];
  const succeeded = await run(script, ...args, ...output);
  const results = existsSync(report) ? (JSON.parse(readFileSync(report, 'utf8')) as Report) : undefined;
  if (results) {
    passed += results.numPassedTests;
    failed += results.numFailedTests;
    failures.push(...troubled(results, 'failed'));
    unsteady.push(...troubled(results, 'passed'));
  }
  if (!succeeded && !results?.numFailedTests) {
    troubles.push(`The ${name} tests did not run to their end, see above.`);
  }
}

/** A TypeScript project with only these files and their imports. */
function projectOf(name: string, base: string, files: string[]): string {
  const project = join(reports, `tsconfig.${name}.json`);
  const config = { extends: join(root, base), files: files.map(file => join(root, file)), include: [] };
  writeFileSync(project, JSON.stringify(config));
  return project;
}

const find = (pattern: string) =>
  globSync(pattern, { cwd: root, exclude: name => /(^|\/)(node_modules|dist|generated)$/.test(name) }).sort();

async function lint(name: string, paths: string[]): Promise<void> {
  const sources = paths
    .flatMap(path => (statSync(join(root, path)).isDirectory() ? find(`${path}/**/*.{ts,tsx,mts}`) : path))
    .filter(file => /\.(tsx?|mts)$/.test(file));
  // The process reads the file at startup, which is before `check` first awaits anything.
  process.env['LINT_PROJECT'] = projectOf(`lint-${name}`, 'tsconfig.node.json', sources);
  await check('ESLint', ESLINT, '--no-warn-ignored', '--no-error-on-unmatched-pattern', ...paths);
}

/** Lints everything in three parts: a single process would take minutes, and more memory than Node allows. */
async function lintAll(): Promise<void> {
  const product = find('tovira/*');
  await Promise.all([
    check('Knip', KNIP, '--config=knip.config.mts', '--reporter=compact', '--no-config-hints'),
    lint(
      'rest',
      find('*').filter(path => path !== 'tovira'),
    ),
    ...[0, 1].map(share =>
      lint(
        `product-${share}`,
        product.filter((_path, index) => index % 2 === share),
      ),
    ),
  ]);
}

const checkFormat = () =>
  check('Prettier', 'node_modules/prettier/bin/prettier.cjs', '--check', '--log-level=warn', '.');

async function checkTypes(): Promise<void> {
  for (const project of ['tsconfig.pages.json', 'tsconfig.node.json', 'web-components/tembra']) {
    await check('The type check', TSC, '-p', project);
  }
}

/** Vitest only strips types. `ng test` checks those of the apps, and the build those of the elements. */
async function checkTypesOf(specs: string[]): Promise<void> {
  const inNode = specs.filter(spec => /^(stand-ins\/(servers|records)|journeys|tools)\//.test(spec));
  const inPages = specs.filter(spec => !inNode.includes(spec) && !spec.startsWith('web-components/'));
  if (inNode.length) await check('The type check', TSC, '-p', projectOf('node', 'tsconfig.node.json', inNode));
  if (inPages.length) await check('The type check', TSC, '-p', projectOf('pages', 'tsconfig.pages.json', inPages));
}

/** Which test runners are needed for these folders, files or test names. Without arguments, all of them. */
function choose(parts: string[]) {
  const specs = find('**/*.spec.{ts,tsx}');
  // "tovira/time" must not match "tovira/timesheets".
  const isFolder = (part: string) => statSync(join(root, part), { throwIfNoEntry: false })?.isDirectory();
  const matching = (part: string) =>
    specs.filter(spec => (isFolder(part) ? spec.startsWith(`${part}/`) : spec.includes(part)));
  let files = parts.length ? [...new Set(parts.flatMap(matching))] : specs;
  let name = '';
  if (!files.length && !parts.some(part => existsSync(join(root, part)))) {
    name = parts.join(' ');
    files = specs.filter(spec => readFileSync(join(root, spec), 'utf8').includes(name));
  }
  const plain = files.filter(spec => !APPS.test(spec) && !spec.startsWith('journeys/'));
  const journeys = files.filter(spec => spec.startsWith('journeys/'));
  const inApps = files.filter(spec => APPS.test(spec));
  const apps = inApps.filter(spec => !BROWSER.test(spec));
  const appsInBrowser = inApps.filter(spec => BROWSER.test(spec));
  return { name, files, plain, journeys, apps, appsInBrowser };
}

async function buildFor(specs: string[]): Promise<void> {
  if (specs.some(spec => spec.startsWith('journeys/'))) {
    if (!options['no-build']) return buildAll();
    if (!isBuilt('tovira'))
      throw new Error('There is no product app yet. "npm run dev" says "app built" when it is there.');
    return void (await buildServers());
  }
  if (specs.some(spec => !spec.startsWith('stand-ins/'))) await buildElements();
  if (specs.includes('tools/page-scripts.spec.ts')) await buildPages();
}

/** Each function runs the chosen tests of one kind, if there are any. */
function runnersOf({ name, plain, apps, appsInBrowser, journeys }: ReturnType<typeof choose>, all: boolean) {
  const vitestFilter = (specs: string[]) => (name ? [...specs, '-t', name] : specs);
  const ngFilter = (specs: string[]) =>
    all ? [] : [...specs.map(spec => `--include=${spec}`), ...(name ? [`--filter=${name}`] : [])];
  const runJourneys = async (kind: string, specs: string[]) => {
    if (specs.length) await runTests(kind, VITEST, 'run', '--project=journeys', ...vitestFilter(specs));
  };
  return {
    async runPlain(): Promise<void> {
      if (!plain.length) return;
      const projects = ['pages', 'node', 'browser'].map(project => `--project=${project}`);
      await runTests('pages', VITEST, 'run', ...projects, ...(all ? [] : vitestFilter(plain)));
    },
    async runApps(): Promise<void> {
      if (apps.length) await runTests('apps', NG, 'test', 'apps', ...ngFilter(apps));
    },
    async runAppsInBrowser(): Promise<void> {
      if (!appsInBrowser.length) return;
      // Where the Angular builder looks for the browser.
      const chromium = findChromium();
      if (chromium) process.env.CHROME_BIN ??= chromium;
      await runTests('apps-browser', NG, 'run', 'apps:test-browser', ...ngFilter(appsInBrowser));
    },
    runPageWalks: () => runJourneys('page-walks', journeys.filter(isPageWalk)),
    runOtherJourneys: () =>
      runJourneys(
        'journeys',
        journeys.filter(spec => !isPageWalk(spec)),
      ),
  };
}

/** These open all pages of a company, which takes minutes. */
const isPageWalk = (spec: string) => spec.startsWith('journeys/pages-');

async function test(parts: string[]): Promise<void> {
  const chosen = choose(parts);
  const tests = runnersOf(chosen, !parts.length);
  if (!chosen.files.length) throw new Error(`No test has "${parts.join(' ')}" in its folder, file or name.`);
  if (parts.length) {
    await buildFor(chosen.files);
    await checkTypesOf([...chosen.plain, ...chosen.journeys]);
    for (const runKind of Object.values(tests)) await runKind();
    return;
  }
  runsSideBySide = true;
  const format = checkFormat();
  await buildElements();
  writeTranslations();
  await buildPages();
  // The journeys take longest and need the apps, so everything else that is not a test waits for these.
  const build = buildAll();
  const components = Promise.all([tests.runPlain().then(tests.runAppsInBrowser), tests.runApps()]);
  const ends = await Promise.allSettled([
    format,
    components,
    build.then(tests.runPageWalks),
    Promise.all([build, components]).then(tests.runOtherJourneys),
    build.catch(() => undefined).then(() => Promise.all([lintAll(), checkTypes()])),
  ]);
  for (const end of ends) if (end.status === 'rejected') throw end.reason;
}

const { values: options, positionals } = parseArgs({
  options: { lint: { type: 'boolean' }, 'no-build': { type: 'boolean' } },
  allowPositionals: true,
});
const parts = positionals.map(part => part.replace(/^\.?\/|\/$/g, ''));
mkdirSync(reports, { recursive: true });
try {
  if (!options.lint) await test(parts);
  else if (parts.length) await lint('chosen', parts);
  else await lintAll();
} catch (error) {
  troubles.push((error as Error).message);
}
if (runsSideBySide && failures.length) console.log(`Failed:\n${failures.join('\n')}`);
if (unsteady.length) console.log(`Passed only at the second try, to be mended:\n${unsteady.join('\n')}`);
if (troubles.length) console.log(troubles.join('\n'));
if (!options.lint) console.log(`${passed} passed, ${failed} failed`);
process.exitCode = troubles.length > 0 || failed > 0 ? 1 : 0;
