/*
 * Checks colour names, measured backgrounds, the choice between dark and light, and the colouring
 * of button icons on elements in the document. `boxes` nests elements under the body, and the
 * measuring functions walk up from the innermost one. Measurements are cached by element, so the
 * hook after each test drops the cache along with the elements.
 */
import {
  clearBackgroundColorCache,
  colorNameToToken,
  getBackgroundColor,
  getBlendedBackgroundColor,
  isColorDark,
  isColorLight,
  setButtonIconColor,
} from './color-utilities';
import { colorNames, colorReference } from './colors';

afterEach(() => {
  document.body.replaceChildren();
  clearBackgroundColorCache();
});

/** Nested boxes with the given backgrounds; returns the innermost. */
function boxes(...backgrounds: string[]): HTMLElement {
  return backgrounds.reduce((parent, background) => {
    const box = parent.appendChild(document.createElement('div'));
    box.style.backgroundColor = background;
    return box;
  }, document.body);
}

test.each([
  ['brand', 'var(--zuv_sys_color_brand, #005151)'],
  ['action', 'var(--zuv_sys_color_action_enabled, #0176B2)'],
  ['vermillion', 'var(--zuv_sys_color_cvd_vermillion, #D55E00)'],
  ['focusBorder_onLight', '#549AC8'],
  ['disabled', 'rgba(0,0,0, 0.2)'],
  ['medium', 'medium'],
  ['dark', 'dark'],
  ['constructor', 'constructor'],
  ['#0072B2', '#0072B2'],
  ['', undefined],
  [undefined, undefined],
])('the colour for the name %s is %s', (name, color) => {
  // `constructor` comes back as it is because the lookups use Object.hasOwn; a plain property read
  // would find the inherited function. Two entries are called `focusBorder_onLight`, and the first
  // in the table, `#549AC8`, wins.
  expect(colorNameToToken(name)).toBe(color);
});

test('every colour is found under its own name, not under a longer one', () => {
  // The focus borders are left out because the plain values at the head of colorTokens answer for
  // them. For the rest the table order counts: `surface_lightDarker` also contains
  // `surface_light`, so it has to come later.
  const others = colorNames.filter(
    name => !name.startsWith('focusBorder') && colorNameToToken(name) !== colorReference(name),
  );
  expect(others).toEqual([]);
});

test('a transparent element sits on the nearest painted background, blended over the page', () => {
  const element = boxes('rgba(0, 81, 81, 0.5)', 'rgba(255, 255, 255, 0)', 'transparent');
  expect(getBackgroundColor(element)).toMatchObject({ red: 0, green: 81, blue: 81, alpha: 0.5 });
  expect(getBackgroundColor(element).element).toBe(document.body.firstElementChild);
  const blended = getBlendedBackgroundColor(element);
  // Half of the front colour over the white page: 0.5 × 255 + 0.5 × 0 = 127.5, rounded to 128, and
  // 0.5 × 255 + 0.5 × 81 = 168.
  expect(String(blended)).toBe('rgb(128, 168, 168)');
  expect(blended.toHex()).toBe('#80a8a8');
});

test('a background made with color-mix() counts too', () => {
  const mixed = boxes('color-mix(in srgb, #005151 50%, black)');
  expect(String(getBlendedBackgroundColor(mixed))).toBe('rgb(0, 41, 41)');
});

test('an element at the top of a shadow root sits on the background of its host', () => {
  const root = boxes('rgb(50, 50, 50)').attachShadow({ mode: 'open' });
  const element = root.appendChild(document.createElement('span'));
  // The parentElement of the span is null, so the walk goes on only because parentOf steps from
  // the shadow root to its host.
  expect(String(getBlendedBackgroundColor(element))).toBe('rgb(50, 50, 50)');
});

test('a page without a background counts as white', () => {
  const { color, element } = getBackgroundColor(boxes('transparent'));
  expect([color, element]).toEqual(['rgba(255, 255, 255, 1)', document.body]);
  expect(String(getBlendedBackgroundColor(null))).toBe('rgb(255, 255, 255)');
  expect(String(getBlendedBackgroundColor(boxes('black'), true))).toBe('rgb(255, 255, 255)');
});

test('a background is measured once a second, and again after the cache was cleared', () => {
  // The age of a measurement comes from Date.now(), which the fake timers control too. At 999 ms
  // the entry still counts as fresh and the black goes unseen; at 1000 ms it is no longer below
  // CACHE_TIME and is measured again.
  vi.useFakeTimers();
  const element = boxes('white');
  const measured = () => getBackgroundColor(element).red;
  expect(measured()).toBe(255);
  element.style.backgroundColor = 'black';
  vi.advanceTimersByTime(999);
  expect(measured()).toBe(255);
  vi.advanceTimersByTime(1);
  expect(measured()).toBe(0);
  element.style.backgroundColor = 'white';
  clearBackgroundColorCache();
  expect(measured()).toBe(255);
  vi.useRealTimers();
});

test('surfaces are dark or light by the text that can be read on them', () => {
  // Forcing a colour turns text into a Color without an element. `#0176B2` is the closest call:
  // its luminance is about 0.162, just under the limit of 0.179.
  const dark = ['#4A4A4A', '#005151', '#0176B2'].map(color => getBlendedBackgroundColor(null, true, color));
  const light = ['#FFFFFF', '#F5F5F5', 'orange'].map(color => getBlendedBackgroundColor(null, true, color));
  expect([...dark, ...light].map(isColorDark)).toEqual([true, true, true, false, false, false]);
  expect([...dark, ...light].map(isColorLight)).toEqual([false, false, false, true, true, true]);
  expect([isColorDark(undefined), isColorLight(undefined)]).toEqual([false, false]);
});

test('the text and icons of buttons get the colour for high emphasis, and lose it again', () => {
  const button = document.createElement('div');
  button.innerHTML = '<zuv-icon></zuv-icon>';
  const root = button.attachShadow({ mode: 'open' });
  root.innerHTML = '<span class="zuv-button-inner"><zuv-icon></zuv-icon></span>';
  const text = root.querySelector('span')!;
  // One icon is inside the shadow root and one is a child of the button itself. A query on either
  // tree misses the other, so both have to be searched.
  const icons = [root.querySelector('zuv-icon')!, button.querySelector('zuv-icon')!];

  setButtonIconColor([button], true);
  expect(text.style.color).toContain('--zuv_sys_color_text_highEmphasis_onLight');
  expect(icons.map(({ color }) => color)).toEqual([text.style.color, text.style.color]);
  // Without high emphasis the colour comes from the `iconColor` setting, so the values expected
  // below hold only while that is unset.
  setButtonIconColor([button], false);
  expect([text.style.color, ...icons.map(({ color }) => color)]).toEqual(['', undefined, undefined]);
});
