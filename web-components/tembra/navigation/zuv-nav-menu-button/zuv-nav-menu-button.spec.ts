/*
 * Checks that the label reaches the tooltip, and what the event reports for a pointer click and
 * then for a key.
 */
import { inner, mount, recordEvents, userEvent } from '../../testing';

test('reports whether a pointer or a key pressed it, and uses its label as tooltip', async () => {
  const button = await mount('<zuv-nav-menu-button button-aria-label="Main menu"></zuv-nav-menu-button>');
  expect(inner<HTMLZuvTooltipElement>(button, 'zuv-tooltip').text).toBe('Main menu');
  const uses = recordEvents<boolean>(button, 'zuvNavMenuButtonSelected');
  await userEvent.click(button.querySelector('#nav-menu-button')!);
  await userEvent.keyboard('{Enter}');
  // A click that comes from a key has 0 as its detail, so the button sends false.
  expect(uses.map(({ detail }) => detail)).toEqual([true, false]);
});
