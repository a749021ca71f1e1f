/*
 * Exercises navigation groups and their entries in a rendered page, mostly by real keys and
 * clicks. Most tests mount the same three-level menu, then compare which entries are visible,
 * selected, focused or reachable by Tab. Renders, closing and the focus on entering a group finish
 * later than the action that starts them, so the checks wait with `settled` or poll.
 */
import { expectAccessible, inner, mount, recordEvents, settled, userEvent } from '../../testing';

type Group = HTMLZuvNavItemGroupElement;
type Item = HTMLZuvNavItemElement;

/** As the drawer page writes it: no levels, and a line between the entries. */
const MENU = `
  <zuv-nav-item-group>
    <zuv-nav-item id="home" value="Home"></zuv-nav-item>
    <zuv-nav-item-group id="pay" header="Pay">
      <zuv-nav-item id="statements" value="Statements"></zuv-nav-item>
      <zuv-nav-item-group id="taxes" header="Taxes">
        <zuv-nav-item id="forms" value="Forms"></zuv-nav-item>
      </zuv-nav-item-group>
    </zuv-nav-item-group>
    <zuv-divider></zuv-divider>
    <zuv-nav-item id="help" value="Help"></zuv-nav-item>
    <zuv-nav-item-group id="time" header="Time">
      <zuv-nav-item id="schedule" value="Schedule"></zuv-nav-item>
    </zuv-nav-item-group>
  </zuv-nav-item-group>`;

/**
 * The cast checks nothing: an unknown id gives null and fails where it is used.
 */
const byId = <E extends HTMLElement = Item>(id: string) => document.getElementById(id) as E;
/**
 * `:scope >` limits the match to the heading that the group renders itself; headings of inner
 * groups lie deeper.
 */
const headingOf = (id: string) => inner<Item>(byId(id), ':scope > .zuv-group-container > zuv-nav-item');
/**
 * Visibility is inherited, so an entry also counts as hidden when a group further out is closed.
 */
const isVisible = (element: Element) => getComputedStyle(element).visibility === 'visible';
/**
 * Headings are `zuv-nav-item` elements too and are included.
 */
const tabStops = () => Array.from(document.querySelectorAll('zuv-nav-item[tabindex="0"]'));
/** An entry by its id, a heading by that of its group. */
const focusedName = () => {
  // Headings have no id here, so focus on the heading of "pay" gives "pay", while focus on the
  // entry "home" gives "home".
  const { activeElement } = document;
  return activeElement?.id || activeElement?.closest('zuv-nav-item-group')?.id;
};
/**
 * Polls, because entering a group moves the focus only after a timer.
 */
const focused = (name: string) => vi.waitFor(() => expect(focusedName()).toBe(name));
const shown = (id: string, visible = true) => vi.waitFor(() => expect(isVisible(byId(id))).toBe(visible));

test('groups find their own level: the outermost one is open and has no heading', async () => {
  const menu = await mount<Group>(MENU);
  expect(menu.getAttribute('role')).toBe('menubar');
  expect([menu, byId('pay'), byId('taxes')].map(group => group.dataset['level'])).toEqual(['root', 'L1', 'L2']);
  expect(isVisible(byId('home'))).toBe(true);
  expect(isVisible(byId('statements'))).toBe(false);
  // Entries count one deeper than their group: those in "root" are "level-1", those in "L2" are
  // "level-3".
  expect(['home', 'statements', 'forms'].map(id => byId(id).level)).toEqual(['level-1', 'level-2', 'level-3']);
  await expectAccessible(menu);
});

test('entries that a page adds to a rendered group land among its entries', async () => {
  const menu = await mount<Group>(MENU);
  const added = Object.assign(document.createElement('zuv-nav-item'), { value: 'New', id: 'new' });
  byId('pay').appendChild(added);
  await settled();
  expect(added.level).toBe('level-2');
  expect(isVisible(added)).toBe(false);
  // No wait is needed: the entry is visible as soon as it stands in the open outermost group.
  menu.appendChild(added);
  expect(isVisible(added)).toBe(true);
});

test('the arrow keys wrap around in a level, skip lines and closed groups, and enter and leave groups', async () => {
  await mount(MENU);
  await userEvent.tab();
  await focused('home');
  // The level is home, pay, help, time. From "time", index 3, a step down gives (3 + 1 + 4) % 4 =
  // 0, which is "home" again.
  for (const name of ['pay', 'help', 'time', 'home']) {
    await userEvent.keyboard('{ArrowDown}');
    await focused(name);
  }
  // Upwards from "home" the sum is (0 - 1 + 4) % 4 = 3, which is "time".
  for (const name of ['time', 'help', 'pay']) {
    await userEvent.keyboard('{ArrowUp}');
    await focused(name);
  }
  await userEvent.keyboard('{ArrowRight}');
  await focused('statements');
  // Down reaches the heading of "taxes"; Right opens that group and enters it.
  await userEvent.keyboard('{ArrowDown}{ArrowRight}');
  await focused('forms');
  await userEvent.keyboard('{ArrowLeft}');
  await focused('taxes');
  await shown('forms', false);
  await userEvent.keyboard('{ArrowLeft}');
  await focused('pay');
  await shown('statements', false);
  // The group around "pay" is the outermost one and has no heading to go to, so the focus stays.
  await userEvent.keyboard('{ArrowLeft}');
  await focused('pay');
  await settled();
  // Each move takes the tab stop from the entry it leaves, so just one remains.
  expect(tabStops()).toEqual([headingOf('pay')]);
});

