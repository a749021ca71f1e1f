/*
 * Mounts navigation headers in a real page, changes their properties or sends them events and
 * input, then checks the resulting DOM, computed styles or recorded events. After a property
 * change the tests wait with `settled`; where the result follows a resize, a scroll or a new
 * theme, they poll with `vi.waitFor`. Tests that change the viewport or the shell's theme put it
 * back in `finally`, so that a failed expectation doesn't carry the change into later tests.
 */
import { inner, mount, page, recordEvents, settled, userEvent } from '../../testing';

type Header = HTMLZuvNavHeaderElement;

const hasMenuButton = (header: Element) => header.querySelector('zuv-nav-menu-button') !== null;
/**
 * Computed colours come back as `rgb(...)` or `rgba(...)` strings, so the expected values must be
 * written in that form.
 */
const colorOf = (element: Element) => getComputedStyle(element).color;

test('two headers have ids of their own; a given id and label are used for the tooltip too', async () => {
  const place = await mount(`
    <div>
      <zuv-nav-header heading="One" show-back-button></zuv-nav-header>
      <zuv-nav-header heading="Two" show-back-button back-button-id="back:2" back-button-aria-label="Back"></zuv-nav-header>
    </div>`);
  const [one, two] = place.querySelectorAll('zuv-nav-header');
  // Only the pattern of a generated id is checked, and that the two differ, so the test doesn't
  // depend on which number a header gets.
  expect(inner(one, 'h1').id).toMatch(/^header-title-\d+$/);
  expect(inner(one, 'h1').id).not.toBe(inner(two, 'h1').id);
  expect(inner(one, '[id^="nav-back-button-"]').dataset['automation']).toMatch(/^nav-back-button-\d+$/);
  // Looked up by id, because in a selector such as `#back:2` the colon would have to be escaped.
  expect(document.getElementById('back:2')!.dataset['automation']).toBe('back:2');
});

test('the close button reports each use once, with a second event for keys', async () => {
  const header = await mount<Header>('<zuv-nav-header heading="Pay" show-close-button></zuv-nav-header>');
  const closed = recordEvents(header, 'zuvNavCloseButtonSelected');
  const byKey = recordEvents(header, 'zuvHeaderClosedViaKeyboard');
  await userEvent.click(header.querySelector('[id^="nav-close-button-"]')!);
  expect([closed.length, byKey.length]).toEqual([1, 0]);
  // The click has left the focus on the button, so Enter reaches it. The counts add up: `closed`
  // goes from 1 to 2, `byKey` from 0 to 1.
  await userEvent.keyboard('{Enter}');
  expect([closed.length, byKey.length]).toEqual([2, 1]);
});

test('the menu button hides beside an open navigation only, unless the page decides', async () => {
  const navigation = await mount('<zuv-side-nav><zuv-nav-header></zuv-nav-header></zuv-side-nav>');
  const header = navigation.querySelector('zuv-nav-header')!;
  const outside = await mount<Header>('<zuv-nav-header></zuv-nav-header>');
  try {
    await page.viewport(1366, 844);
    // Takes the place of a drawer's report; as it bubbles, the surrounding `zuv-side-nav` receives
    // it too.
    header.dispatchEvent(new CustomEvent('drawerStateChanged', { bubbles: true, detail: { state: true } }));
    await settled();
    expect([header, outside].map(hasMenuButton)).toEqual([false, true]);
    header.showMenuButton = true;
    outside.showMenuButton = false;
    await settled();
    expect([header, outside].map(hasMenuButton)).toEqual([true, false]);
    header.showMenuButton = null;
    await page.viewport(1365, 844);
    await vi.waitFor(() => expect(hasMenuButton(header)).toBe(true));
  } finally {
    await page.viewport(390, 844);
  }
});

test('the title is light on the brand gradient and dark on an overlay; no subtitle without a title', async () => {
  const header = await mount<Header>('<zuv-nav-header heading="Pay" subtitle="2026"></zuv-nav-header>');
  expect(colorOf(inner(header, 'h1'))).toBe('rgb(255, 255, 255)');
  header.isOverlay = true;
  await settled();
  expect(colorOf(inner(header, 'h1'))).toBe('rgba(0, 0, 0, 0.87)');
  // The subtitle is still set to "2026", so its absence below comes from the missing heading
  // alone.
  header.heading = undefined;
  await settled();
  expect(header.querySelector('h1, [id^="header-subtitle"]')).toBeNull();
});

test('a shadow shows while the content under the header is scrolled', async () => {
  const place = await mount(`
    <div>
      <zuv-nav-header header-for="scrolled"></zuv-nav-header>
      <div id="scrolled" style="height: 50px; overflow: auto"><div style="height: 500px"></div></div>
    </div>`);
  const header = inner(place, 'zuv-nav-header');
  const content = document.getElementById('scrolled')!;
  // 40 comes first because setting `scrollTop` to 0 on unscrolled content fires no scroll event;
  // the second pass then proves that the shadow goes away again.
  for (const top of [40, 0]) {
    content.scrollTop = top;
    await vi.waitFor(() => expect(header.classList.contains('zuv-has-shadow')).toBe(top > 0));
  }
});

test('"left" slots of elements inside the header do not end up before its title', async () => {
  const header = await mount(`
    <zuv-nav-header heading="Pay">
      <div slot="bottom"><span slot="left">Tabs</span></div>
    </zuv-nav-header>`);
  // The span is a grandchild of the header, so a search through all descendants for `slot="left"`
  // would wrongly find it.
  expect(header.querySelector('.left-slot')).toBeNull();
});

test('the tooltips at the end of the page are removed and added together with their header', async () => {
  const tooltips = () => document.querySelectorAll('body > zuv-tooltip').length;
  const header = await mount('<zuv-nav-header show-back-button back-button-aria-label="Back"></zuv-nav-header>');
  const place = header.parentElement!;
  expect(tooltips()).toBe(1);
  header.remove();
  // Checked without waiting: the tooltip has to go in the same step as the header.
  expect(tooltips()).toBe(0);
  // The same element returns, and Stencil doesn't run its load callbacks a second time, so the
  // tooltip must come back on connecting.
  place.append(header);
  expect(tooltips()).toBe(1);
});

test("the header takes the company's colours when they come, unless theming is off", async () => {
  const shell = await mount<HTMLZuvTembraShellElement>(`
    <zuv-tembra-shell>
      <zuv-nav-header heading="Pay"><zuv-button slot="icons" icon-only aria-label="Search"></zuv-button></zuv-nav-header>
      <zuv-nav-header heading="Pay" disable-theming></zuv-nav-header>
    </zuv-tembra-shell>`);
  const [themed, plain] = shell.querySelectorAll('zuv-nav-header');
  try {
    shell.theme = { brand: { background: 'rgb(255, 213, 79)', contrast: 'rgb(34, 34, 34)' } };
    await vi.waitFor(() => expect(colorOf(inner(themed, 'h1'))).toBe('rgb(34, 34, 34)'));
    await vi.waitFor(() => expect(inner(themed, '[slot="icons"]').classList).toContain('zuv-on-light'));
    expect(getComputedStyle(inner(themed, 'header')).backgroundColor).toBe('rgb(255, 213, 79)');
    // Checked after the themed header has changed, so white here can't just mean that the theme
    // hasn't arrived yet.
    expect(colorOf(inner(plain, 'h1'))).toBe('rgb(255, 255, 255)');
  } finally {
    shell.theme = undefined;
    await settled();
  }
});
