// Runs before "npm start" and "npm test" with the installed Node version, when there may be no packages yet.
import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fileURLToPath } from 'node:url';

const root = join(dirname(fileURLToPath(import.meta.url)), '..');
const stamp = join(root, 'node_modules', '.installed');

function stop(sentence) {
  console.error(sentence);
  process.exit(1);
}

function run(command, args) {
  // On Windows, npm is a command script, which only works in a shell.
  execFileSync(command, args, { cwd: root, stdio: 'inherit', shell: process.platform === 'win32' });
}

/** Returns false if they were there already. */
function installPackages() {
  // Not package.json: a new script there needs no new packages.
  const wanted = createHash('sha256')
    .update(readFileSync(join(root, 'package-lock.json')))
    .digest('hex');
  if (existsSync(stamp) && readFileSync(stamp, 'utf8') === wanted) return false;
  console.log('Installing the packages ...');
  try {
    run('npm', ['ci', '--no-audit', '--no-fund', '--loglevel=error']);
  } catch {
    stop('The packages could not be installed: check the connection to the npm registry and run the command again.');
  }
  mkdirSync(dirname(stamp), { recursive: true });
  writeFileSync(stamp, wanted);
  return true;
}

async function installBrowsers(isFirstTime) {
  const { findChromium, findProgram, HEADLESS_SHELL } = await import('./chromium.mjs');
  const { WEBKIT_PACKAGES, findWebKit } = await import('./webkit.mjs');
  const isMissing = !findChromium() || !findWebKit();
  // Any other Chromium will do, so this isn't tried again each time.
  const mayBeFaster = isFirstTime && !process.env.CHROMIUM_PATH && !findProgram(HEADLESS_SHELL);
  if ((isMissing || mayBeFaster) && findProgram('apt-get') && process.getuid?.() === 0) {
    console.log('Installing the browsers for the tests ...');
    const apt = (...args) => {
      try {
        run('apt-get', args);
      } catch {
        // If a browser is still missing, the code below or the WebKit journey reports it.
      }
    };
    apt('update', '-qq');
    apt('install', '-y', '-qq', HEADLESS_SHELL);
    if (!findChromium()) apt('install', '-y', '-qq', 'chromium');
    if (!findWebKit()) apt('install', '-y', '-qq', '--no-install-recommends', ...WEBKIT_PACKAGES);
  }
  if (!findChromium()) stop('The tests need a Chromium: install one, or set CHROMIUM_PATH to where it is.');
}

if (Number(process.versions.node.split('.')[0]) < 20) {
  stop(`Node.js 20 or newer is needed, this is ${process.versions.node}: install it from your system's packages.`);
}
const isFirstTime = installPackages();
if (process.argv.includes('--browser')) await installBrowsers(isFirstTime);
