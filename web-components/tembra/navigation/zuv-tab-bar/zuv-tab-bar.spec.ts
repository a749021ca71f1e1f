/*
 * Checks a tab bar together with its panel: which tab is selected, which container is shown, and
 * how the underline, the tab stop and the scroll buttons follow. `setup` mounts four tabs, the
 * second disabled and the third with an identifier that needs escaping in a selector. A selected
 * tab becomes `isActive` only when the underline arrives, so the tests poll or wait for an event
 * before they compare.
 */
import { inner, mount, nextEvent, page, recordEvents, settled, userEvent } from '../../testing';

async function setup({ first = 'is-active', style = '' } = {}) {
  const panel = await mount(`
    <zuv-tab-bar-panel style="${style}">
      <zuv-tab-bar>
        <zuv-tab label="Alpha" identifier="alpha" ${first}></zuv-tab>
        <zuv-tab label="Beta" identifier="beta" is-disabled></zuv-tab>
        <zuv-tab label="Gamma" identifier="3 gamma"></zuv-tab>
        <zuv-tab label="Delta" identifier="delta"></zuv-tab>
      </zuv-tab-bar>
      <p id="alpha"></p><p id="beta"></p><p id="3 gamma"></p><p id="delta"></p>
    </zuv-tab-bar-panel>`);
  const bar = panel.querySelector('zuv-tab-bar')!;
  const tabs = Array.from(bar.querySelectorAll('zuv-tab'));
  return {
    bar,
    tabs,
    selections: recordEvents(bar, 'zuvTabSelected'),
    selected: () => tabs.filter(tab => tab.isActive).map(tab => tab.label),
    // Reads only the inline `display` that the panel sets, so it doesn't tell whether the panel
    // itself is visible.
    shown: () =>
      Array.from(panel.querySelectorAll('p'))
        .filter(({ style }) => !style.display)
        .map(({ id }) => id),
  };
}

test('a click slides the underline over and switches the container', async () => {
  const { bar, tabs, selected, shown } = await setup();
  expect(shown()).toEqual(['alpha']);
  // Listening starts before the click, so the event can't be missed.
  const finished = nextEvent(bar, 'zuvTabAnimationFinished');
  await userEvent.click(tabs[2]);
  await finished;
  expect([selected(), shown(), inner(tabs[0], '.underline').style.transform]).toEqual([['Gamma'], ['3 gamma'], '']);
});

test('arrow keys skip disabled tabs and wrap around; the selected tab is the only tab stop', async () => {
  const { tabs } = await setup();
  await userEvent.keyboard('{Tab}{ArrowRight}');
  expect(document.activeElement).toBe(tabs[2]);
  // Home goes to Alpha, and ArrowLeft wraps around from there to Delta, which Enter selects.
  await userEvent.keyboard('{Home}{ArrowLeft}{Enter}');
  await expect.poll(() => tabs.map(tab => tab.tabIndex)).toEqual([-1, -1, -1, 0]);
  expect(tabs[3].ariaSelected).toBe('true');
});

// `count` is the number of `zuvTabSelected` events. For positions 2, 2, 3, Gamma sends the first,
// its repetition none as it is already the slide's target, and Delta the second after ending that
// slide. For 2, 0, ending the slide makes Gamma active first, so Alpha counts as a new choice. In
// a hidden bar the widths are 0, less than the margins, so the selection arrives without a slide.
test.each([
  { name: 'the selected tab', positions: [0], expected: 'Alpha', count: 0 },
  { name: 'a disabled or missing tab', positions: [1, 9], expected: 'Alpha', count: 0 },
  { name: 'another tab during the slide', positions: [2, 2, 3], expected: 'Delta', count: 2 },
  { name: 'the former tab during the slide', positions: [2, 0], expected: 'Alpha', count: 2 },
  { name: 'a tab of a hidden bar', style: 'display: none', positions: [2], expected: 'Gamma', count: 1 },
  { name: 'the first tab ever', first: '', positions: [3], expected: 'Delta', count: 1 },
])('selecting $name leaves exactly one selected', async ({ positions, expected, count, ...situation }) => {
  const { bar, selections, selected } = await setup(situation);
  // Doesn't wait for the underline, so a later position is selected while the slide to the former
  // is still under way.
  for (const position of positions) await bar.selectTab(position);
  await expect.poll(selected).toEqual([expected]);
  expect(selections).toHaveLength(count);
});

test('scroll buttons come and go with the overflow', async () => {
  const { bar } = await setup({ style: 'width: 200px' });
  const [back, forward] = bar.querySelectorAll('button');
  await expect.poll(() => [back.hidden, forward.hidden, bar.matches('.zuv-is-scrolling')]).toEqual([true, false, true]);
  await userEvent.click(forward);
  await expect.poll(() => back.hidden).toBe(false);
  bar.parentElement!.style.width = '600px';
  await settled();
  await expect.poll(() => bar.matches('.zuv-is-scrolling')).toBe(false);
});

// #4B2E5A is rgb(75, 46, 90) and stands out on white. White as the company colour would vanish
// there, and `disable-theming` ignores it, so both of these cases expect the library's own colour.
test.each([
  { background: '#4B2E5A', attribute: '', expected: 'rgb(75, 46, 90)' },
  { background: 'white', attribute: '', expected: 'rgb(0, 81, 81)' },
  { background: '#4B2E5A', attribute: 'disable-theming', expected: 'rgb(0, 81, 81)' },
])('the underline is seen on white with $background as the company colour $attribute', async situation => {
  const { background, attribute, expected } = situation;
  const shell = await mount<HTMLZuvTembraShellElement>(
    `<zuv-tembra-shell><zuv-tab-bar><zuv-tab label="Alpha" ${attribute}></zuv-tab></zuv-tab-bar></zuv-tembra-shell>`,
  );
  try {
    shell.theme = { brand: { background } };
    await settled();
    const tab = shell.querySelector('zuv-tab')!;
    await tab.forceRender();
    await expect.poll(() => getComputedStyle(inner(tab, '.underline')).backgroundColor).toBe(expected);
  } finally {
    // The theme applies to the whole page, so it is reset even if the expectation fails.
    shell.theme = undefined;
    await settled();
  }
});

test('the selected tab is visible when a hidden bar is shown, until the user scrolls away from it', async () => {
  const { bar, tabs } = await setup({ first: '', style: 'width: 200px; display: none' });
  const row = inner(bar, '.zuv-tabs-container');
  const isInSight = () => {
    const [frame, tab] = [row, tabs[3]].map(element => element.getBoundingClientRect());
    // An element that isn't displayed has a rectangle of zeros, which would pass both comparisons;
    // hence the check of the width. The 1px allows for fractional positions.
    return tab.width > 0 && tab.left >= frame.left - 1 && tab.right <= frame.right + 1;
  };
  // Selected while the bar is hidden and has no layout, so the tab can be scrolled into view only
  // once the bar is displayed.
  tabs[3].isActive = true;
  bar.parentElement!.style.display = '';
  await expect.poll(isInSight).toBe(true);
  const scrolled = nextEvent(row, 'scrollend');
  await userEvent.click(page.getByRole('button', { name: 'Scroll tabs back' }));
  await scrolled;
  await settled();
  // Delta is still selected here, but the bar must not scroll back to it.
  expect(isInSight()).toBe(false);
});
