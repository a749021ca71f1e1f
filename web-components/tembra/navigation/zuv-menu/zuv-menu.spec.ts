/*
 * Tests the menu through a real button, keyboard and pointer, from opening to the reported choice.
 * mountMenu puts a button beside a menu, open clicks it and waits until the menu is presented, and
 * row finds an entry in what is shown. Since the open menu appears in a popover elsewhere in the
 * document, rows are searched for in the whole page. Tests therefore close their menu or wait for
 * its end, or leftovers could be found by the next one.
 */
import { expectAccessible, inner, mount, nextEvent, recordEvents, settled, userEvent } from '../../testing';

type Menu = HTMLZuvMenuElement;

/**
 * Gives undefined while no such row is shown, in spite of the exclamation mark; the tests that
 * wait for a row rely on it.
 */
const row = (label: string) =>
  Array.from(document.querySelectorAll('zuv-select-item')).find(({ textContent }) => textContent!.trim() === label)!;
const rows = () => Array.from(document.querySelectorAll('zuv-select-item'), ({ textContent }) => textContent!.trim());

/** A button and its menu. */
async function mountMenu(entries: string, attributes = ''): Promise<{ button: HTMLElement; menu: Menu }> {
  const place = await mount(`<div><button>Open</button><zuv-menu ${attributes}>${entries}</zuv-menu></div>`);
  const button = inner(place, 'button');
  const menu = inner<Menu>(place, 'zuv-menu');
  // The promise is dropped here, because open waits for the menu's event instead.
  button.addEventListener('click', event => void menu.present(event));
  return { button, menu };
}

async function open({ button, menu }: { button: HTMLElement; menu: Menu }) {
  // Listening starts before the click, so the event cannot be missed.
  const presented = nextEvent(menu, 'zuvMenuPresented');
  await userEvent.click(button);
  await presented;
}

test('reports the value of the chosen entry unchanged, once the focus is back on the button', async () => {
  const parts = await mountMenu('<zuv-menu-item>A</zuv-menu-item><zuv-menu-item>B</zuv-menu-item>');
  const { button, menu } = parts;
  const value = { type: 'layout', value: true };
  // Set as a property, because an attribute could only carry text.
  menu.querySelectorAll('zuv-menu-item')[1].value = value;
  let focused: Element | null = null;
  menu.addEventListener('zuvMenuChanged', () => (focused = document.activeElement));
  await open(parts);
  expect(button.getAttribute('aria-expanded')).toBe('true');
  const dismissed = nextEvent(menu, 'zuvMenuDismissed');
  const changes = recordEvents<{ value: unknown }>(menu, 'zuvMenuChanged');
  // The focus starts on A, so one step down reaches B.
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await dismissed;
  expect(changes.map(({ detail }) => detail.value)).toEqual([value]);
  // The equality above would also accept a copy; this asks for the very same object.
  expect(changes[0].detail.value).toBe(value);
  expect([focused, button.getAttribute('aria-expanded')]).toEqual([button, 'false']);
});

test('a quick tap outside the menu right after choosing an entry keeps the choice', async () => {
  const parts = await mountMenu('<zuv-menu-item value="5">5</zuv-menu-item>');
  await open(parts);
  const changed = nextEvent<{ value: string }>(parts.menu, 'zuvMenuChanged');
  // Nothing is awaited between the two clicks, so the second one arrives before the menu has
  // finished closing.
  row('5').click();
  inner(document.body, 'zuv-interactive-popover zuv-backdrop').click();
  expect((await changed).detail.value).toBe('5');
});

test('a choice does not click the button or row that contains the menu', async () => {
  const place = await mount('<div><zuv-menu><zuv-menu-item value="a">A</zuv-menu-item></zuv-menu></div>');
  const menu = inner<Menu>(place, 'zuv-menu');
  // Clicks that bubble out of the menu would be recorded here.
  const presses = recordEvents(place, 'click');
  const entryClicks = recordEvents(inner(place, 'zuv-menu-item'), 'click');
  await menu.present(undefined, place);
  const changed = nextEvent(menu, 'zuvMenuChanged');
  await userEvent.dblClick(row('A')); // A double click must not choose twice.
  await changed;
  // The entry itself does get its one click, but the surrounding element must not hear of it.
  expect([presses.length, entryClicks.length]).toEqual([0, 1]);
});

