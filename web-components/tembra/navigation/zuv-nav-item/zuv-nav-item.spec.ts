/*
 * Checks that a press beside the link, on it or by Enter ends at the link's address, and that
 * outside listeners get one click and one choice for it.
 */
import { mount, recordEvents, userEvent } from '../../testing';

test('a press anywhere on an entry, or Enter, follows its link and sends one click', async () => {
  const item = await mount<HTMLZuvNavItemElement>(
    '<zuv-nav-item><a class="nav-anchor" href="#pay">Pay</a></zuv-nav-item>',
  );
  const clicks = recordEvents(item, 'click');
  const choices = recordEvents(item, 'zuvNavItemChange');
  const follow = async (press: () => Promise<unknown>) => {
    // The press before has left #pay there, so without clearing it a press that does nothing would
    // pass.
    location.hash = '';
    await press();
    expect(location.hash).toBe('#pay');
  };
  await follow(() => userEvent.click(item, { position: { x: 300, y: 5 } }));
  await follow(() => userEvent.click(item.querySelector('a')!));
  await follow(() => userEvent.keyboard('{Enter}'));
  expect(clicks).toHaveLength(3);
  expect(choices).toHaveLength(3);
});
