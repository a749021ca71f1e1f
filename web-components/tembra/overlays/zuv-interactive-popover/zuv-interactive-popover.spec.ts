/*
 * Checks where a popover stands, who has the focus, and what closes it. Two kinds are covered:
 * lists that `popoverController` creates for a pressed field, which leave the document when they
 * close, and popovers declared in the page, which keep their content and open again. Promises for
 * the presented and dismissed events are taken before the step that causes them, or the event
 * could be missed. Tests that resize or scroll the window undo this in `finally`, because the next
 * test measures in the same window.
 */
import { expectAccessible, inner, mount, nextEvent, page, recordEvents, settled, userEvent } from '../../testing';
import { popoverController } from '../manager/controllers';

type Popover = HTMLZuvInteractivePopoverElement;

// Some tests end with their popover still open. Removing it also makes it release the focus, so it
// can't hold on to it in the next test.
afterEach(() => document.querySelectorAll('zuv-interactive-popover').forEach(popover => popover.remove()));

/** A field that opens a list of two choices in a popover made in code. */
async function openList(options: Partial<Popover> = {}, place?: (field: HTMLElement) => void) {
  const field = await mount<HTMLButtonElement>('<button style="width: 200px; height: 40px">Month</button>');
  // Runs before the click, so the field is already in its final place when the popover looks for
  // what surrounds and scrolls it.
  place?.(field);
  const list = document.createElement('div');
  list.innerHTML = '<button>November</button><button>December</button>';
  const clicked = nextEvent(field, 'click');
  await userEvent.click(field);
  const event = await clicked;
  // The click event ties the popover to the field: its target is the anchor, gets the focus back
  // and closes the popover when removed. `options` come last and can replace these defaults.
  const popover = await popoverController.create({ component: list, event, ariaLabel: 'Months', ...options });
  const presented = popover.onDidPresent();
  await popover.present();
  await presented;
  return { field, list, popover };
}

test('a list opens below its field, keeps the focus, and gives it back on Escape', async () => {
  const { field, list, popover } = await openList();
  // Nobody passed a `targetSource`: a popover made in code takes it from the target of the event.
  expect(popover.targetSource).toBe(field);
  expect(inner(popover, '.popover-content').getBoundingClientRect().top).toBe(field.getBoundingClientRect().bottom);
  expect(document.activeElement).toBe(list.firstElementChild);
  await expectAccessible(popover);
  // The focus is on the first choice, so going back wraps to the last, and the Tab after it wraps
  // to the first again.
  await userEvent.keyboard('{Shift>}{Tab}{/Shift}');
  expect(document.activeElement).toBe(list.lastElementChild);
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement).toBe(list.firstElementChild);
  const dismissed = popover.onDidDismiss();
  await userEvent.keyboard('{Escape}');
  await dismissed;
  await settled();
  expect(document.activeElement).toBe(field);
  expect([popover.isConnected, list.isConnected]).toEqual([false, false]);
  // A second call finds nothing presented and answers false instead of failing.
  expect(await popover.dismiss()).toBe(false);
});

test('the popover closes with the choice as its data, and the event does not leave it', async () => {
  const { list, popover } = await openList();
  // The choice bubbles and is composed, so it would reach the document if the popover didn't stop
  // it. An overlay around the popover would then close as well.
  const outside = recordEvents(document, 'zuvDismiss');
  const dismissed = popover.onDidDismiss();
  const detail = { value: 12, originalEvent: null };
  list.lastElementChild!.dispatchEvent(new CustomEvent('zuvDismiss', { detail, bubbles: true, composed: true }));
  expect(await dismissed).toEqual({ data: detail, role: undefined });
  expect(outside).toHaveLength(0);
});

test('a tap outside the list closes it and presses nothing below', async () => {
  const { field, popover } = await openList();
  const presses = recordEvents(field, 'click');
  const dismissed = popover.onDidDismiss();
  // The backdrop lies on top of the body and takes the tap, hence `force`. Without a backdrop the
  // tap could press the field.
  await userEvent.click(document.body, { position: { x: 50, y: 20 }, force: true });
  expect((await dismissed).role).toBe('backdrop');
  expect(presses).toHaveLength(0);
});