test("a choice in an entry's menu closes both, and only that menu reports it", async () => {
  const parts = await mountMenu('<zuv-menu-item value="move" opens="places">Move</zuv-menu-item>');
  const places = document.createElement('zuv-menu');
  places.id = 'places';
  places.innerHTML = '<zuv-menu-item value="inbox">Inbox</zuv-menu-item>';
  // The second menu stands beside the first, not inside it; the entry finds it by its id.
  parts.menu.after(places);
  await open(parts);
  const shown = nextEvent(places, 'zuvMenuPresented');
  await userEvent.keyboard('{ArrowRight}');
  await shown;
  // Recorded on the body, where events of both menus arrive, so a second report by the outer menu
  // would show up.
  const changes = recordEvents(document.body, 'zuvMenuChanged');
  const dismissed = nextEvent(parts.menu, 'zuvMenuDismissed');
  await userEvent.click(row('Inbox'));
  await dismissed;
  // The target tells which menu reported the choice.
  expect(changes.map(({ target, detail }) => [target, detail])).toEqual([[places, { value: 'inbox' }]]);
  await vi.waitUntil(() => !document.querySelector('zuv-interactive-popover'));
});

test('a tap outside the menus closes them both', async () => {
  const parts = await mountMenu('<zuv-menu-item value="move" opens="places">Move</zuv-menu-item>');
  // This menu gets its entries as an items property rather than as elements.
  const places = Object.assign(document.createElement('zuv-menu'), { id: 'places', items: [{ label: 'Inbox' }] });
  parts.menu.after(places);
  await open(parts);
  const shown = nextEvent(places, 'zuvMenuPresented');
  // Resting the pointer on the entry is enough to open its menu.
  await userEvent.hover(row('Move'));
  await shown;
  const changes = recordEvents(document.body, 'zuvMenuChanged');
  inner(document.body, 'zuv-interactive-popover zuv-backdrop').click();
  await vi.waitUntil(() => !document.querySelector('zuv-interactive-popover'));
  // Closing without a choice must not be reported as one.
  expect(changes).toHaveLength(0);
});

test('an open menu follows its entries, also when it is opened a second time', async () => {
  const parts = await mountMenu('<zuv-menu-item>A</zuv-menu-item>', 'live-update');
  const { menu } = parts;
  // The second round shows that the menu still follows its entries after it has been closed once.
  for (const label of ['B', 'C']) {
    await open(parts);
    const entry = document.createElement('zuv-menu-item');
    entry.textContent = label;
    menu.append(entry);
    // The entry was added while the menu was open, so its row must appear without opening the menu
    // again.
    await vi.waitUntil(() => row(label));
    // This is the first entry, A; changing a property must reach its row as well.
    inner(menu, 'zuv-menu-item').setAttribute('disabled', '');
    await vi.waitUntil(() => row('A').getAttribute('aria-disabled') === 'true');
    const dismissed = nextEvent(menu, 'zuvMenuDismissed');
    await userEvent.keyboard('{Escape}');
    await dismissed;
  }
  await open(parts);
  expect(rows()).toEqual(['A', 'B', 'C']);
});

test('custom content is shown instead of a list, and is back in the menu afterwards', async () => {
  const parts = await mountMenu('<p slot="custom-content">Hello</p>');
  // The node is kept, because the menu moves this very element into the popover and back.
  const content = inner(parts.menu, 'p');
  // The second showing fails if the content was not returned properly after the first.
  for (let showing = 0; showing < 2; showing++) {
    await open(parts);
    expect(content.closest('zuv-interactive-popover')).not.toBeNull();
    const dismissed = nextEvent(parts.menu, 'zuvMenuDismissed');
    await parts.menu.dismiss();
    await dismissed;
    expect(content.parentElement).toBe(parts.menu);
  }
});

