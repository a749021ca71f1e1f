/*
 * Drives the select in a real browser page, with real clicks and keys, and checks what a user or a
 * form would notice: the text shown, the value, the marks on the options, the focus and the
 * events. Most tests mount a field with mountSelect, open its list with open and choose with
 * press; both helpers start listening before they act and return once the page has come to rest.
 * The window width decides the kind of list, a dialog on narrow screens and a popover on wide
 * ones, so many tests run at two widths. TypeAhead is also tested alone, with made-up key events
 * and plain records as options.
 */
import { expectAccessible, inner, mount, nextEvent, page, recordEvents, settled, userEvent } from '../../../testing';
import { TypeAhead } from './type-ahead';

type Select = HTMLZuvSelectElement;
type Option = HTMLZuvSelectOptionElement;

// The width decides between dialog and popover, so a test that sets none of its own would
// otherwise depend on the one that ran before it.
afterEach(() => page.viewport(390, 844));

/** A field with one option for each label. */
async function mountSelect(labels: string[], attributes = '') {
  // The options get no value, so readOption falls back to the label: choosing March makes the
  // value "March".
  const options = labels.map(label => `<zuv-select-option label="${label}"></zuv-select-option>`).join('');
  const field = await mount(
    `<zuv-input-container><zuv-label>Month</zuv-label><zuv-select ${attributes}>${options}</zuv-select></zuv-input-container>`,
  );
  const select = inner<Select>(field, 'zuv-select');
  const changes = recordEvents<{ value: unknown }>(select, 'zuvChange');
  // A function, not a list: it maps the recorded events anew at each call, so a test can check the
  // changes so far at several points.
  return { field, select, changed: () => changes.map(({ detail }) => detail.value) };
}

/**
 * The placeholder is drawn in the same box, so an empty field yields that text here.
 */
const shown = (select: Select) => inner(select, '.select-text').textContent;
const optionsOf = (select: Select) => Array.from(select.querySelectorAll<Option>('zuv-select-option'));
/**
 * Reads the marks on the option elements, which the select sets itself. This checks them
 * separately from its value.
 */
const chosenOf = (select: Select) =>
  optionsOf(select)
    .filter(({ selected }) => selected)
    .map(({ label }) => label);

async function open(select: Select, act: () => Promise<unknown> = () => userEvent.click(select)) {
  // Listens before acting, as the event could otherwise pass before anyone waits for it.
  const presented = nextEvent(select, 'zuvPresented');
  await act();
  await presented;
  // zuvPresented is emitted at the start of prepareList, before the focus has moved into the list,
  // so the event alone is too early for tests that look at the focus or press keys.
  await settled();
}

async function press(select: Select, text: string) {
  const dismissed = nextEvent(select, 'zuvDismissed');
  // The field may show the same text as a row, such as Berlin once it is chosen; the last match is
  // the one in the list. Without `exact`, a text would also match inside longer ones.
  await userEvent.click(page.getByText(text, { exact: true }).last());
  await dismissed;
  await settled();
}

const MONTHS = ['January', 'February', 'March', 'April'];

test('a second tap while the files of the list load opens it once', async () => {
  const { select } = await mountSelect(MONTHS);
  const presented = recordEvents(document.body, 'zuvDialogDidPresent');
  // The first click makes the select render its dialog as a child of its own. The observer
  // resolves at that moment, before the dialog has loaded.
  const rendered = new Promise(resolve => new MutationObserver(resolve).observe(select, { childList: true }));
  select.click();
  await rendered;
  // Proves that the second click really falls into the loading time; otherwise the test could pass
  // without trying anything.
  expect(inner(select, 'zuv-dialog').matches('.hydrated')).toBe(false);
  select.click();
  await vi.waitUntil(() => presented.length);
  await settled();
  // Compares every dialog in the document, so a second one would fail the test even if it were
  // hidden.
  expect([...document.querySelectorAll('zuv-dialog')].map(dialog => dialog.checkVisibility())).toEqual([true]);
  expect(document.querySelector('zuv-dialog zuv-select-item')?.checkVisibility()).toBe(true);
  await select.close();
});

