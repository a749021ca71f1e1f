import { globSync, readFileSync } from 'node:fs';
import { posix } from 'node:path';

/** "tools/readmes.spec.ts" or "../readmes.spec.ts", but not ".spec.ts" or an address such as "/stand-ins/demo.json". */
const NAMED_FILE = /`((?:\.\.\/)*\w[\w./-]*\.(?:ts|mts|mjs|js|json|html|css|scss))`/g;

const files = globSync('**/*.*', { exclude: name => /(^|\/)(node_modules|dist|\.\w+)$/.test(name) });

test('every file that a README names exists', () => {
  // Most names begin in the README's folder, or below it.
  const endings = new Set(
    files.flatMap(file => file.split('/').map((_, index, parts) => parts.slice(index).join('/'))),
  );
  const readmes = files.filter(file => file.endsWith('README.md'));
  expect(readmes.length).toBeGreaterThan(10);
  const missing = readmes.flatMap(readme =>
    Array.from(readFileSync(readme, 'utf8').matchAll(NAMED_FILE), ([, name]) => name)
      .filter(name => !endings.has(name) && !endings.has(posix.join(posix.dirname(readme), name)))
      .map(name => `${readme}: ${name}`),
  );
  expect(missing).toEqual([]);
});
