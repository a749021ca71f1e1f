/*
 * Checks the side navigation in a browser page with a menu, a header and a text field: how the
 * drawer starts, what opens and closes it, and where the focus goes. `mountFrame` sets the width
 * before it mounts, and returns the frame with a lookup and a helper that waits until a move has
 * ended. The open state outlives a mount in session storage, so it is cleared before each test.
 */
import { expectAccessible, inner, mount, nextEvent, page, recordEvents, settled, userEvent } from '../../testing';
import type { NavDrawerState } from '../zuv-nav-drawer/zuv-nav-drawer';

const STORED = 'ZuvNavDrawerState';
/**
 * The last width at which the drawer starts closed whatever is stored or set, and the first at
 * which it may start open.
 */
const [NARROW, WIDE] = [1365, 1366];

async function mountFrame(width: number, attributes = '') {
  await page.viewport(width, 800);
  const frame = await mount<HTMLZuvSideNavElement>(`
    <zuv-side-nav ${attributes}>
      <zuv-nav-menu slot="menu-content" is-standalone></zuv-nav-menu>
      <zuv-nav-header slot="nav-header" heading="Pay" menu-button-aria-label="Menu"></zuv-nav-header>
      <input slot="main-content" aria-label="Name" />
    </zuv-side-nav>`);
  const children = [{ uniqueId: 'home', label: 'Home', attributes: { routerLink: '/home' } }];
  frame.querySelector('zuv-nav-menu')!.applicationMenu = { staticMenus: [{ uniqueId: 'all', children }] };
  await settled();
  const find = (selector: string) => inner(frame, selector);
  // Starts to wait for the event before the action runs, so that a drawer that moves at once isn't
  // missed.
  const moves = async (name: 'Open' | 'Close', action: () => Promise<unknown>) => {
    const ended = nextEvent(frame, `zuvDrawerDid${name}`);
    await action();
    await ended;
    await settled();
  };
  return { frame, find, moves };
}

const focused = () => document.activeElement?.id;

function reduceMotion() {
  // Taken before the spy replaces it, or the mock would call itself; bound, because `matchMedia`
  // fails without its window. A query that contains "reduce" is then answered as `all`, which
  // matches.
  const real = window.matchMedia.bind(window);
  vi.spyOn(window, 'matchMedia').mockImplementation(query => real(query.includes('reduce') ? 'all' : query));
}

beforeEach(() => sessionStorage.removeItem(STORED));
afterEach(() => vi.restoreAllMocks());
afterAll(() => page.viewport(390, 844));

// When wide, `start-open` wins over the stored state, which wins over the default of open. When
// narrow, the drawer starts closed even with both saying open.
test.each([
  [WIDE, null, '', true],
  [WIDE, 'false', '', false],
  [WIDE, 'false', 'start-open', true],
  [WIDE, 'true', 'start-open="false"', false],
  [NARROW, 'true', 'start-open', false],
])('at %i px with %s stored and "%s" the drawer starts open: %s', async (width, stored, attributes, isOpen) => {
  if (stored) sessionStorage.setItem(STORED, stored);
  const { frame, find } = await mountFrame(width, attributes);
  // The state it starts with is also written back: in the last row the stored "true" becomes
  // "false".
  expect([await frame.isOpen(), sessionStorage.getItem(STORED)]).toEqual([isOpen, String(isOpen)]);
  expect(find('#home').checkVisibility()).toBe(isOpen);
  await expectAccessible(frame);
});

test.each([false, true])('keys open it, stay inside and close it (reduced motion: %s)', async isReduced => {
  if (isReduced) reduceMotion();
  // On a slow machine too, the drawer must count as opened by the key.
  const { frame, find, moves } = await mountFrame(NARROW);
  // The inner call still reads the real clock, and from then on that one value is returned, so the
  // time between two readings is 0.
  vi.spyOn(performance, 'now').mockReturnValue(performance.now());
  for (const key of ['{Escape}', '{Enter}', ' ']) {
    find('#nav-menu-button').focus();
    await moves('Open', () => userEvent.keyboard('{Enter}'));
    await expect.poll(focused).toBe('nav-top-right-button');
    await userEvent.tab({ shift: true });
    expect(focused()).toBe('home');
    // Besides showing that the focus wraps round, this puts it back on the top button, where Enter
    // and the space key close the drawer.
    await userEvent.tab();
    expect(focused()).toBe('nav-top-right-button');
    await moves('Close', () => userEvent.keyboard(key));
    expect([await frame.isOpen(), focused()]).toEqual([false, 'nav-menu-button']);
  }
});

test('opened with a pointer, the next Tab leads into it, unless it has closed since', async () => {
  const { frame, find, moves } = await mountFrame(NARROW);
  await moves('Open', () => userEvent.click(find('#nav-menu-button')));
  expect(focused()).toBe('nav-menu-button');
  await userEvent.tab();
  expect(focused()).toBe('nav-top-right-button');
  await moves('Close', () => frame.close());
  await moves('Open', () => userEvent.click(find('#nav-menu-button')));
  // Closed before any Tab was pressed: the lead into the drawer must end with it, or the next Tab
  // would miss the field.
  await moves('Close', () => frame.close());
  await userEvent.tab();
  expect(document.activeElement).toBe(find('input'));
});

test('Escape in a field leaves the focus there while the drawer is closed', async () => {
  const { frame, find } = await mountFrame(NARROW);
  find('input').focus();
  const reported = nextEvent(frame, 'zuvClosedViaKeyboard');
  await userEvent.keyboard('{Escape}');
  await reported;
  // Gives a late move of the focus time to happen before the check.
  await settled();
  expect(document.activeElement).toBe(find('input'));
});

test('when pinned, it is beside the page and stays open after a choice, Escape and a resize', async () => {
  const { frame, find, moves } = await mountFrame(WIDE, 'manual-visual-state');
  const reports = recordEvents<NavDrawerState>(frame, 'drawerStateChanged');
  const pageLeft = () => find('.page-container').getBoundingClientRect().left;
  // Nothing is stored at this width, so the drawer is open, yet the page still begins at the left
  // edge: it lies over the page until pinned.
  expect(pageLeft()).toBe(0);
  await userEvent.click(find('#pin-button'));
  expect(reports.map(({ detail }) => detail)).toEqual([
    { isPinned: true, state: true, event: null, isPushstate: true },
  ]);
  await expect.poll(pageLeft).toBe(find('zuv-drawer').offsetWidth);

  await userEvent.click(find('#home'));
  await userEvent.keyboard('{Escape}');
  // The resize makes the pinned drawer report that it has opened again; waiting for that keeps the
  // check below from running too early.
  await moves('Open', () => page.viewport(WIDE + 40, 800));
  // A pinned drawer doesn't hold the focus, so Tab goes on to the field in the page.
  await userEvent.tab();
  expect([await frame.isOpen(), document.activeElement]).toEqual([true, find('input')]);

  await userEvent.click(find('#pin-button'));
  await moves('Close', () => userEvent.click(find('#home')));
  expect(sessionStorage.getItem(STORED)).toBe('false');
});

test('the skip link goes to the main area, and the dark look reaches the menu', async () => {
  const { frame, find } = await mountFrame(WIDE);
  find('zuv-skip-to-main zuv-button').focus();
  await userEvent.keyboard('{Enter}');
  expect(document.activeElement).toBe(find('input'));
  frame.isDark = true;
  await expect.poll(() => find('#home').classList.contains('nav-item-dark')).toBe(true);
});