// The two widths lie on either side of the limit that isWide applies.
test.each([
  ['dialog', 390],
  ['popover', 768],
])('a row chosen in the %s is the value, once; closing without a choice changes nothing', async (kind, width) => {
  await page.viewport(width, 844);
  const { select, changed, field } = await mountSelect(MONTHS, 'placeholder="Choose"');
  // A popover counts as a list box here because the select is single and its four options stay
  // below `filterAt`, so there is no search field.
  expect(select.getAttribute('aria-haspopup')).toBe(kind === 'dialog' ? 'dialog' : 'listbox');
  expect([shown(select), changed()]).toEqual(['Choose', []]);
  await open(select);
  // The dialog is rendered inside the select but stands directly under the body while it is open.
  await expectAccessible(document.querySelector(kind === 'dialog' ? 'body > zuv-dialog' : 'zuv-interactive-popover')!);
  await press(select, 'March');
  // One event for one choice: the value that the select sets itself must not come back as a second
  // change.
  expect([shown(select), select.value, changed(), chosenOf(select)]).toEqual(['March', 'March', ['March'], ['March']]);
  expect(select.getAttribute('aria-label')).toBe('Month: March');
  expect(document.activeElement).toBe(select);
  await expectAccessible(field);

  const cancelled = nextEvent(select, 'zuvCancel');
  await open(select, () => userEvent.keyboard('{Enter}'));
  expect((document.activeElement as HTMLZuvSelectItemElement).label).toBe('March');
  // The arrow moves the focus to April without choosing it. Escape then closes the list with no
  // `value` in its data, so takeChoice emits zuvCancel and leaves March.
  await userEvent.keyboard('{ArrowDown}{Escape}');
  await cancelled;
  expect([select.value, changed()]).toEqual(['March', ['March']]);
});

test.each([390, 768])(
  'a quick tap beside the list right after one on a row keeps the choice (%i wide)',
  async width => {
    await page.viewport(width, 844);
    const { select, changed } = await mountSelect(MONTHS);
    await open(select);
    const dismissed = nextEvent(select, 'zuvDismissed');
    const list = document.querySelector('zuv-menu-container')!;
    list.querySelectorAll('zuv-select-item')[2].click();
    // Both clicks happen in the same task, so the backdrop is hit while the row's choice is still
    // closing the list. The first of the two has to win.
    list.closest('zuv-dialog, zuv-interactive-popover')!.querySelector('zuv-backdrop')!.click();
    await dismissed;
    expect([select.value, changed()]).toEqual(['March', ['March']]);
  },
);

test('values of any kind come back as they are, and the page can change them', async () => {
  const { select, changed } = await mountSelect(['One', 'Two', 'Three']);
  const values = [{ id: 1 }, { id: 2 }, 3];
  optionsOf(select).forEach((option, index) => (option.value = values[index]));
  // The value set next is a different object from the option's record, so `===` would not find it.
  // By `id`, 2 equals 2 and "Two" is chosen; the plain number 3 has no such member, gives
  // undefined and doesn't match.
  select.compareWith = 'id';
  select.value = { id: 2 };
  await vi.waitFor(() => expect(shown(select)).toBe('Two'));
  expect(chosenOf(select)).toEqual(['Two']);
  await open(select);
  await press(select, 'One');
  // Checks identity, not equality: the page gets back the very record that it gave to the option.
  expect(select.value).toBe(values[0]);
  select.value = '';
  await settled();
  // Emptying the field from the page unmarks the option but is not reported; the single change is
  // the user's choice of "One".
  expect([shown(select), chosenOf(select), changed()]).toEqual(['', [], [values[0]]]);
});

test.each([
  ['', 'b', 'B', 'b'],
  ['multiple', ['b', 'c'], 'B, C', ['b', 'c']],
])('options added after the value was set are selected by it (%s)', async (attributes, value, text, kept) => {
  const { select, changed } = await mountSelect([], attributes);
  // No option exists yet. The value has to survive this and the first additions, until its option
  // arrives.
  select.value = value;
  await settled();
  for (const label of ['A', 'B', 'C']) {
    // Each addition is noticed by the select's MutationObserver, which reads the options again
    // after a pause of 50 ms.
    select.append(Object.assign(document.createElement('zuv-select-option'), { label, value: label.toLowerCase() }));
  }
  await vi.waitFor(() => expect(shown(select)).toBe(text));
  expect([select.value, changed()]).toEqual([kept, []]);
});

