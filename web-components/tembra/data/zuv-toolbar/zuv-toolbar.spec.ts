/*
 * Tests how a toolbar shares its buttons between the visible row and the overflow menu as its
 * width changes, and how a button reacts to clicks. Most tests mount a toolbar in a box of fixed
 * width, then compare the labels that take up space with the labels in the menu. They need real
 * layout, because widths and positions decide the results. Since the toolbar reacts to a resize
 * with a delay, expectations after one are polled with `vi.waitFor`.
 */
import { inner, mount, recordEvents, settled, userEvent } from '../../testing';

type Toolbar = HTMLZuvToolbarElement;
type Button = NonNullable<Toolbar['leftButtons']>[number];

/**
 * Together too wide for boxes of 200 to 320 pixels, but not for 900.
 */
const NAMES = ['Alpha', 'Bravo', 'Charlie', 'Delta', 'Echo'];
const named = (label: string, more: Partial<Button> = {}): Button => ({ label, emphasis: 'low', ...more });

/**
 * The box sets the width, so a test resizes the toolbar through its parent. The buttons are
 * assigned before the toolbar is attached, so the first render already has them.
 */
async function mountToolbar(width: number, buttons: Partial<Toolbar>, attributes = ''): Promise<Toolbar> {
  const place = await mount(`<div style="width: ${width}px"></div>`);
  const toolbar = Object.assign(document.createElement('zuv-toolbar'), buttons);
  if (attributes) toolbar.setAttribute(attributes, '');
  place.append(toolbar);
  await settled(place);
  return toolbar;
}

const shownIn = (toolbar: Toolbar) =>
  Array.from(toolbar.querySelectorAll<HTMLElement>('.zuv-toolbar-button'))
    .filter(({ offsetWidth }) => offsetWidth > 0)
    .map(({ textContent }) => textContent?.trim());
const menuItems = (toolbar: Toolbar) => Array.from(toolbar.querySelectorAll<HTMLElement>('zuv-menu-item'));
const menuOf = (toolbar: Toolbar) => menuItems(toolbar).map(({ textContent }) => textContent?.trim());
/** The menu's entries read their properties from attributes too. */
const isSet = (item: HTMLElement, name: string) => !!(item as never)[name] || item.hasAttribute(name);
const hasMenuButton = (toolbar: Toolbar) => inner(toolbar, '.zuv-toolbar-overflow-menu').offsetWidth > 0;

test('buttons that do not fit are in the menu, in their order, before the hidden ones', async () => {
  const clickHandler = vi.fn();
  const leftButtons = [
    named('Secret', { hidden: true }),
    ...NAMES.map(name => named(name, { hasDivider: true, disabled: name === 'Echo', clickHandler })),
  ];
  const toolbar = await mountToolbar(320, { leftButtons });
  const shown = shownIn(toolbar);
  expect(shown.length).toBeGreaterThan(0);
  // Demands just that some buttons fit and some don't, as the exact number depends on the font.
  expect(shown.length).toBeLessThan(NAMES.length);
  expect([...shown, ...menuOf(toolbar)]).toEqual([...NAMES, 'Secret']);
  expect(hasMenuButton(toolbar)).toBe(true);
  const items = menuItems(toolbar);
  // The first entry has no divider although its button asks for one, and the last is "Secret",
  // which never asked. With Delta, Echo and Secret in the menu the expected values are false,
  // true, false.
  expect(items.map(item => isSet(item, 'hasDivider'))).toEqual(items.map((_, at) => at > 0 && at < items.length - 1));
  // The last entry is "Secret", so the one before it is Echo, the disabled button.
  expect(isSet(items.at(-2)!, 'disabled')).toBe(true);
  expect(toolbar.scrollWidth).toBeLessThanOrEqual(320);
});

test('one resize moves every button that no longer fits, with an event for each', async () => {
  const toolbar = await mountToolbar(900, { leftButtons: NAMES.map(name => named(name)) });
  expect(shownIn(toolbar)).toEqual(NAMES);
  expect(hasMenuButton(toolbar)).toBe(false);
  // Recording starts after the first layout, so just the two resizes below are counted.
  const added = recordEvents(toolbar, 'zuvItemAdded');
  const removed = recordEvents(toolbar, 'zuvItemRemoved');
  toolbar.parentElement!.style.width = '200px';
  await vi.waitFor(() => expect(menuOf(toolbar).length).toBeGreaterThan(2));
  toolbar.parentElement!.style.width = '900px';
  await vi.waitFor(() => expect(shownIn(toolbar)).toEqual(NAMES));
  // Every button that went into the menu has come back, so both events must have been sent equally
  // often.
  expect(removed.length).toBe(added.length);
  await vi.waitFor(() => expect(hasMenuButton(toolbar)).toBe(false));
});

