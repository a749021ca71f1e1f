/*
 * Drives the whole menu in a real page and checks which entries are drawn and in what order, which
 * one is selected and which events are sent. The tests mostly mount MENU or a variant of it, act
 * by pointer, key or the menu's own methods, and compare the ids of elements. Rendering and the
 * opening of groups take time, so their results are polled. The helpers search the whole document
 * and therefore count on a single menu being mounted.
 */
import { expectAccessible, inner, mount, nextEvent, page, recordEvents, settled, userEvent } from '../../testing';
import type { NavMenuOptions } from './menu-options';
import type { NavMenu, NavMenuItem } from './user-menu-api';

/**
 * The label is also the id, so a test can find an entry by its text. Values in `more` win over
 * these defaults.
 */
const entry = (label: string, more: Partial<NavMenuItem> = {}) => ({ uniqueId: label, label, children: [], ...more });

/**
 * Several entries are there for an edge case: Secret must not be drawn, 100 is above the highest
 * count shown, and the 0 of Statements is the same as having no count.
 */
const MENU = {
  tabMenus: [
    {
      ...entry('Myself', {
        children: [
          entry('Inbox', { badge: { value: 100 }, attributes: { routerLink: '/inbox' } }),
          entry('Secret', { hide: true }),
          entry('Pay', { children: [entry('Taxes'), entry('Statements', { badge: { value: 0 } })] }),
          entry('Benefits'),
        ],
      }),
      icon: 'person',
    },
    {
      ...entry('Team', {
        children: [entry('Time', { children: [entry('Shifts', { attributes: { routerLink: '/team/"shifts"' } })] })],
      }),
      icon: 'people',
    },
  ],
  staticMenus: [entry('Support', { children: [entry('Help', { attributes: { href: '#help' } })] })],
} satisfies NavMenu;

async function mountMenu(applicationMenu: NavMenu = MENU, attributes = 'is-standalone show-menu-options sorting') {
  const place = await mount('<div style="width: 18rem; height: 30rem"></div>');
  place.innerHTML = `<zuv-nav-menu ${attributes}></zuv-nav-menu>`;
  const menu = place.querySelector('zuv-nav-menu')!;
  // An object cannot be passed in markup, so the menu is set as a property once the element
  // exists.
  menu.applicationMenu = applicationMenu;
  await settled();
  return menu;
}

/**
 * Tabs have their uniqueId as id, too, so this also finds the tab Team, whatever the type says.
 */
const item = (id: string) => document.getElementById(id) as HTMLZuvNavItemElement;
const ids = (selector: string) => Array.from(document.querySelectorAll(selector), ({ id }) => id);
/**
 * Asking for an id leaves out the headers that groups render; only the entries themselves are
 * counted.
 */
const selected = () => ids('zuv-nav-item[id][selected]');
/** From top to bottom, as they are drawn. */
const shown = () =>
  ids('zuv-nav-item[id]')
    .filter(id => item(id).checkVisibility({ visibilityProperty: true }))
    .sort((one, other) => item(one).getBoundingClientRect().top - item(other).getBoundingClientRect().top);

async function chooseOption(menu: HTMLElement, name: string) {
  // Both waits start before the click, so that neither event can be missed.
  const [presented, dismissed] = [nextEvent(menu, 'zuvMenuPresented'), nextEvent(menu, 'zuvMenuDismissed')];
  await userEvent.click(inner(menu, '.options-menu-button'));
  await presented;
  await userEvent.click(page.elementLocator(inner(document.body, 'zuv-menu-container')).getByText(name));
  await dismissed;
  await settled();
}

// Brings back the real fetch even when the test that replaces it fails.
afterEach(() => vi.restoreAllMocks());

test('shows the current tab above the sections, and the arrow keys pass over the other tabs', async () => {
  const menu = await mountMenu();
  expect(shown()).toEqual(['Inbox', 'Benefits', 'Help']);
  await expectAccessible(menu);
  item('Benefits').focus();
  await userEvent.keyboard('{ArrowDown}');
  // Benefits is the last entry of its tab, so the focus wraps to the first one instead of entering
  // Team's hidden entries or going on to Help.
  expect(document.activeElement).toBe(item('Inbox'));
  await userEvent.click(item('Team'));
  // Team holds only the closed group Time, whose header has no id, so the section's entry is all
  // that is left.
  await expect.poll(shown).toEqual(['Help']);
  expect(inner(menu, 'h2').textContent).toBe('Team');
});

test('a choice selects one entry, and is reported once when it leads somewhere', async () => {
  const menu = await mountMenu();
  const links = recordEvents<NavMenuItem>(menu, 'zuvMenuItemWithLinkClicked');
  // Otherwise the link of Help would change the address of the test page.
  menu.addEventListener('click', event => event.preventDefault());
  await userEvent.click(item('Inbox'));
  await userEvent.click(item('Benefits'));
  item('Help').focus();
  // The space after Enter is a second press, which is why Help is reported twice.
  await userEvent.keyboard('{Enter} ');
  await settled();
  // Benefits has neither href nor routerLink: it is selected but not reported.
  expect(links.map(({ detail }) => detail.uniqueId)).toEqual(['Inbox', 'Help', 'Help']);
  expect(selected()).toEqual(['Help']);
  await menu.deselectMenuItems();
  await expect.poll(selected).toEqual([]);
});