test('a page without a form can mark options as selected; in a single select the last one marked counts', async () => {
  const { select, changed } = await mountSelect(MONTHS);
  const [january, february, march] = optionsOf(select);
  january.selected = true;
  await vi.waitFor(() => expect(shown(select)).toBe('January'));
  await open(select);
  await press(select, 'April');
  // Both marks are set before the delayed reading runs, so it finds two marked options at once and
  // has to decide; March stands last.
  february.selected = march.selected = true;
  await vi.waitFor(() => expect(shown(select)).toBe('March'));
  // The marks set by the page change the value without an event, so April, chosen by the user, is
  // the single change reported.
  expect([select.value, chosenOf(select), changed()]).toEqual(['March', ['March'], ['April']]);
});

test('options that arrive while the list is open join it', async () => {
  const { select } = await mountSelect(['January']);
  await open(select);
  // The new option has no value either, so its label becomes the value, as for the others.
  select.append(Object.assign(document.createElement('zuv-select-option'), { label: 'February' }));
  await vi.waitFor(() => expect(document.querySelectorAll('zuv-select-item')).toHaveLength(2));
  await press(select, 'February');
  expect(select.value).toBe('February');
});

test('ticks stay when the page replaces the records of the options by equal ones', async () => {
  await page.viewport(1000, 844);
  const { select, changed } = await mountSelect(MONTHS, 'multiple compare-with="id"');
  // Each call makes new records with the option's index as `id`, so February is 1. They are equal
  // by `id` but not by `===`, which is why isSameList sees a change and the open list is
  // refreshed.
  const giveRecords = () => optionsOf(select).forEach((option, id) => (option.value = { id }));
  giveRecords();
  await open(select);
  await userEvent.click(page.getByRole('option', { name: 'February' }));
  const list = document.querySelector('zuv-menu-container')!;
  const before = list.items;
  giveRecords();
  // Waits until the list has received a new array. Pressing OK earlier would test the old rows and
  // prove nothing about the ticks.
  await expect.poll(() => list.items).not.toBe(before);
  await press(select, 'OK');
  expect(changed()).toEqual([[{ id: 1 }]]);
});

test.each([390, 1000])('a list opened before its options arrive takes the focus later (%i wide)', async width => {
  await page.viewport(width, 844);
  const { select } = await mountSelect([]);
  select.focus();
  await open(select, () => userEvent.keyboard('{Enter}'));
  for (const label of ['January', 'February']) {
    select.append(Object.assign(document.createElement('zuv-select-option'), { label }));
  }
  // refreshList moves the focus to a row because it was not yet inside the list, at most on the
  // panel around it.
  await vi.waitFor(() => expect(document.activeElement).toMatchObject({ label: 'January' }));
  const dismissed = nextEvent(select, 'zuvDismissed');
  // One step down from January and Enter give February, which shows that the keys work from the
  // row that took the focus late.
  await userEvent.keyboard('{ArrowDown}{Enter}');
  await dismissed;
  expect(select.value).toBe('February');
});

test('a list stays in the window when the phone is turned', async () => {
  // At 844 pixels the list opens as a popover beside the field. It stays one when the window
  // becomes narrow, so its place has to be adjusted.
  await page.viewport(844, 390);
  const { select } = await mountSelect(MONTHS);
  await open(select);
  await page.viewport(390, 844);
  const row = document.querySelector('zuv-select-item')!;
  await vi.waitFor(() => expect(row.getBoundingClientRect().left).toBeGreaterThanOrEqual(0));
  await select.close();
});

test('typing chooses in the closed field and moves the focus in the open list', async () => {
  await page.viewport(1000, 800);
  const { select, changed } = await mountSelect(['Apple', 'Avocado', 'Banana']);
  select.focus();
  await userEvent.keyboard('a');
  // None of these keys may choose: B is pressed with Control and thus a command, although Banana
  // would match; the arrow is no letter; and no label begins with x.
  await userEvent.keyboard('{Control>}b{/Control}{ArrowLeft}x');
  expect(changed()).toEqual(['Apple']);
  await open(select, () => userEvent.keyboard(' '));
  await userEvent.keyboard('b');
  expect((document.activeElement as HTMLZuvSelectItemElement).label).toBe('Banana');
  // In the open list a letter moves the focus and leaves the value alone until a row is taken.
  expect(select.value).toBe('Apple');
  const dismissed = nextEvent(select, 'zuvDismissed');
  await userEvent.keyboard('{Tab}');
  await dismissed;
  // Tab closes the list and puts the focus back on the field instead of moving on to the next one.
  expect(document.activeElement).toBe(select);
});

