/*
 * Checks that plain colours reach the inline style and the theme, while values that carry a URL or
 * another rule reach neither.
 */
import { brandingStyle, themeOf } from './branding-style';

// Like browsers, which report every value with a `var()` as supported.
beforeEach(() => void vi.stubGlobal('CSS', { supports: () => true }));
afterEach(() => void vi.unstubAllGlobals());

test.each([
  ['#005151', true],
  ['rgb(0 81 81 / 90%)', true],
  ['teal', true],
  ['var(--x, url(http://foreign.example/a))', false],
  ['rgb(var(--x, url(//foreign.example)))', false],
  ['red; background: url(//foreign.example)', false],
])('the branding colour %s reaches the page: %s', (color, isTaken) => {
  for (const colors of [
    { header: color, onHeader: '#fff' },
    { header: '#000', onHeader: color },
  ]) {
    // One bad colour empties the whole style, but in the theme a bad `onHeader` only drops the
    // contrast.
    expect(brandingStyle(colors as never).includes(color)).toBe(isTaken);
    expect(JSON.stringify(themeOf(colors as never) ?? {}).includes(color)).toBe(isTaken);
  }
});
