/*
 * Opens snackbars in a browser page and checks their messages, events, focus, timing and position.
 * The helpers mount a button next to a bar that doesn't close by itself, then open or dismiss it
 * and wait until it is at rest, so that measurements don't fall into a fade. Where a test needs
 * the bar's own timer or an interrupted fade, it calls the methods directly instead.
 */
import { expectAccessible, inner, mount, nextEvent, page, recordEvents, settled, userEvent } from '../../testing';

async function mountBar(attributes = '') {
  const root = await mount(
    `<div><button>Archive</button><zuv-snackbar duration="0" ${attributes}></zuv-snackbar></div>`,
  );
  const bar = inner<HTMLZuvSnackbarElement>(root, 'zuv-snackbar');
  bar.messages = ['Archived'];
  return { root, bar, opener: inner(root, 'button') };
}

/**
 * The listener comes first, because the method resolves before the fade ends and the event follows
 * by timer, 150 ms after the render. The container may still be moving then, hence the wait for
 * its animations.
 */
async function open(bar: HTMLZuvSnackbarElement) {
  const visible = nextEvent(bar, 'zuvSnackBarVisible');
  await bar.open();
  await visible;
  await Promise.all(
    inner(bar, '.zuv-snackbar-container')
      .getAnimations()
      .map(({ finished }) => finished),
  );
}

async function dismiss(bar: HTMLZuvSnackbarElement) {
  const hidden = nextEvent(bar, 'zuvSnackBarHidden');
  await bar.dismiss();
  await hidden;
  // The bar sends its event before it renders the closed state, so the emptied text can be read
  // only after this.
  await settled();
}

const boxOf = (bar: HTMLElement) => inner(bar, '.zuv-snackbar-container').getBoundingClientRect();

test('a bar shows the messages that its list has when it opens, and clears them when it closes', async () => {
  const { bar } = await mountBar('action-label="Undo" has-dismiss-button');
  await bar.dismiss();
  expect(await bar.isOpen()).toBe(false);
  for (const text of ['2 messages archived', '3 messages archived']) {
    // Changing an entry in place doesn't trigger the watcher; the new text shows because opening
    // copies the list.
    bar.messages[0] = text;
    await open(bar);
    expect(inner(bar, '[role="status"]').textContent).toBe(text);
    await expectAccessible(bar);
    await dismiss(bar);
    expect(bar.getBoundingClientRect().width).toBe(1);
    expect(inner(bar, '[role="status"]').textContent).toBe('');
  }
  await userEvent.keyboard('{Tab}{Tab}');
  expect(bar.matches(':focus-within')).toBe(false);
});

test.each([
  ['Undo', 'zuvSnackBarAction'],
  ['Close', 'zuvSnackBarDismiss'],
])('"%s" sends %s, closes the bar and gives the focus back', async (label, event) => {
  const { bar, opener } = await mountBar('action-label="Undo" has-dismiss-button');
  const events = ['zuvSnackBarAction', 'zuvSnackBarDismiss'].flatMap(name => [
    [name, recordEvents(bar, name)] as const,
  ]);
  opener.focus();
  await open(bar);
  const hidden = nextEvent(bar, 'zuvSnackBarHidden');
  // From the opener, the first Tab reaches the action button and the second the dismiss button.
  await userEvent.keyboard(label === 'Undo' ? '{Tab}{Enter}' : '{Tab}{Tab}{Enter}');
  await hidden;
  expect(events.filter(([, sent]) => sent.length === 1).map(([name]) => name)).toEqual([event]);
  expect(document.activeElement).toBe(opener);
});

test('a double tap undoes once', async () => {
  const { bar, opener } = await mountBar('action-label="Undo"');
  await open(bar);
  const actions = recordEvents(bar, 'zuvSnackBarAction');
  const hidden = nextEvent(bar, 'zuvSnackBarHidden');
  await userEvent.dblClick(inner(bar, 'zuv-button'));
  await hidden;
  expect(actions).toHaveLength(1);
  // A mouse that rests there would keep the next test's bar open.
  await userEvent.hover(opener);
});

test('a bar closes by itself, and one that is opened again stays', async () => {
  const { bar } = await mountBar();
  bar.duration = 50;
  const hidden = nextEvent(bar, 'zuvSnackBarHidden');
  // The helper would hang here: closing after 50 ms cancels the timer that reports the bar as
  // visible after 150 ms.
  await bar.open();
  await hidden;
  bar.duration = 0;
  await open(bar);
  await bar.dismiss();
  // Opening within the 150 ms fade cancels the pending hide, so the bar must still have a height.
  await bar.open();
  await settled();
  expect([await bar.isOpen(), boxOf(bar).height > 0]).toEqual([true, true]);
});

// Window width, distances from the left and bottom, and bar width: 500 px less 8 px on both sides
// leaves 484. Where the width is undefined, it isn't checked.
test.each([
  [500, 8, 8, 484],
  [700, 24, 24, undefined],
  [1300, 48, 48, undefined],
])('in a window of %i px the bar stands %i px from the left', async (width, left, bottom, barWidth) => {
  await page.viewport(width, 800);
  try {
    const { bar } = await mountBar();
    await open(bar);
    const box = boxOf(bar);
    expect([box.left, 800 - box.bottom]).toEqual([left, bottom]);
    if (barWidth) expect(box.width).toBe(barWidth);
    const moved = nextEvent(bar, 'transitionend');
    const detail = { state: true, isPushstate: true };
    window.dispatchEvent(new CustomEvent('drawerStateChanged', { detail }));
    await moved;
    expect(boxOf(bar).left).toBe(left + 278);
  } finally {
    await page.viewport(390, 844);
  }
});

test('a bar moves to the end of the page while it is open, or is removed when it closes', async () => {
  const { root, bar } = await mountBar('append-to-body');
  await open(bar);
  expect([bar.parentElement, getComputedStyle(bar).zIndex]).toEqual([document.body, '503']);
  await dismiss(bar);
  expect(bar.parentElement).toBe(root);
  // From here on, closing takes the bar out of the page instead of leaving it with its first
  // parent.
  bar.detatchOnDismiss = true;
  await open(bar);
  await dismiss(bar);
  expect(bar.isConnected).toBe(false);
});