test('a letter typed in the previous field but released after Tab chooses nothing', async () => {
  const { select, field } = await mountSelect(MONTHS);
  const before = document.createElement('input');
  field.before(before);
  before.focus();
  // The key goes down in the input, Tab moves the focus, and the key comes up in the select.
  // Type-ahead works on keyup, so without isPressedElsewhere this would choose April.
  await userEvent.keyboard('{a>}{Tab}{/a}');
  expect([document.activeElement, select.value]).toEqual([select, undefined]);
  await userEvent.keyboard('a');
  expect(select.value).toBe('April');
});

// The same letter again steps through the matches and wraps: after Avocado comes Apple. Different
// letters add up: "av" leaves Apple for Avocado, and "avo" stays there. A letter without a match
// clears the text, so the "a" after "x" starts afresh. Citron is disabled, so "c" passes over it
// to Cherry.
test.each([
  ['a a a', ['Apple', 'Avocado', 'Apple']],
  ['a v o', ['Apple', 'Avocado', 'Avocado']],
  ['b a', ['Banana', 'Banana']],
  ['x a', [undefined, 'Apple']],
  ['2 2', ['20', '21']],
  ['c', ['Cherry']],
])('typing %s leads to %j', (keys, expected) => {
  const labels = ['Apple', 'Avocado', 'Banana', '20', '21', 'Citron', 'Cherry'];
  const options = labels.map(label => ({ label, disabled: label === 'Citron' }));
  const typeAhead = new TypeAhead();
  let current: (typeof options)[number] | undefined;
  const found = keys.split(' ').map(key => {
    // For letters and digits the key code equals the character code of the capital: "a" gives 65,
    // "2" gives 50.
    const match = typeAhead.release({ keyCode: key.toUpperCase().charCodeAt(0) } as KeyboardEvent, options, current);
    // A miss keeps the current option, as the select does, so that the next letter goes on from
    // there.
    current = match ?? current;
    return match?.label;
  });
  expect(found).toEqual(expected);
});

test('a required field left empty is wrong until something is chosen, and opening its list is not leaving it', async () => {
  const { select, field } = await mountSelect(MONTHS, 'required');
  const blurs = recordEvents(select, 'zuvBlur');
  await open(select);
  // The focus has moved into the list by now, but to the page the user is still in the field. A
  // blur here would mark it as wrong too early.
  expect(blurs).toHaveLength(0);
  await press(select, 'Cancel');
  await userEvent.tab();
  expect(blurs).toHaveLength(1);
  await settled();
  expect(select.getAttribute('aria-invalid')).toBe('true');
  expect(inner(field, 'zuv-item').classList).toContain('item-zuv-invalid');
  // "May" is none of the options. Having a value is enough to end the error.
  select.value = 'May';
  await settled();
  expect(select.getAttribute('aria-invalid')).toBe('false');
});

test('a disabled field does not open, and an open one closes when it is disabled', async () => {
  const { select } = await mountSelect(MONTHS, 'disabled');
  select.click();
  await settled();
  // The attribute is left out while the list is closed, so its absence means that nothing opened.
  expect(select.hasAttribute('aria-expanded')).toBe(false);
  select.disabled = false;
  await settled();
  await open(select);
  const dismissed = nextEvent(select, 'zuvDismissed');
  select.disabled = true;
  await dismissed;
});

test('the form around the field submits the value', async () => {
  const form = await mount<HTMLFormElement>(
    `<form><zuv-select name="days" multiple><zuv-select-option label="Mo" selected></zuv-select-option
      ><zuv-select-option label="Tu" selected></zuv-select-option></zuv-select></form>`,
  );
  // The hidden input joins the values with a bare comma, unlike the text shown in the field, which
  // has a space after it.
  expect(new FormData(form).get('days')).toBe('Mo,Tu');
});

test.each([390, 1000])('several months are ticked and taken with OK in a window %i wide', async width => {
  await page.viewport(width, 844);
  const { select, changed } = await mountSelect(MONTHS, 'multiple');
  select.value = ['February'];
  await settled();
  // Cancel comes first, so that OK starts again from February alone. That round also shows that
  // the discarded ticks have not been kept.
  for (const button of ['Cancel', 'OK']) {
    await open(select);
    for (const month of ['April', 'January', 'February']) {
      await userEvent.click(page.getByRole('option', { name: month }));
    }
    // Beside the field there is no Cancel button.
    if (button === 'Cancel' && width === 1000) await select.close();
    else await press(select, button);
    // The clicks tick April and January and untick February. The value follows the order of the
    // options, not that of the clicks, and the whole choice is one event.
    expect(changed()).toEqual(button === 'OK' ? [['January', 'April']] : []);
  }
  expect([shown(select), chosenOf(select)]).toEqual(['January, April', ['January', 'April']]);
});

