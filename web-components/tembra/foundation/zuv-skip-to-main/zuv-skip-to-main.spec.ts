/*
 * Drives the skip link by keyboard and by click, and checks its position, its event and which
 * target it follows. Position stands for visibility: 200 pixels above the top edge it is out of
 * view, at 0 it is seen.
 */
import { expectAccessible, inner, mount, recordEvents, settled, userEvent } from '../../testing';

test('the keyboard brings it into view, Enter follows it, Space does not, and Tab hides it again', async () => {
  const page = await mount('<div><zuv-skip-to-main></zuv-skip-to-main><a href="#next">Next</a></div>');
  const link = page.querySelector('zuv-skip-to-main')!;
  link.skipToMainCallback = vi.fn();
  const events = recordEvents(link, 'skipToMainClicked');
  const top = () => link.getBoundingClientRect().top;
  expect(top()).toBe(-200);
  await userEvent.keyboard('{Tab}');
  expect(top()).toBe(0);
  // Space presses a button but not a link, and this element has the role of a link.
  await userEvent.keyboard(' ');
  expect(events).toHaveLength(0);
  await userEvent.keyboard('{Enter}');
  expect(events).toHaveLength(1);
  expect(link.skipToMainCallback).toHaveBeenCalledTimes(1);
  await userEvent.keyboard('{Tab}');
  expect(top()).toBe(-200);
  await expectAccessible(link);
});

test('an address wins over the callback', async () => {
  const link = await mount<HTMLZuvSkipToMainElement>('<zuv-skip-to-main href="#main"></zuv-skip-to-main>');
  link.skipToMainCallback = vi.fn();
  await settled();
  inner(link, 'zuv-button').click();
  expect(location.hash).toBe('#main');
  expect(link.skipToMainCallback).not.toHaveBeenCalled();
});
