/*
 * Sets a viewport width, mounts bands in a container and measures the boxes and paddings that
 * result. Column shares and gutters depend on the viewport, and paddings on a band's neighbours,
 * so whole containers are mounted. The last test covers the warnings for wrong nesting.
 */
import { inner, mount, page } from '../../testing';

// Both the console spy and the viewport would otherwise carry over into the next test.
afterEach(async () => {
  vi.restoreAllMocks();
  await page.viewport(390, 844);
});

// The box has one class for each range: 6 of 12 and 4 of 8 columns are both half a row, while 4 of
// 4 is the full row.
test.each([
  [1300, 'half of the row', 16],
  [1000, 'half of the row', 12],
  [700, 'half of the row', 12],
  [400, 'the full row', 8],
])('at %ipx a box takes %s less its gutters', async (viewport, share, gutter) => {
  await page.viewport(viewport, 800);
  const container = await mount(`
    <zuv-grid-container>
      <zuv-grid><p><b class="zuv-col-lg-6 zuv-col-md-4 zuv-col-sm-4" style="display: block"></b></p></zuv-grid>
      <zuv-grid size="full-bleed"><div class="zuv-col-lg-6 zuv-col-md-4 zuv-col-sm-4"></div></zuv-grid>
    </zuv-grid-container>`);
  const [, fullBleed] = container.querySelectorAll('zuv-grid');
  const row = inner(fullBleed, '.grid-items').getBoundingClientRect().width;
  const box = inner(fullBleed, '.zuv-col-sm-4').getBoundingClientRect().width;
  // The gutter lies on both sides of a box. In a row of 1000 pixels with a gutter of 12, half the
  // row is 500 and the box 476.
  expect(box).toBeCloseTo((share === 'the full row' ? row : row / 2) - 2 * gutter, 1);
  // This box sits inside a paragraph, which shows that column classes also work on elements that
  // aren't direct children of the band.
  expect(getComputedStyle(inner(container, 'b')).marginLeft).toBe(`${gutter}px`);
});

test('bands keep their distance from the page and from bands of another background', async () => {
  await page.viewport(1000, 800);
  const container = await mount(`
    <zuv-grid-container>
      <zuv-grid></zuv-grid><zuv-grid></zuv-grid><zuv-grid gray-bg></zuv-grid><zuv-grid brand-bg></zuv-grid>
      <zuv-grid no-bottom-padding></zuv-grid>
    </zuv-grid-container>`);
  const spaces = [...container.querySelectorAll('.grid-row-container')].map(row => {
    const { paddingTop, paddingBottom } = getComputedStyle(row);
    return [paddingTop, paddingBottom];
  });
  // The first band has 40 pixels above it. The second shares its background and adds none on top,
  // while the gray and brand bands get 24. The last has no bottom padding because it was switched
  // off.
  expect(spaces).toEqual([
    ['40px', '24px'],
    ['0px', '24px'],
    ['24px', '24px'],
    ['24px', '24px'],
    ['0px', '0px'],
  ]);
});

test('a grid outside a container and a container without a grid log a warning', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => undefined);
  const wrong = await mount('<div><zuv-grid></zuv-grid><zuv-grid-container>Text</zuv-grid-container></div>');
  await mount('<zuv-grid-container><zuv-grid></zuv-grid></zuv-grid-container>');
  // Comparing the complete list of calls also proves that the correctly nested pair logged
  // nothing.
  expect(warn.mock.calls).toEqual([
    ['zuv-grid: Grid must be within a zuv-grid-container', wrong.children[0]],
    ['[grid-container] Grid container must have at least one zuv-grid as a child', wrong.children[1]],
  ]);
});