test.each([390, 1000])('the search finds options in a window %i wide, and is not reported to the form', async width => {
  await page.viewport(width, 844);
  const { select, changed } = await mountSelect(MONTHS, 'filter');
  const labels = () => Array.from(document.querySelectorAll('zuv-select-item'), ({ label }) => label);
  // The second round shows that the search text is gone when the list opens again. It also takes
  // the same month once more, which choose ignores, so one change remains at the end.
  for (const _ of [1, 2]) {
    await open(select);
    expect(labels()).toEqual(MONTHS);
    // Stands at the end of both names, so the search has to look beyond the beginning of a label.
    await userEvent.fill(page.getByRole('searchbox'), 'ary');
    await vi.waitFor(() => expect(labels()).toEqual(['January', 'February']));
    await press(select, 'February');
  }
  expect(changed()).toEqual(['February']);
});

test('the "Select all" option represents the others', async () => {
  const { select, changed } = await mountSelect(['All', 'Mo', 'Tu'], 'multiple');
  const [all] = optionsOf(select);
  all.selectAll = true;
  all.selected = true;
  await vi.waitFor(() => expect(shown(select)).toBe('Mo, Tu'));
  // The value contains the option for all as well, while the field shows just the ones it stands
  // for.
  expect(select.value).toEqual(['All', 'Mo', 'Tu']);
  await open(select);
  await userEvent.click(page.getByRole('option', { name: 'Tu' }));
  await press(select, 'OK');
  // Without Tu, "All" is no longer true, so it loses its mark and drops out of the value together
  // with Tu.
  expect([changed(), shown(select), all.selected]).toEqual([[['Mo']], 'Mo', false]);
});

test('labels that do not fit are counted, or the number replaces them all', async () => {
  const names = ['Ada King, Countess of Lovelace', 'Grace', 'Mary'];
  const { select, field } = await mountSelect(names, 'multiple display-multiple-values');
  select.value = names;
  field.style.width = '600px';
  // Both objects are live, so reading them once is enough to follow the changes below.
  const { dataset, classList } = inner(select, '.zuv-select-value');
  await vi.waitFor(() => expect(dataset['hiddenCounter']).toBe('0'));
  // A label counts as hidden when it begins less than 24 pixels before the right edge of the text
  // box, or beyond it. Here that is true of one label, while the first still fits.
  field.style.width = '340px';
  await vi.waitFor(() => expect(dataset['hiddenCounter']).toBe('1'));
  expect(classList).not.toContain('zuv-select-display-counter');
  // Now even the first label reaches beyond the box, so the number takes the place of all three.
  field.style.width = '200px';
  await vi.waitFor(() => expect(classList).toContain('zuv-select-display-counter'));
  expect(dataset['selectedCounter']).toBe('3 selected');
  // The accessible name lists every label, however few of them can be seen.
  expect(select.getAttribute('aria-label')).toBe(`Month (3 selected): ${names.join(', ')}`);
});

test.each([390, 1000])('a place in a tree is chosen, and found again, in a window %i wide', async width => {
  await page.viewport(width, 844);
  const select = await mount<Select>(
    `<zuv-select tree aria-label="Place"><zuv-select-option label="Europe" value="1"></zuv-select-option>
      <zuv-select-option label="Berlin" value="2" parent="1"></zuv-select-option></zuv-select>`,
  );
  const changes = recordEvents<{ value: unknown }>(select, 'zuvChange');
  await open(select);
  // Parents can't be chosen without `parent-selectable`, so this click opens the branch and the
  // list stays.
  await userEvent.click(page.getByText('Europe'));
  await press(select, 'Berlin');
  expect(changes.map(({ detail }) => detail.value)).toEqual(['2']);
  expect(shown(select)).toBe('Berlin');
  await open(select, () => userEvent.keyboard('{Enter}'));
  expect(document.activeElement).toMatchObject({ localName: 'zuv-tree-item', value: '2' });
  // The first key goes from Berlin up to Europe, the second closes Europe.
  await userEvent.keyboard('{ArrowLeft}{ArrowLeft}');
  await settled();
  // The field shows Berlin too and remains visible; the last match is the row in the tree.
  expect(page.getByText('Berlin').last().element().checkVisibility()).toBe(false);
});