test('the user can continue to type above a list of suggestions', async () => {
  const input = await mount<HTMLInputElement>('<input aria-label="Name" />');
  await userEvent.click(input);
  // The focus stays in the input only because both settings are false. With a backdrop, the
  // popover would take the focus even if `focusOnPresent` is false.
  const popover = await popoverController.create({
    component: 'button',
    componentProps: { focusOnPresent: false, textContent: 'Ada' },
    targetSource: input,
    hasBackdrop: false,
  });
  await popover.present();
  await userEvent.keyboard('Ad');
  expect(input.value).toBe('Ad');
  await popover.dismiss();
  expect(document.activeElement).toBe(input);
});

test('the popover closes with the element it was opened from', async () => {
  const { field, popover } = await openList();
  const dismissed = popover.onDidDismiss();
  // The popover watches the document for removed nodes and closes when one of them is the event's
  // target. It does so without data or role, unlike a tap on the backdrop.
  field.remove();
  expect(await dismissed).toEqual({ data: undefined, role: undefined });
});

test('on a narrow screen the list covers the page and has a header to close it', async () => {
  // One pixel below the default `fullScreenBreakpoint` of 380, since only narrower windows are
  // covered.
  await page.viewport(379, 800);
  try {
    const { popover } = await openList();
    const { x, y, width, height } = inner(popover, '.popover-content').getBoundingClientRect();
    expect([x, y, width, height]).toEqual([0, 0, 379, 800]);
    expect(popover.querySelector('zuv-backdrop')).toBeNull();
    // A resize renders the open popover again: at 390px the header goes, and the list is placed at
    // its field once more, with the field's width of 200px.
    await page.viewport(390, 844);
    await settled();
    expect(popover.querySelector('zuv-nav-header')).toBeNull();
    expect(inner(popover, '.popover-content').getBoundingClientRect().width).toBe(200);
    await page.viewport(379, 800);
    await settled();
    const dismissed = popover.onDidDismiss();
    inner(popover, 'zuv-nav-header').dispatchEvent(new CustomEvent('zuvNavCloseButtonSelected', { bubbles: true }));
    expect(await dismissed).toEqual({ data: undefined, role: undefined });
  } finally {
    await page.viewport(390, 844);
  }
});

test('a popover in the page keeps its content and opens again and again', async () => {
  const popover = await mount<Popover>(
    '<zuv-interactive-popover aria-label="Pay" fixed-height="small"><p style="height: 900px">Text</p></zuv-interactive-popover>',
  );
  // The second round shows that closing leaves nothing behind: `opacityProperty` makes content
  // count as hidden if the fade has left it, or something around it, at opacity 0.
  for (const _ of [1, 2]) {
    expect(popover.checkVisibility()).toBe(false);
    await popover.present();
    expect(inner(popover, 'p').checkVisibility({ opacityProperty: true })).toBe(true);
    // The text is 900px high, so the height comes from `fixed-height` and not from the content.
    expect(inner(popover, '.popover-content').offsetHeight).toBe(256);
    await popover.dismiss();
    await settled();
  }
});

test('a popover is visible once it counts as open, even if frames are slow', async () => {
  const popover = await mount<Popover>('<zuv-interactive-popover><p>Text</p></zuv-interactive-popover>');
  // From here on the animation's code is already loaded.
  await popover.present();
  await popover.dismiss();
  await settled();
  // Each frame now takes 200 ms. `present` may only resolve when the content can be seen, however
  // late the frames come.
  const frames = vi
    .spyOn(window, 'requestAnimationFrame')
    .mockImplementation(draw => window.setTimeout(() => draw(performance.now()), 200));
  await popover.present();
  expect(inner(popover, 'p').checkVisibility()).toBe(true);
  // Restored before closing, so that the leave animation runs with normal frames.
  frames.mockRestore();
  await popover.dismiss();
});

