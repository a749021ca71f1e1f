/*
 * Checks that the figure stops being empty when an illustration arrives after the first render,
 * which depends on the slotchange event.
 */
import { inner, mount } from '../../testing';

test('the place for the illustration opens when one is added', async () => {
  const message = await mount('<zuv-illustrative-message>All done</zuv-illustrative-message>');
  const figure = inner(message, 'figure');
  expect(figure.classList.contains('empty')).toBe(true);
  message.insertAdjacentHTML('beforeend', '<img slot="illustration" alt="" />');
  await vi.waitFor(() => expect(figure.classList.contains('empty')).toBe(false));
});