test.each([390, 1000])('several places in a tree are taken with OK in a window %i wide', async width => {
  await page.viewport(width, 844);
  const select = await mount<Select>(
    `<zuv-select tree multiple parent-selectable aria-label="Places">
      <zuv-select-option label="Europe" value="1"></zuv-select-option>
      <zuv-select-option label="Berlin" value="2" parent="1"></zuv-select-option>
      <zuv-select-option label="Rome" value="3" parent="1" selected></zuv-select-option>
      <zuv-select-option label="Asia" value="4"></zuv-select-option></zuv-select>`,
  );
  const changes = recordEvents<{ value: unknown }>(select, 'zuvChange');
  await open(select);
  await userEvent.click(page.getByText('Europe'));
  await press(select, 'OK');
  // Rome was selected from the start, and ticking Europe adds Berlin. The value holds the places
  // below Europe but not Europe's own "1", and Asia stays out.
  expect(changes.map(({ detail }) => detail.value)).toEqual([['2', '3']]);
  expect(shown(select)).toBe('Berlin, Rome');
});

// Going back from the search field, the focus wraps to the end of the panel: the OK button with
// `multiple`, otherwise the tree. The tree is one stop although it has two rows, and the last step
// returns to the search field.
test.each([
  ['', ['zuv-tree-item', 'input']],
  ['multiple', ['zuv-button', 'zuv-tree-item', 'input']],
])('Shift+Tab from the search above a tree %s stops at one of its items', async (attributes, stops) => {
  await page.viewport(1000, 844);
  const select = await mount<Select>(
    `<zuv-select tree filter ${attributes} aria-label="Places"><zuv-select-option label="Europe" value="1"></zuv-select-option>
      <zuv-select-option label="Asia" value="2"></zuv-select-option></zuv-select>`,
  );
  select.focus();
  await open(select, () => userEvent.keyboard('{Enter}'));
  for (const stop of stops) {
    await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
    expect(document.activeElement?.localName).toBe(stop);
  }
});

test('removing a field from the page removes its list', async () => {
  for (const width of [390, 1000]) {
    await page.viewport(width, 844);
    const { select, field } = await mountSelect(MONTHS);
    await open(select);
    field.remove();
    // The open list stands outside the field and doesn't go with it. The select closes it in a
    // microtask after being disconnected, hence the wait.
    await vi.waitFor(() => expect(document.querySelector('zuv-menu-container')).toBeNull());
  }
});

test.each([390, 1000])(
  'a page that the user leaves, and that stays to come back to, closes its list (%i wide)',
  async width => {
    await page.viewport(width, 844);
    const { select, field } = await mountSelect(MONTHS);
    await open(select);
    const dismissed = nextEvent(select, 'zuvDismissed');
    // The field stays in the document, so disconnectedCallback doesn't run and the event alone has
    // to close the list.
    field.dispatchEvent(new CustomEvent('ionViewWillLeave'));
    await dismissed;
    await vi.waitFor(() => expect(document.querySelector('zuv-menu-container')).toBeNull());
  },
);

test('the avatar in the field is always that of the chosen option', async () => {
  const field = await mount(
    `<zuv-input-container>
      <zuv-avatar slot="start"></zuv-avatar>
      <zuv-select aria-label="Person" value="ada">
        <zuv-select-option value="ada" label="Ada" avatar-initials="al"></zuv-select-option>
        <zuv-select-option value="grace" label="Grace" avatar-src="data:,grace"></zuv-select-option>
        <zuv-select-option value="nobody" label="Nobody"></zuv-select-option>
      </zuv-select>
    </zuv-input-container>`,
  );
  const select = inner<Select>(field, 'zuv-select');
  const avatar = inner<HTMLZuvAvatarElement>(field, 'zuv-avatar');
  // The option is chosen by the `value` attribute, so the avatar must be right before the user
  // does anything.
  expect(avatar.initials).toBe('al');
  await open(select);
  await press(select, 'Grace');
  expect(avatar.src).toBe('data:,grace');
  select.value = 'nobody';
  await settled();
  // Nobody has no avatar of its own. As other options do, the select clears the one in the field
  // instead of leaving Grace's picture there.
  expect([avatar.src, avatar.initials]).toEqual([null, '']);
});
