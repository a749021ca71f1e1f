import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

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
