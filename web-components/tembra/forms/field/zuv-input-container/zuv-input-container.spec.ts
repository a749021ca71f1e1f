/*
 * Mounts the field frame with real child controls and checks what a user would notice: ring, label
 * colour, row height, focus and the lines of a double frame. Each test changes a control or moves
 * focus, lets rendering finish, then reads computed styles or attributes. The frame takes its
 * state from events of its controls, so the tests set properties on the inner field and not on the
 * frame.
 */
import { inner, mount, recordEvents, settled, userEvent } from '../../../testing';

const rowOf = (frame: Element) => inner(frame, 'zuv-item');
const styleOf = (element: Element) => getComputedStyle(element);

const ACTION = 'rgb(1, 108, 162)';
const LOW_EMPHASIS = 'rgba(0, 0, 0, 0.6)';
const DISABLED = 'rgba(0, 0, 0, 0.38)';

// Columns: case, properties of the field, focus, ring width, label colour. An error outranks
// focus, so both together give 2px and not 3px; disabled outranks an error and leaves no ring.
test.each([
  ['nothing', {}, false, '1px', LOW_EMPHASIS],
  ['focus', {}, true, '3px', ACTION],
  ['an error', { error: true }, false, '2px', LOW_EMPHASIS],
  ['an error code', { errorDetail: 'missing_value' }, false, '2px', LOW_EMPHASIS],
  ['focus and an error', { error: true }, true, '2px', LOW_EMPHASIS],
  ['read-only', { readonly: true }, false, 'none', LOW_EMPHASIS],
  ['focus in read-only', { readonly: true }, true, '3px', LOW_EMPHASIS],
  ['disabled with an error', { disabled: true, error: true }, false, 'none', DISABLED],
])('ring and label with %s', async (_, properties, isFocused, ring, labelColor) => {
  const frame = await mount(
    '<zuv-input-container><zuv-label>Name</zuv-label><zuv-input></zuv-input></zuv-input-container>',
  );
  const field = frame.querySelector('zuv-input')!;
  // Measured before the state changes, so that a ring or message that shifts the layout fails the
  // last check.
  const { height } = frame.getBoundingClientRect();
  Object.assign(field, properties);
  if (isFocused) await field.setFocus();
  await settled();
  const { boxShadow } = styleOf(rowOf(frame));
  // A computed shadow lists its colour first and ends in the spread and "inset", so this compares
  // the width and ignores the colour.
  if (ring === 'none') expect(boxShadow).toBe('none');
  else expect(boxShadow).toContain(`${ring} inset`);
  expect(styleOf(frame.querySelector('zuv-label')!).color).toBe(labelColor);
  expect(frame.getBoundingClientRect().height).toBe(height);
});

test.each([
  ['large', 48],
  ['medium', 40],
  ['small', 36],
])('a %s field is %i px high, one with a label always 56', async (height, pixels) => {
  const page = await mount(`
    <div>
      <zuv-input-container height="${height}"><zuv-input aria-label="Name"></zuv-input></zuv-input-container>
      <zuv-input-container height="${height}"><zuv-label>Name</zuv-label><zuv-input></zuv-input></zuv-input-container>
    </div>`);
  const heights = [...page.querySelectorAll('zuv-item')].map(row => row.getBoundingClientRect().height);
  expect(heights).toEqual([pixels, 56]);
});

test('a press on the label or the free space of the row reaches the field and keeps its focus', async () => {
  const frame = await mount(
    '<zuv-input-container><zuv-label>Name</zuv-label><zuv-input></zuv-input></zuv-input-container>',
  );
  const blurs = recordEvents(frame, 'zuvBlur');
  await userEvent.click(frame.querySelector('zuv-label')!);
  // A labelled row is 56 px high, so y 50 lies just above its bottom edge. The field already has
  // focus here, and losing it even briefly would record a blur.
  await userEvent.click(rowOf(frame), { position: { x: 3, y: 50 } });
  expect(document.activeElement).toBe(inner(frame, 'input'));
  expect(blurs).toHaveLength(0);
});

test('the frame is disabled with its control, and keeps the reports of its rows to itself', async () => {
  const page = await mount(`
    <div>
      <zuv-input-container><zuv-label>Name</zuv-label><zuv-input required></zuv-input></zuv-input-container>
    </div>`);
  const frame = page.firstElementChild!;
  // Listens on the parent of the frame, where a report would arrive if the frame let it bubble.
  const reports = recordEvents(page, 'itemDisabledState');
  const field = frame.querySelector('zuv-input')!;
  for (const disabled of [true, false]) {
    field.disabled = disabled;
    await settled();
    expect(frame.getAttribute('aria-disabled')).toBe(String(disabled));
  }
  expect(reports).toHaveLength(0);
  expect(frame.querySelector('zuv-label')!.textContent).toBe('Name *');
  field.required = false;
  await settled();
  expect(frame.querySelector('zuv-label')!.textContent).toBe('Name');
});

test('the line in a double frame disappears beside a focus ring', async () => {
  const frame = await mount(`
    <zuv-input-container double-input>
      <zuv-input aria-label="From"></zuv-input>
      <zuv-input slot="second-input" aria-label="To"></zuv-input>
      <zuv-button slot="container-end" icon-only aria-label="Calendar"></zuv-button>
    </zuv-input-container>`);
  const [from, to] = frame.querySelectorAll('zuv-input');
  // In document order: the line between the halves, then the one before "container-end". The first
  // hides for a ring on either half, the second only for one on the second half.
  const lines = async () => {
    await settled();
    return [...frame.querySelectorAll('zuv-divider')].map(line => styleOf(line).visibility === 'visible');
  };
  expect(await lines()).toEqual([true, true]);
  await from.setFocus();
  expect(await lines()).toEqual([false, true]);
  await to.setFocus();
  expect(await lines()).toEqual([false, false]);
  await frame.querySelector('zuv-button')!.setFocus();
  expect(await lines()).toEqual([true, true]);
  // Focus is still on the button, so this ring comes from the error alone.
  to.error = true;
  expect(await lines()).toEqual([false, false]);
});

test('the parts of a double frame are not shown in a single one', async () => {
  const frame = await mount(`
    <zuv-input-container>
      <zuv-input aria-label="From"></zuv-input>
      <span slot="container-end">End</span>
    </zuv-input-container>`);
  // The span stays in the document without a slot to show it, so the query still finds it.
  expect(frame.querySelector('span')!.checkVisibility()).toBe(false);
});
