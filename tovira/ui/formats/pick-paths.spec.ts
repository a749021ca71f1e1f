/*
 * Checks how `pickPaths` treats nested, missing and overlapping paths.
 */
import { pickPaths } from './pick-paths';

test('only the named paths are copied, and a frozen source stays as it is', () => {
  const source = { a: Object.freeze({ b: 1, c: 2 }), d: 3 };
  expect(pickPaths(source, ['a.b', 'd', 'x.y'])).toStrictEqual({ a: { b: 1 }, d: 3, x: { y: undefined } });
  // Picking "a" stores the frozen object itself, so "a.b" would throw on assignment if that level
  // weren't copied.
  expect(pickPaths(source, ['a', 'a.b'])).toEqual({ a: source.a });
});
