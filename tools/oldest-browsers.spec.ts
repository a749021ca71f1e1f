/*
 * Checks the built scripts rather than the sources, so the elements must be built first.
 */
import { globSync, readFileSync } from 'node:fs';

test('every built element has the prefixes that iPhones need', () => {
  const files = globSync('web-components/dist/tembra/*.js');
  // A match starts with `-webkit-` only if the prefixed rule stands directly before the plain one.
  const rules = files.flatMap(
    file => readFileSync(file, 'utf8').match(/(-webkit-user-select:\w+;)?(?<!-)user-select:\w+/g) ?? [],
  );
  expect(rules.length).toBeGreaterThan(5);
  expect(rules.filter(rule => !rule.startsWith('-webkit-'))).toEqual([]);
});
