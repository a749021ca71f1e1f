/*
 * Drives whole rows with real pointer and key input and checks that the row, the box inside it and
 * the reported events agree. A row and its box each toggle on a click, so the tests compare both
 * after rendering has settled. The last test follows a change from an inner row through the list
 * to the outer check box, which alone reports it.
 */
import { inner, mount, page, recordEvents, settled, userEvent } from '../../../testing';

interface Detail {
  checked: unknown;
  label: string;
}

const boxOf = (row: Element) => inner<HTMLZuvCheckboxIconElement>(row, 'zuv-checkbox-icon');

test('a press anywhere and the keys toggle the row once, and its box too', async () => {
  const place = await mount('<div><zuv-checkbox checked="mixed">News</zuv-checkbox></div>');
  const row = place.querySelector('zuv-checkbox')!;
  const changes = recordEvents<Detail>(row, 'zuvCheckboxChanged');
  const clicks = recordEvents(place, 'click');
  // The key steps have no target of their own: they go to the row that the clicks before them have
  // focused. From "mixed" the four toggles give false, true, false, true.
  for (const action of [
    () => userEvent.click(boxOf(row)),
    () => userEvent.click(inner(row, '.checkbox-content')),
    () => userEvent.keyboard(' '),
    () => userEvent.keyboard('{Enter}'),
  ]) {
    await action();
    await settled();
    expect(boxOf(row).checked).toBe(row.checked);
    expect(row.getAttribute('aria-checked')).toBe(String(row.checked));
  }
  expect(changes.map(({ detail }) => detail.checked)).toEqual([false, true, false, true]);
  expect(changes[0].detail.label).toBe('News');
  // The row stops each click, also the one it makes from a key, so the surroundings hear only
  // `zuvCheckboxChanged`.
  expect(clicks).toHaveLength(0);
});

test('if the page resets a row at once, its box follows', async () => {
  const row = await mount<HTMLZuvCheckboxElement>('<zuv-checkbox>News</zuv-checkbox>');
  // The reset happens during the event, so `checked` is false again before the next render. The
  // rendered value then looks unchanged, and the box, which has toggled itself to true, is put
  // right only in `componentDidRender`.
  row.addEventListener('zuvCheckboxChanged', () => (row.checked = false));
  await userEvent.click(boxOf(row));
  await settled();
  expect(boxOf(row).checked).toBe(false);
});

test('Enter on a link in the label follows the link', async () => {
  const row = await mount<HTMLZuvCheckboxElement>(
    '<zuv-checkbox>I accept the <a href="#terms">terms</a></zuv-checkbox>',
  );
  const link = row.querySelector('a')!;
  const clicks = recordEvents(link, 'click');
  link.focus();
  // The key event's target is the link, not the row, so the row neither prevents the default nor
  // toggles.
  await userEvent.keyboard('{Enter}');
  expect(clicks).toHaveLength(1);
  location.hash = '';
});

test('a disabled row cannot be used or reached; enabled again it has the page’s tab index', async () => {
  const row = await mount<HTMLZuvCheckboxElement>('<zuv-checkbox disabled>News</zuv-checkbox>');
  row.click();
  expect([row.checked, row.tabIndex]).toEqual([false, -1]);
  row.disabled = false;
  await settled();
  expect(row.tabIndex).toBe(0);
  // A disabled row has "-1" as well, so the page's value must be remembered separately; otherwise
  // enabling the row would bring back "0".
  row.setAttribute('tabindex', '-1');
  row.disabled = true;
  await settled();
  row.disabled = false;
  await settled();
  expect(row.tabIndex).toBe(-1);
});

test('a row of a menu is selected, not checked', async () => {
  const row = await mount('<zuv-checkbox role="option" is-menu-checkbox checked>News</zuv-checkbox>');
  expect(row.getAttribute('aria-selected')).toBe('true');
  expect(row.hasAttribute('aria-checked')).toBe(false);
});

test('on a phone rows fill the width, on larger screens they are as wide as their text', async () => {
  const row = await mount('<zuv-checkbox>News</zuv-checkbox>');
  const isFull = () => row.offsetWidth === row.parentElement!.clientWidth;
  expect(isFull()).toBe(true);
  await page.viewport(700, 844);
  // Polled because the new width reaches the row as a state change and shows after a later render.
  await expect.poll(isFull).toBe(false);
  await page.viewport(390, 844);
  await expect.poll(isFull).toBe(true);
});

test('a check box for a list shows its state, and each row changes the list', async () => {
  const place = await mount('<div><zuv-checkbox parent><b slot="parent">All teams</b></zuv-checkbox></div>');
  const parent = place.querySelector('zuv-checkbox')!;
  parent.options = [
    { label: 'North', checked: true },
    { label: 'South', checked: false },
    { label: 'West', checked: false, disabled: true },
  ];
  await settled();
  await settled();
  expect(parent.checked).toBe('mixed');
  const changes = recordEvents<Detail & { parent?: true }>(place, 'zuvCheckboxChanged');
  // The row for all options comes first, then one row for each option in order; the one for West
  // is not needed.
  const [all, north, south] = parent.querySelectorAll('zuv-checkbox');
  expect(inner(all, '.checkbox-content').innerText.trim()).toBe('All teams');
  const states = () => parent.options!.map(({ checked }) => checked);

  await userEvent.click(north);
  await settled();
  expect([parent.checked, all.checked, ...states()]).toEqual([false, false, false, false, false]);
  // The row toggles itself to true and the list sets North and South, but not West. Two of three
  // checked combine to "mixed", which is written back to the row.
  await userEvent.click(all);
  await settled();
  // The disabled option stays unchecked, and the row for all follows that.
  expect([parent.checked, all.checked, south.checked, ...states()]).toEqual([
    'mixed',
    'mixed',
    true,
    true,
    true,
    false,
  ]);
  expect(changes.map(({ detail }) => [detail.parent, detail.checked])).toEqual([
    [true, false],
    [true, 'mixed'],
  ]);

  parent.disabled = true;
  // Sent by hand, since the disabled rows would not produce it: the outer check box must ignore it
  // too.
  parent.dispatchEvent(new CustomEvent('zuvCheckboxParent', { detail: { checked: true, options: [] } }));
  expect(parent.checked).toBe('mixed');
  // The state follows the options as soon as they are set, even while disabled, and an empty list
  // counts as checked.
  parent.options = [];
  expect(parent.checked).toBe(true);
});