test('navigating by attribute goes to the tab and opens the group', async () => {
  const menu = await mountMenu();
  const links = recordEvents(menu, 'zuvMenuItemWithLinkClicked');
  // No entry has this value, so the call must change nothing and send no event.
  await menu.navigateByAttribute('routerLink', '/nowhere');
  // The quotes would break an attribute selector built from this value.
  await menu.navigateByAttribute('routerLink', '/team/"shifts"');
  await expect.poll(shown).toEqual(['Shifts', 'Help']);
  expect([selected(), links.length]).toEqual([['Shifts'], 1]);
});

test('only an entry that started with a count can get another one', async () => {
  const menu = await mountMenu();
  expect(item('Inbox').badgeValue).toBe('99+');
  for (const [count, badge] of [
    [0, undefined],
    [99, '99'],
  ] as const) {
    // The 0 takes away Inbox's badge but not its right to a later one, so 99 appears in the second
    // round. Statements started with 0, which startingCounts leaves out, and stays without a
    // badge.
    await menu.updateMenuCount('Inbox', count);
    await menu.updateMenuCount('Statements', count);
    await settled();
    expect(['Inbox', 'Statements'].map(id => item(id).badgeValue ?? undefined)).toEqual([badge, undefined]);
  }
});

test('the options menu expands groups, expands them again and sorts, and reports each change', async () => {
  const menu = await mountMenu();
  const changes = recordEvents<NavMenuOptions>(menu, 'zuvMenuOptionsChanged');
  await chooseOption(menu, 'Expand all');
  await expect.poll(shown).toEqual(['Inbox', 'Taxes', 'Statements', 'Benefits', 'Help']);
  // Closes the groups from outside, so the next "Expand all" repeats the last choice and must
  // still open them.
  await menu.openMenus(false);
  await expect.poll(shown).not.toContain('Taxes');
  await chooseOption(menu, 'Expand all');
  await chooseOption(menu, 'Sort alphabetically');
  // Sorting works within each list: Statements and Taxes change places inside Pay, which itself
  // stands after Inbox.
  await expect.poll(shown).toEqual(['Benefits', 'Inbox', 'Statements', 'Taxes', 'Help']);
  await menu.setInitialOptionsState(true, true, null, false);
  await expect.poll(shown).toEqual(['Inbox', 'Taxes', 'Statements', 'Benefits', 'Help']);
  // Only the three choices made in the options menu count; openMenus and setInitialOptionsState
  // send no event.
  expect(changes).toHaveLength(3);
  expect(changes[2].detail).toEqual({ expandAll: true, compact: false, hoverTabs: false, alphabeticalSorting: true });
});

test('entries, headings and groups stay together when they are sorted, unsorted and replaced', async () => {
  const section = (name: string, ...entries: string[]) =>
    entry(name, {
      children: entries.map(label => entry(label, label === 'Zeta' ? { children: [entry('Y'), entry('X')] } : {})),
    });
  // Neither section starts in alphabetical order, and Zeta is a group among plain entries, so
  // sorting has to move both kinds of element.
  const staticMenus = [section('One', 'Zeta', 'Beta', 'Gamma'), section('Two', 'Omega', 'Alpha', 'Mu', 'Kappa')];
  const menu = await mountMenu({ staticMenus });
  // Takes the first of id, text and value that is not empty. A group's header has no id and no
  // text of its own, so its value stands for it.
  const drawn = () =>
    Array.from(menu.querySelectorAll<HTMLElement>('h2, zuv-nav-item'))
      .filter(element => element.checkVisibility({ visibilityProperty: true }))
      .sort((one, other) => one.getBoundingClientRect().top - other.getBoundingClientRect().top)
      .map(element => element.id || element.textContent || (element as HTMLZuvNavItemElement).value)
      .join(' ');
  const original = 'One Zeta Beta Gamma Two Omega Alpha Mu Kappa';
  expect(drawn()).toBe(original);
  await chooseOption(menu, 'Sort alphabetically');
  await expect.poll(drawn).toBe('One Beta Gamma Zeta Two Alpha Kappa Mu Omega');
  await chooseOption(menu, 'Default order');
  await expect.poll(drawn).toBe(original);
  // The sections change places while some entries go, some come and others move, so an element
  // reused for the wrong entry would show up in the order.
  menu.applicationMenu = { staticMenus: [section('Two', 'Mu', 'Pi', 'Omega'), section('One', 'Gamma', 'Zeta', 'Eta')] };
  await expect.poll(drawn).toBe('Two Mu Pi Omega One Gamma Zeta Eta');
});