test('a press on a heading only toggles its own group; an entry is chosen and the page gets the click', async () => {
  const menu = await mount<Group>(MENU);
  const choices = recordEvents(menu, 'zuvNavItemChange');
  const clicks = recordEvents(byId('statements'), 'click');
  await userEvent.click(headingOf('pay'));
  await shown('statements');
  // Opening "pay" leaves the group inside it closed.
  expect(isVisible(byId('forms'))).toBe(false);
  expect(headingOf('pay').getAttribute('aria-expanded')).toBe('true');
  expect(choices).toHaveLength(0);

  byId('statements').focus();
  await userEvent.keyboard('{Enter}');
  expect(clicks).toHaveLength(1);
  await userEvent.keyboard(' ');
  // Choosing the entry that is already selected is reported again.
  expect(choices.map(({ target }) => target)).toEqual([byId('statements'), byId('statements')]);
  await settled();
  // A heading is marked while its group holds the selected entry.
  expect(headingOf('pay').selected).toBe(true);

  await userEvent.click(byId('help'));
  await settled();
  expect(byId('statements').selected).toBe(false);
  expect(headingOf('pay').selected).toBe(false);
  await menu.deselect();
  await settled();
  expect(byId('help').selected).toBe(false);
  // The outermost group ignores being closed, so its own entries stay while "pay" closes.
  expect(isVisible(byId('home'))).toBe(true);
  await shown('statements', false);
});

test('closing all keeps the groups around the selected entry open, and the tab stop visible', async () => {
  const menu = await mount<Group>(MENU);
  byId('statements').selected = true;
  await menu.expandOrCollapse(true);
  await shown('forms');
  // Focus makes "forms" the tab stop, and losing the focus doesn't take that away.
  byId('forms').focus();
  byId('forms').blur();
  await menu.expandOrCollapse(false);
  await shown('forms', false);
  expect([byId('statements'), byId('schedule')].map(isVisible)).toEqual([true, false]);
  await settled();
  // "taxes" closes around the tab stop. The heading of "pay" takes it over, as the outermost
  // heading that can, and the groups inside are told not to.
  expect(tabStops()).toEqual([headingOf('pay')]);
});

test('a group opens at the start around a selected entry, and "maintain-open" keeps it open', async () => {
  const menu = await mount<Group>(`
    <zuv-nav-item-group>
      <zuv-nav-item-group header="Pay" maintain-open><zuv-nav-item id="statements" selected></zuv-nav-item></zuv-nav-item-group>
      <zuv-nav-item-group header="Time"><zuv-nav-item id="schedule"></zuv-nav-item></zuv-nav-item-group>
    </zuv-nav-item-group>`);
  // Only the first group holds a selected entry, so only that one starts open.
  expect([byId('statements'), byId('schedule')].map(isVisible)).toEqual([true, false]);
  await menu.deselect();
  await settled();
  expect(byId('statements').selected).toBe(false);
  expect(isVisible(byId('statements'))).toBe(true);
});

test('groups and entries take the dark look of the group around them, also when it changes', async () => {
  // A string pattern replaces the first match only, so just the outermost group is set to dark and
  // the others have to take it over.
  const menu = await mount<Group>(MENU.replace('<zuv-nav-item-group>', '<zuv-nav-item-group is-dark>'));
  const areDark = () => [byId('home'), headingOf('taxes'), byId('forms')].map(item => item.matches('.nav-item-dark'));
  expect(areDark()).toEqual([true, true, true]);
  menu.isDark = false;
  // The change travels in steps: the outermost group renders, then has the groups and entries
  // inside render again.
  await settled();
  await settled();
  expect(areDark()).toEqual([false, false, false]);
});

test('attributes and rich text from a server cannot run code', async () => {
  const run = vi.fn();
  // Inline handlers look up names on `window`, so a handler that got through would reach the mock
  // and be counted.
  Object.assign(window, { run });
  const group = await mount<Group>('<zuv-nav-item-group header="Pay"></zuv-nav-item-group>');
  // One harmless attribute among a listener, an inline handler and a property that would replace
  // the content.
  group.htmlAttributes = { 'data-id': '7', onClick: run, onclick: 'run()', innerHTML: '<img onerror="run()">' };
  group.htmlHeader = '<b>Pay</b><img src="x" onerror="run()"><a href="javascript:run()">now</a>';
  await vi.waitFor(() => expect(inner(inner(group, 'zuv-nav-item'), 'b').textContent).toBe('Pay'));
  const heading = inner(group, 'zuv-nav-item');
  expect(heading.dataset['id']).toBe('7');
  // Would call `run` if either click handler had been passed on.
  heading.click();
  // The link itself stays in the text, but without its target.
  expect(inner(heading, 'a').hasAttribute('href')).toBe(false);
  expect(heading.shadowRoot!.innerHTML).not.toContain('onerror');
  expect(run).not.toHaveBeenCalled();
});