test.each([true, false])('a list stays at its field while the page scrolls, with a backdrop: %s', async hasBackdrop => {
  const { field, popover } = await openList({ hasBackdrop });
  // Makes the document tall enough to scroll. Inside this test the name hides the imported `page`.
  const page = document.createElement('div');
  page.style.height = '3000px';
  field.after(page);
  try {
    window.scrollTo(0, 30);
    await settled();
    expect(inner(popover, '.popover-content').getBoundingClientRect().top).toBe(field.getBoundingClientRect().bottom);
  } finally {
    window.scrollTo(0, 0);
  }
});

// A scroll event inside a shadow root doesn't reach the listener on the document, and the
// scrolling element doesn't contain the slotted field by `contains`. The popover therefore has to
// follow such scrolling in another way.
test('a list stays at its field in a page that scrolls inside a shadow root', async () => {
  const page = document.createElement('div');
  page.attachShadow({ mode: 'open' }).innerHTML =
    '<div style="height: 300px; overflow: auto"><slot></slot><div style="height: 3000px"></div></div>';
  // Puts the host where the button was, then the button into it, so that it shows in the slot and
  // scrolls with the inner element.
  const { field, popover } = await openList({}, button => {
    button.before(page);
    page.append(button);
  });
  inner(page, 'div').scrollTop = 30;
  // The popover moves with a later render, so the position is tried until it fits.
  await vi.waitFor(() =>
    expect(inner(popover, '.popover-content').getBoundingClientRect().top).toBe(field.getBoundingClientRect().bottom),
  );
  await popover.dismiss();
  page.remove();
});

test.each(['ionViewWillLeave', 'zuvModalWillDismiss'])(
  'a list closes with what is around its field: %s',
  async name => {
    const { field, popover } = await openList();
    const dismissed = popover.onDidDismiss();
    // Sent from the field's parent, as a view or modal around the field would. If the popover
    // stayed open, the wait below would never end.
    field.parentElement!.dispatchEvent(new CustomEvent(name, { bubbles: true }));
    await dismissed;
  },
);

// The order of opening counts, not the nesting: the popover stands inside the modal, while the
// dialog is opened from the popover but stands outside both.
test('Escape closes the open overlays one by one, whichever opened from which', async () => {
  const root = await mount(
    `<div><button>Start</button>
      <zuv-modal aria-label="Pay"><button>Month</button>
        <zuv-interactive-popover aria-label="Months"><button>May</button></zuv-interactive-popover></zuv-modal>
      <zuv-dialog header="Sure?" content-type="custom"><button>Yes</button></zuv-dialog></div>`,
  );
  const opened = [inner(root, 'zuv-modal'), inner(root, 'zuv-interactive-popover'), inner(root, 'zuv-dialog')];
  const overlays = opened as (HTMLZuvModalElement | Popover | HTMLZuvDialogElement)[];
  // Pairs each overlay with the button that has the focus when it opens: "Start" for the modal,
  // "Month" for the popover, "May" for the dialog.
  for (const [at, opener] of ['Start', 'Month', 'May'].entries()) {
    const button = Array.from(document.querySelectorAll('button')).find(({ textContent }) => textContent === opener)!;
    button.focus();
    const presented = overlays[at]!.onDidPresent();
    await overlays[at]!.present();
    await presented;
    expect(overlays[at]!.contains(document.activeElement)).toBe(true);
  }
  const levels = overlays.map(({ style }) => Number(style.zIndex));
  // Each overlay lies one level above the one opened before it.
  expect(levels).toEqual([20001, 20002, 20003]);

  const focused: (string | null | undefined)[] = [];
  // From the last opened to the first. Each Escape may close only the topmost overlay, and the
  // focus goes back to the button it was opened from, which lies in the next one below.
  for (const overlay of overlays.reverse()) {
    const dismissed = overlay.onDidDismiss();
    await userEvent.keyboard('{Escape}');
    await dismissed;
    await settled();
    focused.push(document.activeElement?.textContent);
  }
  expect(focused).toEqual(['May', 'Month', 'Start']);
});
