/*
 * Checks the list of fallback placements by itself and the popover in a browser page. mountPopover
 * fixes a button of 80 by 40 pixels at a chosen spot, with the popover and another field after it;
 * open presents the popover at that button and waits until it is in place, because measuring
 * earlier would give wrong boxes. The tests then compare rectangles, focus and events. The chosen
 * spots only make sense for a window of about 390 by 844 pixels.
 */
import { expectAccessible, inner, mount, page, recordEvents, settled, userEvent } from '../../testing';
import { getFallbackPlacements } from './placements';

type Popover = HTMLZuvPopoverElement;

async function mountPopover(attributes = '', anchorStyle = 'top: 300px; left: 150px') {
  const root = await mount(
    `<div><button style="position: fixed; width: 80px; height: 40px; ${anchorStyle}">Help</button>
      <zuv-popover position-strategy="fixed" ${attributes}><button>More</button> <span>Your shift</span></zuv-popover>
      <input aria-label="Other" /></div>`,
  );
  return { anchor: inner(root, 'button'), popover: inner<Popover>(root, 'zuv-popover'), other: inner(root, 'input') };
}

async function open(popover: Popover, anchor?: HTMLElement) {
  await popover.present(anchor);
  // present resolves before the popover is in place, so the event is still to come when this
  // starts to wait for it.
  await popover.onDidPresent();
  await settled();
}

test.each([
  ['bottom', 'bottom bottom-start bottom-end top top-start top-end'],
  ['bottom-start', 'bottom-start bottom bottom-end top-start top top-end'],
  ['left-end', 'left-end left left-start right-end right right-start'],
  ['bottom-', 'bottom bottom-start bottom-end top top-start top-end'],
])('a popover at the "%s" can also stand at: %s', (position, expected) => {
  expect(getFallbackPlacements(position).join(' ')).toBe(expected);
});

test.each([
  ['', 'Invalid side'],
  ['Bottom', 'Invalid side'],
  ['bottom-middle', 'Invalid alignment'],
])('"%s" is no position: %s', (position, message) => {
  expect(() => getFallbackPlacements(position)).toThrow(message);
});

test.each([
  ['below, in the middle', '', 'top: 300px; left: 150px', { side: 'below', gap: 8 }],
  ['above where there is no room below', '', 'top: 800px; left: 150px', { side: 'above', gap: 8 }],
  ['over its element', 'offset="-40"', 'top: 300px; left: 150px', { side: 'below', gap: -40 }],
])('a popover opens %s', async (_, attributes, anchorStyle, { side, gap }) => {
  const { anchor, popover } = await mountPopover(attributes, anchorStyle);
  await open(popover, anchor);
  const at = anchor.getBoundingClientRect();
  const box = popover.getBoundingClientRect();
  // A precision of -0.5 allows a difference of about 1.6 pixels, half of 10 to the power of 0.5,
  // which absorbs rounding.
  expect(side === 'below' ? box.top - at.bottom : at.top - box.bottom).toBeCloseTo(gap, -0.5);
  expect(box.left + box.width / 2).toBeCloseTo(at.left + at.width / 2, -0.5);
});

test('the focus goes in, stays in, and comes back on Escape', async () => {
  const { anchor, popover } = await mountPopover('header-title="Swap"');
  await open(popover, anchor);
  await expectAccessible(popover);
  const close = inner(popover, '.popover-header-close-btn');
  expect(document.activeElement).toBe(close);
  // The X is the first stop and "More" the last, so going back from the X must wrap around inside
  // the popover.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  expect(document.activeElement?.textContent).toBe('More');
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement).toBe(close);
  await userEvent.keyboard('{Escape}');
  await settled();
  expect(document.activeElement).toBe(anchor);
  expect(popover.checkVisibility()).toBe(false);
});

test('a tap on another field closes the popover and goes to the field, one on its own element does not', async () => {
  const { anchor, popover, other } = await mountPopover();
  await open(popover, anchor);
  const dismissals = recordEvents(popover, 'zuvPopoverDidDismiss');
  await userEvent.click(anchor);
  await userEvent.click(inner(popover, 'span'));
  expect(dismissals).toHaveLength(0);
  await userEvent.click(other);
  expect(dismissals).toHaveLength(1);
  // Unlike after Escape, the focus must not be pulled back to the button, or the user could not
  // type in the field just tapped.
  expect(document.activeElement).toBe(other);
});

