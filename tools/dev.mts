// npm run dev -- [area ...]: starts the servers and the unoptimised product app, and rebuilds on every change.
import { spawn, type ChildProcess } from 'node:child_process';
import { once } from 'node:events';
import { mkdirSync, readFileSync, rmSync, watch, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { createInterface } from 'node:readline';
import { context, type PluginBuild } from 'esbuild';
import { SERVER_SCRIPT, buildApp, buildElements, buildPages, forgetBuild, isBuilt, serverBundle } from './build.mts';
import { TRANSLATIONS, writeTranslations } from './translations.mts';

const root = join(import.meta.dirname, '..');
const port = process.env['PORT'] ?? '8100';
const chosenAreas = process.argv.slice(2).map(name => name.replace(/^tovira\/|\/$/g, ''));

/** Matches the lines of "areas.ts" that load an area. The core's areas don't match, so they are always included. */
const AREA_LINE = /^ +(\w+): \{ pages: \w+, load: \(\) => import\('\.\/\1\/.*\n/gm;

/**
 * Writes a copy of "areas.ts" in which a note stands in for the other areas. The configuration "chosen-areas" in
 * angular.json uses it instead.
 */
function writeChosenAreas(): void {
  const source = readFileSync(join(root, 'tovira/areas.ts'), 'utf8');
  const known = ['core', ...Array.from(source.matchAll(AREA_LINE), ([, area]) => area)];
  const unknown = chosenAreas.find(area => !known.includes(area));
  if (unknown) throw new Error(`There is no area "${unknown}". Choose from: ${known.join(', ')}.`);
  const leaveOut = (line: string, area: string) =>
    line.replace(
      /import\(.*\)/,
      `import('../../dev/tovira/left-out.area').then(file => file.leftOut('${[...chosenAreas, area].join(' ')}'))`,
    );
  const copy = source
    .replace(AREA_LINE, (line, area: string) => (chosenAreas.includes(area) ? line : leaveOut(line, area)))
    .replaceAll("'./", "'../../tovira/");
  mkdirSync(join(root, '.cache/dev'), { recursive: true });
  writeFileSync(join(root, '.cache/dev/areas.ts'), copy);
}

let server: ChildProcess | undefined;

async function restartServer(): Promise<void> {
  if (server?.kill()) {
    await once(server, 'exit');
    console.log('The servers start again: everybody is signed out.');
  }
  server = spawn(process.execPath, ['--enable-source-maps', SERVER_SCRIPT], {
    cwd: root,
    env: { ...process.env, PORT: port, COMPRESSION: 'off' },
    // Hides that they are ready, because the app isn't yet.
    stdio: ['ignore', 'ignore', 'inherit'],
  });
}

let typeCheck: ChildProcess | undefined;

/** The bundler only strips types, so it doesn't notice if a server leaves out a new field of a record. */
function checkServerTypes(): void {
  const project = join(root, '.cache/dev/tsconfig.servers.json');
  const config = {
    extends: join(root, 'tsconfig.node.json'),
    compilerOptions: { incremental: true, tsBuildInfoFile: './servers.tsbuildinfo' },
    files: [join(root, 'stand-ins/servers/main.ts')],
    include: [],
  };
  mkdirSync(join(root, '.cache/dev'), { recursive: true });
  writeFileSync(project, JSON.stringify(config));
  typeCheck?.kill();
  typeCheck = spawn(process.execPath, ['node_modules/typescript/bin/tsc', '--pretty', '-p', project], {
    cwd: root,
    stdio: ['ignore', 'inherit', 'inherit'],
  });
}

/** A restart resets the data and signs everyone out. */
async function watchServers(): Promise<void> {
  let running = '';
  const restartOnChange = async ({ errors }: { errors: unknown[] }) => {
    checkServerTypes();
    const script = errors.length ? running : readFileSync(join(root, SERVER_SCRIPT), 'utf8');
    if (script === running) return;
    running = script;
    await restartServer();
  };
  const plugins = [{ name: 'restart', setup: (build: PluginBuild) => build.onEnd(restartOnChange) }];
  await (await context({ ...serverBundle, plugins })).watch();
}

function watchApp(): ChildProcess {
  const configuration = chosenAreas.length ? 'development,chosen-areas' : 'development';
  const options = ['--watch', '--no-progress', `--configuration=${configuration}`];
  const compiler = spawn(process.execPath, ['node_modules/@angular/cli/bin/ng.js', 'build', 'tovira', ...options], {
    cwd: root,
    stdio: ['ignore', 'pipe', 'inherit'],
  });
  console.log('building the app ...');
  forgetBuild('tovira');
  // A page that is still loading the old files would fail.
  rmSync(join(root, 'dist/site/tovira/index.html'), { force: true });
  // Hides the table of file sizes, which is meaningless for an unoptimised build. Errors are on stderr.
  createInterface(compiler.stdout).on('line', line => {
    if (!line.includes('Output location')) return;
    forgetBuild('tovira');
    console.log(`app built: http://localhost:${port} shows it on the phone, with the users and their passwords`);
  });
  return compiler.on('exit', code => process.exit(code ?? 0));
}

/** The compiler doesn't notice changed translations, because the app loads them as files. */
function watchTranslations(): void {
  watch(TRANSLATIONS, () => {
    try {
      writeTranslations();
      writeTranslations(join(root, 'dist/site/tovira/assets/translations'));
    } catch (error) {
      // Usually the file is still being written, and the next change follows at once.
      console.error(`The translations can't be read yet: ${(error as Error).message}`);
    }
  });
}

try {
  if (chosenAreas.length) writeChosenAreas();
  await buildElements();
  writeTranslations();
  // The sign-in app and the drawer's menu aren't rebuilt, because they rarely matter for work on an area.
  const others = (['auth-flow', 'tov-handler'] as const).filter(app => !chosenAreas.length || !isBuilt(app));
  await Promise.all([buildPages(), ...others.map(buildApp)]);
} catch (error) {
  console.error((error as Error).message);
  process.exit(1);
}

const compiler = watchApp();
watchTranslations();
process.on('exit', () => [compiler, server, typeCheck].forEach(child => child?.kill()));
for (const signal of ['SIGINT', 'SIGTERM', 'SIGHUP'] as const) process.on(signal, () => process.exit());
await watchServers();