test('a toolbar in a hidden part of the page sorts its buttons when it is shown', async () => {
  const place = await mount('<div style="display: none; width: 900px"></div>');
  const toolbar = Object.assign(document.createElement('zuv-toolbar'), {
    rightButtons: NAMES.map(name => named(name)),
  });
  place.append(toolbar);
  await settled(place);
  // Only the parent changes here. The toolbar has to notice by itself that it now has a width.
  place.style.display = '';
  await vi.waitFor(() => expect(shownIn(toolbar)).toEqual(NAMES));
});

test('a new list of buttons is distributed again', async () => {
  const toolbar = await mountToolbar(250, { leftButtons: NAMES.map(name => named(name)) });
  toolbar.leftButtons = [named('Zulu')];
  await settled();
  // Both lists are compared in one go, so an old button left over in either place fails the test.
  await vi.waitFor(() => expect([shownIn(toolbar), menuOf(toolbar)]).toEqual([['Zulu'], []]));
  toolbar.leftButtons = NAMES.map(name => named(name));
  await vi.waitFor(() => expect(menuOf(toolbar).length).toBeGreaterThan(0));
  expect([...shownIn(toolbar), ...menuOf(toolbar)]).toEqual(NAMES);
});

test('sides that do not fit beside each other stand one above the other, unless wrapping is off', async () => {
  const buttons = { leftButtons: [named('Alpha'), named('Bravo')], rightButtons: [named('Charlie'), named('Delta')] };
  const topOf = (toolbar: Toolbar, side: string) =>
    inner(toolbar, `.zuv-toolbar-slot-${side}`).getBoundingClientRect().top;
  const narrow = await mountToolbar(220, buttons);
  // Once wrapped, the right side is the upper row.
  await vi.waitFor(() => expect(topOf(narrow, 'right')).toBeLessThan(topOf(narrow, 'left')));
  narrow.parentElement!.style.width = '800px';
  await vi.waitFor(() => expect(topOf(narrow, 'right')).toBe(topOf(narrow, 'left')));
  const fixed = await mountToolbar(220, buttons, 'disable-wrap');
  expect(topOf(fixed, 'right')).toBe(topOf(fixed, 'left'));
  // At the same 220 pixels the sides stay in one row, so the space has to come from moving buttons
  // to the menu.
  expect(menuOf(fixed)).toContain('Bravo');
});

test('a button runs its handler or opens its menu, and looks selected while that is open', async () => {
  const clickHandler = vi.fn();
  const toolbar = await mountToolbar(600, {
    leftButtons: [
      named('Star', { clickHandler, selectable: true }),
      { tooltip: 'Sort', icon: 'filter', opens: 'sorts' },
    ],
  });
  const menu = await mount('<zuv-menu id="sorts"></zuv-menu>');
  const present = vi.fn();
  // A spy replaces the real method, so no menu opens. That is why the test sends the opening and
  // closing events itself further down.
  Object.defineProperty(menu, 'present', { value: present });
  const [star, sort] = toolbar.querySelectorAll<HTMLZuvButtonElement>('.zuv-toolbar-button');
  const isSelected = (button: Element) => button.classList.contains('zuv-toolbar-btn-selected');

  await userEvent.click(star);
  expect([clickHandler.mock.calls.length, isSelected(star)]).toEqual([1, true]);
  await userEvent.click(star);
  // The handler runs on both clicks, while the selected look goes on and off again.
  expect([clickHandler.mock.calls.length, isSelected(star)]).toEqual([2, false]);

  await userEvent.click(sort);
  expect(present).toHaveBeenCalledExactlyOnceWith(expect.any(Event), sort);
  // `targetSource` names the button that the popover belongs to, which links the menu's event to
  // "Sort" and not to "Star".
  const popover = Object.assign(document.createElement('zuv-interactive-popover'), { targetSource: sort });
  menu.append(popover);
  menu.dispatchEvent(new CustomEvent('zuvMenuPresented', { bubbles: true }));
  expect(isSelected(sort)).toBe(true);
  // Sent on the popover without bubbling, unlike the event that reports the opening.
  popover.dispatchEvent(new CustomEvent('zuvPopoverWillDismiss'));
  expect(isSelected(sort)).toBe(false);
});
