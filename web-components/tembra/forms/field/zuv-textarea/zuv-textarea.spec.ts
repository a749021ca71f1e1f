/*
 * Measures the native textarea on a rendered page to check that its height follows the text, the
 * limit and the width, and that a press below the text still reaches it.
 */
import { inner, mount, page, settled, userEvent } from '../../../testing';

const heightOf = (field: Element) => inner(field, 'textarea').getBoundingClientRect().height;

test('the text area grows line by line up to its limit, then scrolls', async () => {
  const field = await mount<HTMLZuvTextareaElement>(
    '<zuv-textarea aria-label="Note" style="--zuv-textarea-max-height: 4.5rem"></zuv-textarea>',
  );
  expect(heightOf(field)).toBe(24);
  await userEvent.type(inner(field, 'textarea'), 'One{Enter}Two');
  expect(heightOf(field)).toBe(48);
  field.value = '1\n2\n3\n4\n5';
  // Five lines would need 120 pixels, but 4.5rem is 72, three lines of 24. The watcher of `value`
  // fits the height at once, so nothing is awaited.
  expect(heightOf(field)).toBe(72);
  field.value = null;
  expect(heightOf(field)).toBe(24);
});

test('a press on the free line below the text focuses the field', async () => {
  const frame = await mount(
    '<zuv-input-container><zuv-textarea aria-label="Note"></zuv-textarea></zuv-input-container>',
  );
  const field = inner(frame, 'zuv-textarea');
  await userEvent.click(field, { position: { x: 20, y: 40 } });
  expect(document.activeElement).toBe(inner(field, 'textarea'));
});

test('a narrower window wraps more lines', async () => {
  const field = await mount('<zuv-textarea aria-label="Note" value="Please call before you come by"></zuv-textarea>');
  expect(heightOf(field)).toBe(24);
  await page.viewport(160, 844);
  await settled();
  expect(heightOf(field)).toBeGreaterThan(24);
  // Widens the page again, so that 160 pixels do not carry over to what runs next.
  await page.viewport(390, 844);
});