test('a press on a dialog above leaves the popover open', async () => {
  const { anchor, popover } = await mountPopover();
  const dialog = await mount<HTMLZuvDialogElement>(
    '<zuv-dialog header="Sure?" with-button-group ready-ok>Yes?</zuv-dialog>',
  );
  await open(popover, anchor);
  const presented = dialog.onDidPresent();
  await dialog.present();
  await presented;
  const dismissed = dialog.onDidDismiss();
  // The dialog is mounted apart from the popover, so this click lands outside the popover and must
  // still not count as a tap beside it.
  await userEvent.click(inner(dialog, '[data-automation="zuv-dialog-button-ok"]'));
  await dismissed;
  await settled();
  expect(popover.checkVisibility()).toBe(true);
  expect(popover.contains(document.activeElement)).toBe(true);
  // Once the dialog is gone, Escape must reach the popover again.
  await userEvent.keyboard('{Escape}');
  expect(popover.checkVisibility()).toBe(false);
});

test('a popover that is closed before it is in place can open again', async () => {
  const { anchor, popover } = await mountPopover();
  const presented = recordEvents(popover, 'zuvPopoverDidPresent');
  await popover.present(anchor);
  // Falls between the end of present and the placing, so the popover must not announce itself
  // afterwards.
  await popover.dismiss('early', 'test');
  await settled();
  expect(presented).toHaveLength(0);
  await open(popover, anchor);
  expect(presented).toHaveLength(1);
});

test.each(['left: 0', 'right: 0'])(
  'beside an element at the window’s edge (%s) a popover leaves it free',
  async place => {
    // Centred on a button at the left edge, whose middle is at 40, a popover wider than 64 pixels
    // would come closer than 8 to the edge and has to be shifted.
    const { anchor, popover } = await mountPopover('', `top: 300px; ${place}`);
    await open(popover, anchor);
    const { left, right } = popover.getBoundingClientRect();
    expect([left >= 8, right <= window.innerWidth - 8]).toEqual([true, true]);
  },
);

test('a popover is placed again when its text changes', async () => {
  // Only 24 pixels are left below the button, so the popover stands above it, and growing text
  // would push it over the button unless it is placed again.
  const { anchor, popover } = await mountPopover('', 'top: 780px; left: 150px');
  await open(popover, anchor);
  // Placing again sends the same event as opening; the wait starts before the change so as not to
  // miss it.
  const again = popover.onDidPresent();
  inner(popover, 'span').firstChild!.nodeValue =
    'Your shift of Monday moves to Tuesday, and the one of Tuesday to Monday.';
  await again;
  expect(anchor.getBoundingClientRect().top - popover.getBoundingClientRect().bottom).toBeCloseTo(8, -0.5);
});

test('a title with a long word leaves room for the X', async () => {
  const { anchor, popover } = await mountPopover();
  popover.headerTitle = 'Arbeitszeitkontenübersichtsseite';
  await open(popover, anchor);
  // A range measures the words themselves, so text that sticks out of its box is noticed too.
  const words = document.createRange();
  words.selectNodeContents(inner(popover, '.popover-header-slot-wrapper'));
  const close = inner(popover, '.popover-header-close-btn').getBoundingClientRect();
  expect(words.getBoundingClientRect().right).toBeLessThanOrEqual(close.left);
});

test('on a narrow screen the popover covers the page, which is inert until it closes', async () => {
  await page.viewport(379, 800);
  try {
    const { anchor, popover } = await mountPopover();
    await open(popover, anchor);
    const { x, y, width, height } = popover.getBoundingClientRect();
    expect([x, y, width, height]).toEqual([0, 0, 379, 800]);
    expect(anchor.closest('[inert]')).not.toBeNull();
    await userEvent.click(inner(popover, '.popover-header-close-btn'));
    expect(anchor.closest('[inert]')).toBeNull();
    expect(document.activeElement).toBe(anchor);
  } finally {
    // The window size outlives the test, so it is set back even when an expectation fails;
    // otherwise the next tests would run on the narrow screen.
    await page.viewport(390, 844);
  }
});

test('a popover closes when the element beside it is removed', async () => {
  const { anchor, popover } = await mountPopover();
  await open(popover, anchor);
  const dismissed = popover.onDidDismiss();
  // Nothing calls dismiss here: the removal alone has to close the popover.
  anchor.remove();
  await dismissed;
  expect(popover.checkVisibility()).toBe(false);
});
