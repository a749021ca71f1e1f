/*
 * Drives real elements by mouse and keyboard and reads which of them carry the ring class.
 * Importing the module is enough to start it on the document.
 */
import { mount, userEvent } from '../testing';
import './focus-visible';

const RING = 'focus-visible';

test('the mark follows the keyboard, not the pointer', async () => {
  const page = await mount('<div><button>1</button><button>2</button></div>');
  const [first, second] = page.querySelectorAll('button');
  await userEvent.click(first);
  expect(first.classList.contains(RING)).toBe(false);
  // Presses with Control, Alt or Meta held are shortcuts and neither mark the element nor switch
  // to keyboard mode.
  await userEvent.keyboard('{Control>}c{/Control}');
  expect(first.classList.contains(RING)).toBe(false);
  // A plain key marks the focused element at once, without a new focus event.
  await userEvent.keyboard('{ArrowDown}');
  expect(first.classList.contains(RING)).toBe(true);
  await userEvent.keyboard('{Tab}');
  expect([first, second].map(button => button.classList.contains(RING))).toEqual([false, true]);
});

test.each([
  ['<input type="email" />', true],
  ['<input type="email" readonly />', false],
  ['<input type="checkbox" />', false],
  ['<textarea></textarea>', true],
])('after a click %s has the mark: %s', async (markup, isMarked) => {
  const field = await mount(markup);
  await userEvent.click(field);
  expect(field.classList.contains(RING)).toBe(isMarked);
});

test('a class that the page set stays after the focus has gone', async () => {
  const button = await mount(`<button class="${RING}">1</button>`);
  button.focus();
  button.blur();
  // The blur handler removes only a class that the module added and recorded in an attribute.
  expect(button.classList.contains(RING)).toBe(true);
});

test('a watched element and its inner control are both marked', async () => {
  const button = await mount('<zuv-button>Save</zuv-button>');
  await userEvent.keyboard('{Tab}');
  expect(button.hasAttribute('data-zuv-focus-visible')).toBe(true);
  // The document sees the host as the focus target, the shadow root the inner button.
  expect([button, button.shadowRoot!.activeElement!].every(element => element.classList.contains(RING))).toBe(true);
});
