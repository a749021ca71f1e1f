/*
 * Drives a search field by typing, clearing, focus and label, and checks which events it sends.
 * `open` mounts the field and puts the events named in `EVENTS` into one log, so that a test can
 * compare their order across types. The tests set `debounce` to zero or to a very long delay where
 * the moment of the change matters.
 */
import { inner, mount, nextEvent, recordEvents, settled, userEvent } from '../../../testing';

const EVENTS = ['zuvSearchClear', 'zuvSearchInput', 'zuvChange'];

async function open(attributes: string) {
  const field = await mount<HTMLZuvSearchElement>(`<zuv-search input-aria-label="People" ${attributes}></zuv-search>`);
  const log: unknown[] = [];
  for (const name of EVENTS) {
    field.addEventListener(name, event => log.push([name, (event as CustomEvent<{ value?: string }>).detail?.value]));
  }
  return { field, log, input: inner<HTMLInputElement>(field, 'input') };
}

test('letters in quick succession make one change, with the last text', async () => {
  const { field, log, input } = await open('');
  input.focus();
  const changed = nextEvent(field, 'zuvChange');
  // Setting `value` by script fires no input event, so each is dispatched by hand. All three go
  // out in one task, so no timer can end between them.
  for (const text of ['a', 'ab', 'abc']) {
    input.value = text;
    input.dispatchEvent(new InputEvent('input', { bubbles: true }));
  }
  await changed;
  expect(log).toEqual([...Array(3).fill(['zuvSearchInput', undefined]), ['zuvChange', 'abc']]);
});

test('what was typed is reported before the field is left', async () => {
  // Ten minutes outlast the test, so only leaving the field can bring the change.
  const { log, input } = await open('debounce="600000"');
  input.focus();
  await userEvent.keyboard('a');
  expect(log).toEqual([['zuvSearchInput', undefined]]);
  input.blur();
  expect(log[1]).toEqual(['zuvChange', 'a']);
});

test('without a delay each letter is a change', async () => {
  const { log, input } = await open('debounce="0"');
  input.focus();
  await userEvent.keyboard('ab');
  expect(log.filter(entry => (entry as string[])[0] === 'zuvChange')).toEqual([
    ['zuvChange', 'a'],
    ['zuvChange', 'ab'],
  ]);
});

// The focus starts outside the field: the first Tab reaches the input, the second the clear
// button.
test.each([
  ['a press', (button: Element) => userEvent.click(button)],
  ['Enter', () => userEvent.keyboard('{Tab}{Tab}{Enter}')],
  ['Space', () => userEvent.keyboard('{Tab}{Tab} ')],
])('%s on the clear button empties the field once and leaves the focus in it', async (_, use) => {
  const { field, log, input } = await open('debounce="0" value="abc"');
  await use(inner(field, 'zuv-button'));
  await settled();
  // Compares the whole log, so a second clearing or a different order fails too.
  expect(log).toEqual([
    ['zuvSearchClear', undefined],
    ['zuvChange', ''],
    ['zuvSearchInput', undefined],
  ]);
  expect(input.value).toBe('');
  expect(document.activeElement).toBe(input);
  expect(field.querySelector('zuv-button')).toBeNull();
});

test('only focus from the keyboard is reported', async () => {
  const { field, input } = await open('');
  const [focuses, keys] = ['zuvFocus', 'zuvTyping'].map(name => recordEvents(field, name));
  await userEvent.click(input);
  await userEvent.keyboard('a{ArrowLeft}');
  // The arrow key changes no text but counts as typing, which makes two.
  expect([focuses.length, keys.length]).toEqual([0, 2]);
  input.blur();
  // Tabbing goes on from where the focus was last, so Shift+Tab steps back past the input and Tab
  // enters it by keyboard.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  await userEvent.keyboard('{Tab}');
  await settled();
  expect(focuses.length).toBeGreaterThan(0);
});

test('a label takes the place of the placeholder and names the field', async () => {
  const { field, input } = await open('label="Name" placeholder="Type"');
  expect([input.placeholder, input.getAttribute('aria-label')]).toEqual(['', 'People, Name']);
  input.blur();
  await userEvent.click(inner(field, 'zuv-label'));
  expect(document.activeElement).toBe(input);
  // The icon's name may be set only as a property, so that is read when the attribute is missing.
  expect(
    inner(field, 'zuv-button zuv-icon').getAttribute('name') ??
      inner<HTMLZuvIconElement>(field, 'zuv-button zuv-icon').name,
  ).toBe('search');
});
