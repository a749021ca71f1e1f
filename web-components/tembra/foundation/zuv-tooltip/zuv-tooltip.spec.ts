/*
 * Tests the tooltip in a browser page, with its delays run on a fake clock so that steps land on
 * exact milliseconds. mountTooltip() builds a button with its tooltip, point() plays the pointer,
 * and pass() moves the clock on and waits for the element. The tests then read zuvpresented or
 * measure the box against the target.
 */
import { inner, mount, page, recordEvents, settled, userEvent } from '../../testing';

beforeEach(() => void vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout'] }));
afterEach(() => void vi.useRealTimers());

/** A target at the given place with its tooltip. */
async function mountTooltip(style = 'top: 300px; left: 150px', attributes = '') {
  // The passed style stands last, so "width: 200px" beats the 80px. The button is fixed, so by
  // default it covers 150 to 230 across and 300 to 340 down in the viewport.
  const place = await mount(`
    <div>
      <button id="target" style="position: fixed; width: 80px; height: 40px; padding: 0; ${style}">Save</button>
      <zuv-tooltip for="target" text="Keeps your changes" ${attributes}></zuv-tooltip>
    </div>`);
  const tooltip = inner<HTMLZuvTooltipElement>(place, 'zuv-tooltip');
  return { target: inner(place, 'button'), tooltip, box: inner(tooltip, '.tooltip-content') };
}

async function pass(milliseconds: number) {
  vi.advanceTimersByTime(milliseconds);
  await settled();
}

/**
 * These events do not bubble, which is enough because the tooltip listens on the target and the
 * box themselves.
 */
const point = (type: 'mouseenter' | 'mouseleave', element: Element) => element.dispatchEvent(new MouseEvent(type));

test('is not seen while the page loads', async () => {
  const { tooltip } = await mountTooltip();
  expect(getComputedStyle(tooltip).opacity).toBe('0');
});

test('shows half a second after the pointer came, quicker when it was shown shortly before', async () => {
  const { target, tooltip } = await mountTooltip();
  point('mouseenter', target);
  await pass(499);
  expect(tooltip.zuvpresented).toBe(false);
  await pass(1);
  expect(tooltip.zuvpresented).toBe(true);
  point('mouseleave', target);
  await pass(100);
  expect(tooltip.zuvpresented).toBe(false);
  point('mouseenter', target);
  // The tooltip was hidden less than 1000 ms ago, so the default recentlyPresentedDelay of 150
  // applies instead of 500.
  await pass(150);
  expect(tooltip.zuvpresented).toBe(true);
});

test('stays while the pointer moves over to it', async () => {
  const { target, tooltip, box } = await mountTooltip();
  point('mouseenter', target);
  await pass(500);
  point('mouseleave', target);
  // Half of the 100 ms leave delay: when that ends, the pointer is already in the box, so the
  // tooltip stays.
  await pass(50);
  point('mouseenter', box);
  await pass(1000);
  expect(tooltip.zuvpresented).toBe(true);
  point('mouseleave', box);
  await pass(100);
  expect(tooltip.zuvpresented).toBe(false);
});

test('keyboard focus shows it, the mouse press hides it, and Escape hides it alone', async () => {
  const { tooltip } = await mountTooltip();
  await userEvent.keyboard('{Tab}');
  await pass(500);
  expect(tooltip.zuvpresented).toBe(true);
  // The tooltip's capturing listener on the window runs before the event reaches the document. It
  // stops the first Escape there; the second finds nothing shown and passes through.
  const releases = recordEvents(document, 'keyup');
  await userEvent.keyboard('{Escape}');
  expect(tooltip.zuvpresented).toBe(false);
  expect(releases).toHaveLength(0);
  await userEvent.keyboard('{Escape}');
  expect(releases).toHaveLength(1);
});

// Each row gives the position, the target's style and the expected place. In the 844px high window
// a target at 800px ends at 840, so a box starting at 842 does not fit and goes above. In the last
// row the target spans 100 to 300, too little room on either side, so the box drops below.
test.each([
  ['bottom', 'top: 300px; left: 150px', 'below, centred'],
  ['bottom', 'top: 800px; left: 150px', 'above, centred'],
  ['top', 'top: 5px; left: 150px', 'below, centred'],
  ['bottom', 'top: 300px; left: 0', 'below, at its left edge'],
  ['bottom', 'top: 300px; right: 0', 'below, at its right edge'],
  ['right', 'top: 300px; left: 10px', 'on the right'],
  ['right', 'top: 300px; right: 10px', 'on the left'],
  ['left', 'top: 300px; left: 10px', 'on the right'],
  ['right', 'top: 300px; left: 100px; width: 200px', 'below, centred'],
])('with position %s and the target at "%s" it stands %s', async (position, style, expected) => {
  await page.viewport(390, 844);
  const { target, box } = await mountTooltip(style, `position="${position}"`);
  point('mouseenter', target);
  await pass(500);
  const at = target.getBoundingClientRect();
  const { top, bottom, left, right, width } = box.getBoundingClientRect();
  const near = (one: number, other: number) => Math.abs(one - other) < 1;
  const sides: [boolean, string][] = [
    [near(top, at.bottom + 2), 'below'],
    [near(bottom, at.top - 2), 'above'],
    [near(left, at.right + 2), 'on the right'],
    [near(right, at.left - 2), 'on the left'],
    [near(left + width / 2, at.left + at.width / 2), 'centred'],
    [near(left, at.left), 'at its left edge'],
    [near(right, at.right), 'at its right edge'],
  ];
  // Joins all the words that hold, in the order of the list, so a box that also lines up in an
  // unexpected way fails.
  expect(sides.flatMap(([holds, words]) => (holds ? words : [])).join(', ')).toBe(expected);
});

test('is beside its target inside a moved box, and above open overlays', async () => {
  // A transformed box becomes the reference for fixed elements inside it, so without a correction
  // the tooltip would be off by 30px and 40px.
  const place = await mount(`
    <div style="transform: translate(30px, 40px); height: 200px">
      <i class="zuv-overlay-presented"></i><i class="zuv-overlay-presented"></i>
      <button id="moved">Save</button>
      <zuv-tooltip selector="#moved" text="Keeps your changes" index-modifier="3"></zuv-tooltip>
    </div>`);
  const target = inner(place, 'button');
  const tooltip = inner(place, 'zuv-tooltip');
  point('mouseenter', target);
  await pass(500);
  const gap = inner(tooltip, '.tooltip-content').getBoundingClientRect().top - target.getBoundingClientRect().bottom;
  expect(gap).toBeCloseTo(2, 0);
  // 20000 + 2 open overlays + the modifier 3 + 1.
  expect(tooltip.style.getPropertyValue('--zuv-tooltip-zIndex')).toBe('20006');
});

test('hides when scrolling moves its target or the target is removed', async () => {
  const { target, tooltip } = await mountTooltip();
  point('mouseenter', target);
  await pass(500);
  window.dispatchEvent(new Event('scroll'));
  expect(tooltip.zuvpresented).toBe(true);
  target.style.top = '290px';
  window.dispatchEvent(new Event('scroll'));
  expect(tooltip.zuvpresented).toBe(false);
  point('mouseenter', target);
  await pass(500);
  expect(tooltip.zuvpresented).toBe(true);
  // A removed element measures as 0, 0, which differs from where the target was when the tooltip
  // showed.
  target.remove();
  await settled();
  expect(tooltip.zuvpresented).toBe(false);
});

test('an unknown position logs an error and shows nothing', async () => {
  const error = vi.spyOn(console, 'error').mockImplementation(() => undefined);
  const { target, tooltip } = await mountTooltip(undefined, 'position="centre"');
  point('mouseenter', target);
  await pass(500);
  expect(tooltip.zuvpresented).toBe(false);
  expect(String(error.mock.calls[0][0])).toContain('"centre"');
  error.mockRestore();
});

test.each(['left: 4px', 'left: 150px', 'right: 4px'])('with text at 200 %% it stays in the window: %s', async place => {
  const { style } = document.documentElement;
  style.fontSize = '200%';
  // Puts the font size back even when an expectation fails, as the root element outlives the test.
  onTestFinished(() => void style.removeProperty('font-size'));
  await page.viewport(390, 844);
  const { target, tooltip, box } = await mountTooltip(`top: 300px; ${place}`);
  tooltip.text = 'Keeps your changes until you come back';
  await settled();
  point('mouseenter', target);
  await pass(500);
  const { left, right } = box.getBoundingClientRect();
  expect([left >= 0, right <= 390]).toEqual([true, true]);
});
