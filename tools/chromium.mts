import { accessSync, constants } from 'node:fs';
import { delimiter, join } from 'node:path';

const NAMES = ['chromium', 'chromium-browser', 'google-chrome', 'google-chrome-stable'];

/** The Chromium to test with: `CHROMIUM_PATH`, or the first one on the PATH; undefined when there is none. */
export function findChromium(): string | undefined {
  const candidates = (process.env['PATH'] ?? '')
    .split(delimiter)
    .flatMap(folder => NAMES.map(name => join(folder, name)));
  return [process.env['CHROMIUM_PATH'], ...candidates].find(path => {
    try {
      accessSync(path ?? '', constants.X_OK);
      return !!path;
    } catch {
      return false;
    }
  });
}

export function chromiumPath(): string {
  const path = findChromium();
  if (!path) throw new Error('No Chromium found: install one, or set CHROMIUM_PATH to it.');
  return path;
}
