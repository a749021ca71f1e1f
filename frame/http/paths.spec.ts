/*
 * Checks that values put into an address can't alter its structure: ids are encoded or refused,
 * queries keep only the values that are set, and joined parts get one slash between them.
 */
import { joinUrl, path, query } from './paths';

test.each([
  ['an ordinary id stays as it is', 'A1b2-C3_d4', 'employees/A1b2-C3_d4/profile'],
  ['a slash stays inside its segment', 'a/b', 'employees/a%2Fb/profile'],
  ['a query cannot be added', 'x?y=1#z', 'employees/x%3Fy%3D1%23z/profile'],
])('%s', (_name, id, expected) => {
  expect(path`employees/${id}/profile`).toBe(expected);
});

// Encoding leaves dots as they are and turns the backslash of the last id into %5C, which
// `insideFolder` takes for a separator, too.
test.each(['.', '..', '../admin', 'a\\..'])('"%s" would change the path and is refused', id => {
  expect(() => path`employees/${id}/profile`).toThrow('cannot be a part of a path');
});

test('a query has all values that are set, encoded', () => {
  expect(query({ name: 'Ann & Bo', page: 0, sort: undefined, status: ['new', 'done'] })).toBe(
    '?name=Ann%20%26%20Bo&page=0&status=new&status=done',
  );
  expect(query({ sort: null })).toBe('');
});

test('addresses are joined with single slashes', () => {
  expect(joinUrl('https://gateway.example/', '/api/v1/featureflags', 'pre-login')).toBe(
    'https://gateway.example/api/v1/featureflags/pre-login',
  );
});