test('a new menu keeps the selected entry and the current tab, even if they have moved', async () => {
  const menu = await mountMenu();
  await userEvent.click(item('Benefits'));
  const support = entry('Support', { children: [entry('News'), entry('Help'), entry('About')] });
  // By generatePath's count Benefits goes from 0,3 to 1,3, and Help from first to second in its
  // section, so an old path would point elsewhere. Reversing a copy leaves MENU intact for later
  // tests.
  menu.applicationMenu = { tabMenus: [...MENU.tabMenus].reverse(), staticMenus: [support] };
  await expect.poll(shown).toEqual(['Inbox', 'Benefits', 'News', 'Help', 'About']);
  await expect.poll(() => ids('zuv-tab[aria-selected="true"]')).toEqual(['Myself']);
  expect(selected()).toEqual(['Benefits']);
});

test('a menu that arrives during the first render has its tab marked, too', async () => {
  const place = await mount('<div></div>');
  const menu = Object.assign(document.createElement('zuv-nav-menu'), { isStandalone: true });
  // The callback runs as soon as the first div is in place, so the menu arrives while the element
  // is still loading.
  new MutationObserver(() => {
    if (menu.querySelector('div')) menu.applicationMenu = MENU;
  }).observe(menu, { childList: true });
  place.append(menu);
  await expect.poll(() => ids('zuv-tab[aria-selected="true"]')).toEqual(['Myself']);
});

test('the action of an empty tab clears the selection, runs and is reported', async () => {
  const onClick = vi.fn();
  const tabEmptyState = { text: 'Nothing yet.', actionButton: { text: 'Add', onClick } };
  const menu = await mountMenu({ ...MENU, tabMenus: [{ ...entry('Marked'), icon: 'star', tabEmptyState }] });
  const actions = recordEvents(menu, 'zuvActionButtonClicked');
  // Help belongs to a section and is shown below the empty tab as well, so there is a selection
  // for the action to clear.
  await menu.setActiveMenuItem('href', '#help');
  await expect.poll(selected).toEqual(['Help']);
  await expectAccessible(menu);
  await userEvent.click(inner(menu, '#zuv-empty-state-text + zuv-button'));
  await expect.poll(selected).toEqual([]);
  expect([onClick.mock.calls.length, actions.length]).toEqual([1, 1]);
});

test("the user's menu loads after a failed try, comes before the host's, and cannot run code", async () => {
  const run = 'window.hasRun = true';
  // The address cannot be loaded, so the handler would run without any click.
  const image = `<img src="x:" onerror="${run}">`;
  // Stencil takes the prefixes attr: and prop: as orders to set an attribute or a property, so
  // names are tried with and without them.
  const attributes = {
    onclick: run,
    'attr:onclick': run,
    href: `javascript:${run}`,
    innerHTML: image,
    'prop:innerHTML': image,
    outerHTML: image,
  };
  const bad = entry('Bad', { label: image, htmlLabel: `Bad${image}`, attributes });
  const answers = [
    new Response('', { status: 503 }),
    Response.json([{ staticMenus: [entry('Support', { children: [bad] })] }]),
  ];
  // Kept before the spy takes its place, because requests outside /gw still have to go through.
  const realFetch = window.fetch;
  const asked = vi.fn<typeof fetch>(async () => answers.shift()!);
  vi.spyOn(window, 'fetch').mockImplementation((url, init) =>
    (String(url).startsWith('/gw') ? asked : realFetch)(url, init),
  );

  await mountMenu({ staticMenus: MENU.staticMenus }, 'gateway-url="/gw" auth-token="secret" application-name="hr"');
  // Both menus have a section Support. They are merged by id, with the user's entry ahead of the
  // host's.
  await expect.poll(shown).toEqual(['Bad', 'Help']);
  expect(asked.mock.lastCall).toMatchObject([
    '/gw/nav/navigation/v1/user-menu/hr',
    { headers: { Authorization: 'Bearer secret', 'Accept-Language': expect.stringMatching(/^en/) } },
  ]);
  await settled();
  // The onclick and href values could only take effect on a click, so the last check needs one.
  await userEvent.click(item('Bad'));
  // The image of the rich text stays, but without its handler. The label's image must not become
  // an element at all.
  expect(inner(item('Bad'), 'img').hasAttribute('onerror')).toBe(false);
  expect(item('Bad').querySelector('a, img')).toBeNull();
  expect('hasRun' in window).toBe(false);
});

test('with the option on, resting the pointer on a tab chooses it', async () => {
  const menu = await mountMenu();
  await menu.setInitialOptionsState(false, false, true);
  // Waiting has to begin before the pointer moves, or the event could pass unheard.
  const chosen = nextEvent(menu, 'zuvNavMenuTabSelected');
  await userEvent.hover(item('Team'));
  expect((await chosen).detail).toEqual({ identifier: 'Team', index: 1 });
});
