/*
 * Reads the computed border colours and margins of dividers placed on different surfaces. The
 * colours come from classes the component chooses at render, the margins from those classes
 * together with ones the page puts on the host.
 */
import { inner, mount, settled } from '../../testing';

const LIGHT = 'rgba(0, 0, 0, 0.15)';
/**
 * The line is a border of the inner element: the right one when vertical, the bottom one when
 * horizontal.
 */
const borderOf = (divider: Element) => {
  const { borderRightColor, borderBottomColor } = getComputedStyle(inner(divider, '.divider'));
  return divider.classList.contains('zuv-vertical-divider') ? borderRightColor : borderBottomColor;
};

test('the line takes its colour from the surface around it, through transparent parents', async () => {
  const card = await mount(`
    <div>
      <div style="background: white"><zuv-divider></zuv-divider></div>
      <div style="background: #323232"><p><zuv-divider></zuv-divider></p></div>
      <div style="background: #323232"><zuv-divider bg="light"></zuv-divider></div>
      <div><zuv-divider bg="grey"></zuv-divider></div>
    </div>`);
  // Destructured in document order, so the names must follow the order of the markup above.
  const [onWhite, onDark, forcedLight, unknown] = card.querySelectorAll('zuv-divider');
  expect(borderOf(onWhite)).toBe(LIGHT);
  // Any opacity will do here; what matters is that the line on a dark surface is white.
  expect(borderOf(onDark)).toMatch(/^rgba\(255, 255, 255/);
  expect(borderOf(forcedLight)).toBe(LIGHT);
  // A bg other than "light", "dark" or "none" sets neither surface flag, and the line stays fully
  // transparent.
  expect(borderOf(unknown)).toBe('rgba(0, 0, 0, 0)');
});

test('a disabled neighbour weakens a strong vertical line, not a horizontal one', async () => {
  const row = await mount(`
    <div style="height: 40px">
      <zuv-divider darker disabled></zuv-divider>
      <zuv-divider darker disabled direction="vertical"></zuv-divider>
    </div>`);
  const [horizontal, vertical] = row.querySelectorAll('zuv-divider');
  // Both dividers are darker and disabled, so direction alone explains the difference: the
  // horizontal line keeps its stronger colour, the vertical one falls back to the normal one.
  expect(borderOf(horizontal)).not.toBe(LIGHT);
  expect(borderOf(vertical)).toBe(LIGHT);
});

test('margins: wide by default, those of a class win over them, and none when switched off', async () => {
  const divider = await mount<HTMLZuvDividerElement>('<zuv-divider class="zuv-margin-y-xs"></zuv-divider>');
  const margins = () => {
    const { marginTop, marginBottom } = getComputedStyle(inner(divider, '.divider'));
    return [marginTop, marginBottom];
  };
  expect(margins()).toEqual(['8px', '8px']);
  divider.classList.remove('zuv-margin-y-xs');
  // With the page's class gone, the component's default of 40 pixels shows again. Class changes
  // need no render, so they can be measured at once.
  expect(margins()).toEqual(['40px', '40px']);
  divider.classList.add('zuv-no-margin-top');
  expect(margins()).toEqual(['0px', '40px']);
  divider.hasMargin = false;
  // Unlike the classes, hasMargin is a property and reaches the page with the next render.
  await settled();
  expect(margins()).toEqual(['0px', '0px']);
});
