import { globSync, readFileSync } from 'node:fs';

test('what iPhones know only by a name of their own has it in every built element', () => {
  const files = globSync('web-components/dist/tembra/*.js');
  const rules = files.flatMap(
    file => readFileSync(file, 'utf8').match(/(-webkit-user-select:\w+;)?(?<!-)user-select:\w+/g) ?? [],
  );
  expect(rules.length).toBeGreaterThan(5);
  expect(rules.filter(rule => !rule.startsWith('-webkit-'))).toEqual([]);
});
