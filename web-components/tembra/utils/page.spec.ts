/*
 * Runs the page helpers against markup mounted in a real document and compares what comes out:
 * attributes, focus, form data, inert flags and heights. The focus test sends real key presses and
 * the motion test waits for a CSS transition, so both need an environment with focus handling and
 * layout. Within a test the steps build on each other, since they act on the same mounted
 * elements.
 */
import { mount, userEvent } from '../testing';
import { inheritAttributes } from './attributes';
import { getTabbableBounds, trapTabFocus } from './focus';
import { fileMatchesAccept, findOwningForm, syncFormHiddenInput } from './forms';
import { makeOthersInert } from './inert';
import { animateCollapse, animateExpand } from './motion';

test('attributes move from the host, defaults fill the gaps', async () => {
  const host = await mount('<div role="presentation" aria-label="Chart"></div>');
  const defaults = { role: 'img', 'aria-label': null, title: 'none' };
  // Without `removeFromElement` the keys come back in camel case and the host keeps its
  // attributes; otherwise the next call would find nothing to move.
  expect(inheritAttributes(defaults, host)).toMatchObject({ ariaLabel: 'Chart', title: 'none' });
  const moved = inheritAttributes(defaults, host, { removeFromElement: true });
  expect(moved).toEqual({ role: 'presentation', 'aria-label': 'Chart', title: 'none' });
  expect(host.getAttributeNames()).toEqual([]);
});

test('Tab wraps around at the ends of a region and is left alone in its middle', async () => {
  const region = await mount('<div><button>1</button><div tabindex="-1"></div><input /><a href="#3">3</a></div>');
  const { firstTabbable, lastTabbable } = getTabbableBounds(region);
  region.addEventListener('keydown', event => void trapTabFocus(event, firstTabbable, lastTabbable, event.shiftKey));
  const tab = async (keys: string) => {
    await userEvent.keyboard(keys);
    return document.activeElement?.localName;
  };
  firstTabbable!.focus();
  // Focus starts on the button, the first stop. Shift+Tab wraps back to the link, Tab wraps
  // forward to the button, and the next Tab moves on to the input, passing the div with
  // `tabindex="-1"`.
  expect(await tab('{Shift>}{Tab}{/Shift}')).toBe('a');
  expect(await tab('{Tab}')).toBe('button');
  expect(await tab('{Tab}')).toBe('input');
});

test('nothing in a region can be reached: both ends are missing', async () => {
  const region = await mount('<div><zuv-button disabled>Save</zuv-button><div tabindex="-1"></div></div>');
  expect(getTabbableBounds(region)).toEqual({ firstTabbable: undefined, lastTabbable: undefined });
  // A tag named in the second argument counts as a stop even while disabled.
  expect(getTabbableBounds(region, ['zuv-button']).firstTabbable?.localName).toBe('zuv-button');
});

test('a named form wins over the one around', async () => {
  const page = await mount('<div><form id="a"><input form="b" /><i></i></form><form id="b"></form></div>');
  // In order: the input's `form` attribute beats the form around it, the `i` falls back to its
  // ancestor, an id passed in beats that ancestor, and the wrapper contains both forms but lies in
  // neither.
  const ids = [
    findOwningForm(page.querySelector('input')!),
    findOwningForm(page.querySelector('i')!),
    findOwningForm(page.querySelector('i')!, 'b'),
    findOwningForm(page),
  ].map(form => form?.id);
  expect(ids).toEqual(['b', 'a', 'b', undefined]);
});

test('one hidden input carries the value of an element into its form', async () => {
  const form = await mount<HTMLFormElement>('<form><div></div></form>');
  const host = form.querySelector('div')!;
  const data = () => Object.fromEntries(new FormData(form));
  syncFormHiddenInput(true, host, 'city', 'Ghent', false);
  syncFormHiddenInput(true, host, 'city', 'Bruges', false);
  // `Object.fromEntries` keeps only the last entry of a name, so a second hidden input would go
  // unnoticed in the data; the child count rules it out.
  expect([data(), host.children.length]).toEqual([{ city: 'Bruges' }, 1]);
  syncFormHiddenInput(true, host, 'city', 'Bruges', true);
  expect(data()).toEqual({});
});

test.each([
  [undefined, true],
  ['.pdf, .PNG', true],
  ['image/*', true],
  ['image/jpeg,.pdf', false],
])('a PNG picture may be taken where "%s" is asked for: %s', (accept, isTaken) => {
  expect(fileMatchesAccept({ name: 'Holiday.png', type: 'image/png' }, accept)).toBe(isTaken);
});

test('the page outside a dialog is inert, also with nested dialogs that close in any order', async () => {
  const page = await mount('<main><p></p><section><i></i><b></b></section><aside inert></aside></main>');
  const [text, dialog, inner, beside, own] = ['p', 'section', 'i', 'b', 'aside'].map(
    tag => page.querySelector(tag) as HTMLElement,
  );
  const inert = () => [text, dialog, inner, beside, own].map(element => element.inert);
  const closeOuter = makeOthersInert(dialog);
  expect(inert()).toEqual([true, false, false, false, true]);
  const closeInner = makeOthersInert(inner);
  // The inner dialog adds its neighbour `b` to what is inert.
  expect(inert()).toEqual([true, false, false, true, true]);
  closeOuter();
  // Closing the outer dialog first frees nothing, because the inner one still needs the paragraph
  // inert.
  expect(inert()).toEqual([true, false, false, true, true]);
  closeInner();
  // A second close has to be harmless. The `aside` stays inert to the end, as the page itself had
  // set that.
  closeInner();
  expect(inert()).toEqual([false, false, false, false, true]);
});

test('a container opens to its natural height and closes to none; then the callback runs', async () => {
  const container = await mount(
    '<div style="height: 0; overflow: hidden; display: none; transition: height 30ms"><div style="height: 80px"></div></div>',
  );
  // The promise resolves only through the callback, so the height is read after the transition
  // from 0 to 80px, once `auto` has replaced the fixed length.
  await new Promise<void>(done => animateExpand(container, true, done));
  expect([container.offsetHeight, container.style.height]).toEqual([80, 'auto']);
  await new Promise<void>(done => animateCollapse(container, done));
  expect([container.offsetHeight, getComputedStyle(container).visibility]).toEqual([0, 'hidden']);
  await new Promise<void>(done => animateExpand(container, false, done));
  expect([container.offsetHeight, getComputedStyle(container).visibility]).toEqual([80, 'visible']);
});
