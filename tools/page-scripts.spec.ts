/*
 * Inspects the finished site in `dist/site`, so a build must come first.
 */
import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';

const site = join(import.meta.dirname, '../dist/site');

/** The classic scripts of a built page, except the main product's handler. */
function scriptsOf(page: string): string[] {
  const markup = readFileSync(join(site, page), 'utf8');
  // Finds only tags in which `src` is the first attribute.
  const addresses = [...markup.matchAll(/<script src="([^"]+)"/g)].map(([, address]) => address!);
  // An address with a leading slash starts at the site's root, any other at the page's folder:
  // `..` drops the file name, so `navbar.js` in `shell/chrome/navbar.html` becomes
  // `shell/chrome/navbar.js`.
  return addresses.map(address => join(site, address.startsWith('/') ? address : join(page, '..', address)));
}

test.each(['shell/chrome/navbar.html', 'shell/chrome/footer.html'])('%s loads only small scripts', page => {
  const sizes = scriptsOf(page).map(script => gzipSync(readFileSync(script)).length);
  expect(sizes.length).toBeGreaterThan(1);
  // The limit is for all scripts of the page together, in bytes after gzip.
  expect(sizes.reduce((sum, size) => sum + size)).toBeLessThan(60_000);
});

test('sources, developer pages and the simulated phone aren’t deployed', () => {
  const pages = 'tovira/{iframe,pluginRunner}.html';
  // `npm run dev` leaves the product app with its sources.
  const sources = '{*,!(tovira)/**/*}.map';
  expect(globSync([sources, 'dev', 'stand-ins', 'modules', 'handlers/example*', pages], { cwd: site })).toEqual([]);
});