test('a menu of several choices stays open, reports each tick and remembers it', async () => {
  const parts = await mountMenu(
    '<zuv-menu-item value="a">A</zuv-menu-item><zuv-menu-item value="b">B</zuv-menu-item>',
    'multiple',
  );
  const changes = recordEvents<{ value: string }>(parts.menu, 'zuvMenuChanged');
  // Looked up at each use, since opening the menu again may build new boxes. Index 1 is B.
  const box = () => document.querySelectorAll('zuv-checkbox')[1];
  await open(parts);
  await userEvent.click(box());
  await vi.waitUntil(() => changes.length);
  expect([changes.map(({ detail }) => detail.value), await parts.menu.isPresented()]).toEqual([['b'], true]);
  const dismissed = nextEvent(parts.menu, 'zuvMenuDismissed');
  await userEvent.keyboard('{Escape}');
  await dismissed;
  await open(parts);
  // The tick must survive closing, although nothing outside the menu has stored it.
  expect(box().checked).toBe(true);
  await parts.menu.dismiss();
});

test('a second tap while the menu opens does not open another one', async () => {
  const { menu, button } = await mountMenu('<zuv-menu-item>A</zuv-menu-item>');
  // Both calls are made before the first has finished, and both must give the same popover.
  const [first, second] = await Promise.all([menu.present(undefined, button), menu.present(undefined, button)]);
  // Gives a second popover time to appear before they are counted.
  await settled();
  expect(first).toBe(second);
  expect(document.querySelectorAll('zuv-interactive-popover')).toHaveLength(1);
  await menu.dismiss();
});

test('a menu that is opened again while it closes shows its content again', async () => {
  const parts = await mountMenu('<p slot="custom-content">Hello</p>');
  await open(parts);
  const closing = nextEvent(parts.menu, 'zuvMenuWillDismiss');
  // Not awaited, so that the next opening falls into the closing phase.
  void parts.menu.dismiss();
  await closing;
  const popover = await parts.menu.present(undefined, parts.button);
  // The content has to end up in the new popover, not be left in the one that is closing.
  expect(popover?.querySelector('p')?.textContent).toBe('Hello');
  await parts.menu.dismiss();
  await vi.waitUntil(() => !document.querySelector('zuv-interactive-popover'));
});

test('closing a menu with content of its own does not report the choice of last time again', async () => {
  // The select item is the menu's own content here, not a row made from an entry.
  const parts = await mountMenu('<zuv-select-item slot="custom-content" value="a" label="A"></zuv-select-item>');
  const changes = recordEvents<{ value: string }>(parts.menu, 'zuvMenuChanged');
  await open(parts);
  const chosen = nextEvent(parts.menu, 'zuvMenuDismissed');
  await userEvent.click(row('A'));
  await chosen;
  // The second opening ends with a tap outside, so a value kept from the first would be reported
  // now.
  await open(parts);
  const dismissed = nextEvent(parts.menu, 'zuvMenuDismissed');
  inner(document.body, 'zuv-interactive-popover zuv-backdrop').click();
  await dismissed;
  // A single "a" stands for the first opening; a repeated report would make it two.
  expect(changes.map(({ detail }) => detail.value)).toEqual(['a']);
});

// The attributes in the last column belong to the menu, the markup before them to its entries.
test.each([
  ['entries', '<zuv-menu-item icon="edit">A</zuv-menu-item><zuv-menu-item opens="x" has-divider>B</zuv-menu-item>', ''],
  ['no entry', '', 'loading'],
  ['groups', '<zuv-menu-item group="G" disabled>A</zuv-menu-item>', 'group-by'],
])('an open menu with %s is accessible', async (_, entries, attributes) => {
  const parts = await mountMenu(entries, attributes);
  await open(parts);
  // The check should see the finished popover, not one that is still rendering.
  await settled();
  await expectAccessible(inner(document.body, 'zuv-interactive-popover'));
  await parts.menu.dismiss();
});
