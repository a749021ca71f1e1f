import { spawn } from 'node:child_process';
import { existsSync, globSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { join, relative } from 'node:path';
import { buildAll } from './build.mts';
import { findChromium } from './chromium.mjs';

const root = join(import.meta.dirname, '..');
const reports = join(root, '.cache/test');
const APPS = /^(frame|auth-flow|tovira|handlers\/tov|web-components\/bindings)\//;
const BROWSER = /\.browser\.spec\.tsx?$/;
const VITEST = 'node_modules/vitest/vitest.mjs';
const NG = 'node_modules/@angular/cli/bin/ng.js';

let passed = 0;
let failed = 0;
let broken = false;
const unsteady: string[] = [];

function run(script: string, ...args: string[]): Promise<boolean> {
  return new Promise(resolve => {
    const child = spawn(process.execPath, [script, ...args], { cwd: root, stdio: ['ignore', 'inherit', 'inherit'] });
    child.on('exit', code => resolve(code === 0));
  });
}

/** A check that counts no tests: what it prints stands above, here it only decides the outcome. */
async function check(name: string, script: string, ...args: string[]): Promise<void> {
  if (await run(script, ...args)) return;
  broken = true;
  console.error(`${name} found something to mend, see above.`);
}

interface Report {
  numPassedTests: number;
  numFailedTests: number;
  testResults: { name: string; assertionResults: { fullName: string; status: string; failureMessages: string[] }[] }[];
}

/** The tests that passed only when they were run once more, each with what went wrong first. */
const unsteadyTests = ({ testResults }: Report) =>
  testResults.flatMap(({ name, assertionResults }) =>
    assertionResults
      .filter(({ status, failureMessages }) => status === 'passed' && failureMessages.length > 0)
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
    unsteady.push(...unsteadyTests(results));
  }
  if (!succeeded && !results?.numFailedTests) {
    broken = true;
    console.error(`The ${name} tests did not run to their end, see above.`);
  }
}

/** Which runner has something to do for a folder, a file or a test's name; without one, all have. */
function choose(part: string | undefined) {
  const specs = globSync('**/*.spec.{ts,tsx}', { cwd: root, exclude: ['node_modules/**', 'dist/**'] });
  const chosen = part ? specs.filter(spec => spec.includes(part.replace(/^\.?\//, ''))) : specs;
  const byName = part && chosen.length === 0 ? ['-t', part] : [];
  const files = byName.length ? specs : chosen;
  const listed = part && !byName.length;
  const plain = files.filter(spec => !APPS.test(spec) && !spec.startsWith('journeys/'));
  const journeys = files.filter(spec => spec.startsWith('journeys/'));
  const inApps = files.filter(spec => APPS.test(spec));
  const apps = inApps.filter(spec => !BROWSER.test(spec));
  const appsInBrowser = inApps.filter(spec => BROWSER.test(spec));
  return { byName, plain, journeys, apps, appsInBrowser, listed };
}

const part = process.argv[2];
mkdirSync(reports, { recursive: true });
try {
  await buildAll();
} catch (error) {
  console.error((error as Error).message);
  console.log('0 passed, 0 failed');
  process.exit(1);
}

const { byName, plain, journeys, apps, appsInBrowser, listed } = choose(part);
if (!part) {
  await Promise.all([
    check('Prettier', 'node_modules/prettier/bin/prettier.cjs', '--check', '--log-level=warn', '.'),
    check('ESLint', 'node_modules/eslint/bin/eslint.js', '.'),
    check('The type check', 'node_modules/typescript/bin/tsc', '-p', 'tsconfig.pages.json'),
    check('The type check', 'node_modules/typescript/bin/tsc', '-p', 'tsconfig.node.json'),
    check('The type check', 'node_modules/typescript/bin/tsc', '-p', 'web-components/tembra'),
  ]);
}
if (plain.length) {
  const projects = ['pages', 'node', 'browser'].map(project => `--project=${project}`);
  await runTests('pages', VITEST, 'run', ...projects, ...byName, ...(listed ? plain : []));
}
const filter = (specs: string[]) =>
  byName.length ? [`--filter=${part}`] : listed ? specs.map(spec => `--include=${spec}`) : [];
if (apps.length) await runTests('apps', NG, 'test', 'apps', ...filter(apps));
if (appsInBrowser.length) {
  // Where the Angular builder looks for the browser.
  const chromium = findChromium();
  if (chromium) process.env.CHROME_BIN ??= chromium;
  await runTests('apps-browser', NG, 'run', 'apps:test-browser', ...filter(appsInBrowser));
}
if (journeys.length) {
  await runTests('journeys', VITEST, 'run', '--project=journeys', ...byName, ...(listed ? journeys : []));
}
if (unsteady.length) console.log(`Passed only at the second try, to be mended:\n${unsteady.join('\n')}`);
console.log(`${passed} passed, ${failed} failed`);
process.exitCode = broken || failed > 0 ? 1 : 0;
