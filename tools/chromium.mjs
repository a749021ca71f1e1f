import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';
import { fileURLToPath } from 'node:url';

/** A Chromium without windows. Tests need half the CPU time in it. */
export const HEADLESS_SHELL = 'chromium-headless-shell';
const NAMES = [HEADLESS_SHELL, 'chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

const isProgram = path => {
  try {
    accessSync(path, constants.X_OK);
    return path !== '';
  } catch {
    return false;
  }
};

/** The first program on the PATH that has one of these names. */
export function findProgram(...names) {
  const folders = (process.env.PATH ?? '').split(delimiter);
  return folders.flatMap(folder => names.map(name => join(folder, name))).find(isProgram);
}

/** The Chromium to test with: `CHROMIUM_PATH`, or the first one on the PATH; undefined when there is none. */
export const findChromium = () => [process.env.CHROMIUM_PATH ?? ''].find(isProgram) ?? findProgram(...NAMES);

// Angular's tests in a browser need it in `CHROME_BIN` when they start, before any configuration is read.
if (process.argv[1] === fileURLToPath(import.meta.url)) console.log(findChromium() ?? '');
