/*
 * Pins down which address the content web view opens for a given one: pages of the shell move to
 * the content host, other web addresses stay, and null means there is nothing to open.
 */
import { contentAddress } from './content-address';

/**
 * The expected content addresses take their protocol and port from here.
 */
const phone = { protocol: 'http:', port: '8100' };

// Escapes are decoded where they hide the path, as in `acme%2Fpzr`, but `pay%2Fhub` inside a query
// stays encoded. `%ZZ` is no valid escape, hence null.
test.each([
  [
    'a path',
    '/tovira/index.html?menuItemRedirect=settings',
    'http://content.localhost:8100/tovira/index.html?menuItemRedirect=settings',
  ],
  [
    'a page of the local server',
    'https://localhost/tovira/index.html?inPageRedirect=pay%2Fhub',
    'http://content.localhost:8100/tovira/index.html?inPageRedirect=pay%2Fhub',
  ],
  [
    'an address under another web view',
    'http://navbar.localhost:8100/dev/modal.html',
    'http://content.localhost:8100/dev/modal.html',
  ],
  [
    'a page of the asset folder',
    'file:///android_asset/www/dev/modal.html',
    'http://content.localhost:8100/dev/modal.html',
  ],
  [
    'a workforce path encoded as one piece',
    'http://localhost:8100/acme%2Fpzr%2Fhome%3Ftab%3D1',
    'http://localhost:8100/acme/pzr/home?tab=1',
  ],
  ['the same right behind a host', 'http://acme.localhost:8100%2Fpzr%2Fhome', 'http://acme.localhost:8100/pzr/home'],
  ['a page elsewhere', 'https://example.com/a?b=c%2Fd#e', 'https://example.com/a?b=c%2Fd#e'],
  ['a script', 'javascript:alert(1)', null],
  ['a malformed address', 'http://localhost:8100%2Fa%ZZ', null],
])('%s', (_, address, expected) => {
  expect(contentAddress(address, phone)).toBe(expected);
});
