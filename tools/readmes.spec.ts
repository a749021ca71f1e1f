/*
 * Looks up the file names that stand in backticks in the READMEs, and lists those for which no
 * matching file contains the named part.
 */
import { globSync, readFileSync } from 'node:fs';
import { posix } from 'node:path';

/** "tools/readmes.spec.ts" or "../readmes.spec.ts", but not ".spec.ts" or an address such as "/stand-ins/demo.json". */
const NAMED_FILE = /(?:`([\w$]+)` in )?`((?:\.\.\/)*\w[\w./-]*\.(?:ts|mts|mjs|js|json|html|css|scss))`/g;

const files = globSync('**/*.*', { exclude: name => /(^|\/)(node_modules|dist|\.\w+)$/.test(name) });

test('every file that a README names exists, and contains what the README says is in it', () => {
  const readmes = files.filter(file => file.endsWith('README.md'));
  // Without this, a pattern that finds no README would let the test pass with nothing checked.
  expect(readmes.length).toBeGreaterThan(10);
  const missing = readmes.flatMap(readme =>
    Array.from(readFileSync(readme, 'utf8').matchAll(NAMED_FILE), ([, part = '', name]) => ({ part, name }))
      .filter(({ part, name }) => {
        // Most names begin in the README's folder, or below it.
        const path = posix.join(posix.dirname(readme), name);
        // The added slashes make whole path segments match: "demo.ts" fits "tools/demo.ts", but
        // not "tools/my-demo.ts".
        const named = files.filter(file => file === path || `/${file}`.endsWith(`/${name}`));
        return !named.some(file => readFileSync(file, 'utf8').includes(part));
      })
      .map(({ part, name }) => `${readme}: ${part} in ${name}`),
  );
  expect(missing).toEqual([]);
});
