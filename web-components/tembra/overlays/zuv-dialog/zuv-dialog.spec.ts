/*
 * Tests the dialog in a real document, from the press that opens it to the state of the page after
 * it has closed. Most tests mount markup through `open`, act on the buttons and then await a
 * promise from `onDidDismiss` for the result. That promise is requested before the action that
 * closes the dialog, so that the event can't pass unheard. Tests that don't close the dialog by a
 * press call `dismiss` at their end, so that it doesn't stay open over the next test.
 */
import { expectAccessible, inner, mount, nextEvent, recordEvents, settled, userEvent } from '../../testing';

const TEXT_DIALOG = `<zuv-dialog header="Delete?">
  <zuv-dialog-text ok-string="Delete" cancel-string="Keep">It cannot be undone.</zuv-dialog-text>
</zuv-dialog>`;

/** Mounts a button and an overlay behind it, and opens the overlay with a press on the button. */
async function open(markup: string): Promise<{ opener: HTMLButtonElement; dialog: HTMLZuvDialogElement }> {
  const place = await mount(`<div><button>Open</button>${markup}</div>`);
  const opener = place.querySelector('button')!;
  const dialog = place.querySelector('zuv-dialog')!;
  opener.addEventListener('click', event => void dialog.present(event));
  // Listening starts before the click, as the event could otherwise be over by the time anyone
  // waits for it.
  const presented = nextEvent(dialog, 'zuvDialogDidPresent');
  await userEvent.click(opener);
  await presented;
  await settled();
  return { opener, dialog };
}

/**
 * Finds the buttons of a text dialog as well as those of the button group, as both carry the same
 * automation names.
 */
const button = (dialog: Element, which: 'ok' | 'cancel') =>
  inner(dialog, `[data-automation="zuv-dialog-button-${which}"]`);

// While shown, the dialog is a child of the body, outside the page that it makes inert. Closing
// has to undo each effect: place, inertness, scrolling, focus and display.
test('a text dialog makes the page inert while it is shown and leaves nothing behind when it closes', async () => {
  const { opener, dialog } = await open(TEXT_DIALOG);
  const page = opener.parentElement!;
  expect(dialog.parentElement).toBe(document.body);
  expect(page.closest('[inert]')).not.toBeNull();
  expect(getComputedStyle(document.body).overflow).toBe('hidden');
  expect(dialog.contains(document.activeElement)).toBe(true);
  await expectAccessible(dialog);

  const dismissed = dialog.onDidDismiss();
  await userEvent.click(button(dialog, 'ok'));
  // The data is the label of the pressed button, here from `ok-string`; a press on a button gives
  // no role.
  expect(await dismissed).toEqual({ data: 'Delete', role: undefined });
  await settled();
  expect(dialog.parentElement).toBe(page);
  expect(page.closest('[inert]')).toBeNull();
  expect(getComputedStyle(document.body).overflow).toBe('visible');
  expect(document.activeElement).toBe(opener);
  expect(getComputedStyle(dialog).display).toBe('none');
});

// Enter would normally cause a click after its keydown. `pressOnEnter` suppresses that click;
// without this the handler would get "Delete" twice.
test('Enter on a button of the text is one press', async () => {
  const { dialog } = await open(TEXT_DIALOG);
  const labels: unknown[] = [];
  dialog.querySelector('zuv-dialog-text')!.buttonsHandler = label => labels.push(label);
  await settled();
  const dismissed = dialog.onDidDismiss();
  await userEvent.keyboard('{Tab}{Enter}'); // from Cancel to Ok
  await dismissed;
  expect(labels).toEqual(['Delete']);
});

// The first tap starts the closing, and `PagePanel` swallows real clicks until the fade has ended.
// Clicks dispatched by a script have `isTrusted` false and would pass that filter, so the taps
// have to come from `userEvent`.
test('a double tap on a button of the text is one press', async () => {
  const { dialog } = await open(TEXT_DIALOG);
  const labels: unknown[] = [];
  dialog.querySelector('zuv-dialog-text')!.buttonsHandler = label => labels.push(label);
  await settled();
  const dismissed = dialog.onDidDismiss();
  await userEvent.dblClick(button(dialog, 'ok'));
  await dismissed;
  expect(labels).toEqual(['Delete']);
});

test('the buttons below a long text stay visible', async () => {
  const { dialog } = await open(TEXT_DIALOG.replace('It cannot', 'It cannot '.repeat(2000)));
  const { bottom } = button(dialog, 'ok').getBoundingClientRect();
  expect(bottom).toBeLessThan(innerHeight);
  // Proves that the text really is higher than the window; with a short text the check of the
  // button would hold trivially.
  expect(inner(dialog, '.dialog-slot-wrapper').scrollHeight).toBeGreaterThan(innerHeight);
});

test('with large letters the dialog stays in the window and its title is whole', async () => {
  document.documentElement.style.fontSize = '200%';
  const { dialog } = await open(TEXT_DIALOG.replace('Delete?', 'Delete the shift for ever?'));
  const { left, right } = inner(dialog, '.dialog-wrapper').getBoundingClientRect();
  expect([left >= 0, right <= innerWidth]).toEqual([true, true]);
  const title = inner(inner(dialog, 'zuv-dialog-header'), '.title');
  // A title that is cut off or runs over sideways would have a `scrollWidth` above its
  // `clientWidth`.
  expect(title.scrollWidth).toBe(title.clientWidth);
  await dialog.dismiss();
  // The font size is set on the root element, so it outlives the dialog and would change the sizes
  // in later tests.
  document.documentElement.style.fontSize = '';
});

test('a dialog with a `text` shows it without markup, and only once', async () => {
  const { dialog } = await open('<zuv-dialog text="&lt;b&gt;3 &lt; 4&lt;/b&gt;" has-cancel="false"></zuv-dialog>');
  const body = inner(dialog, 'zuv-dialog-text');
  // Were the text parsed as markup, the tags would be gone from `textContent` and only "3 < 4"
  // would remain.
  expect(inner(body, '.dialog-text').textContent).toBe('<b>3 < 4</b>');
  expect(body.querySelector('[data-automation="zuv-dialog-button-cancel"]')).toBeNull();
  expect(dialog.readyOk).toBe(true);
  const dismissed = dialog.onDidDismiss();
  // No Tab comes first, so Ok must have the focus as soon as the dialog is open.
  await userEvent.keyboard('{Enter}');
  expect((await dismissed).data).toBe('Ok');
  // Unlike the dialog of the first test, which returns to its place in the page, this one leaves
  // the document after closing.
  await vi.waitFor(() => expect([dialog.isConnected, body.isConnected]).toEqual([false, false]));
});

test('Ok sends what is ticked in the list, once, and closes the dialog', async () => {
  const { dialog } = await open(`<zuv-dialog content-type="menu" with-button-group ready-ok>
    <zuv-menu-container></zuv-menu-container>
  </zuv-dialog>`);
  dialog.querySelector('zuv-menu-container')!.items = [
    { label: 'One', value: 1, selected: true },
    { label: 'Two', value: 2 },
    { label: 'Three', value: 3, selected: true },
  ];
  const choices = recordEvents(dialog, 'zuvDismiss');
  const outside = recordEvents(document, 'zuvDismiss');
  const dismissed = dialog.onDidDismiss();
  await userEvent.click(button(dialog, 'ok'));
  expect((await dismissed).data).toMatchObject({ value: [1, 3] });
  // The choice is heard once on the dialog and must not reach listeners on the document.
  expect([choices.length, outside.length]).toEqual([1, 0]);
});

// The button group reacts to keypress and mousedown, each a press of its own, so one call of
// `press` yields two labels once Ok is ready. Nothing is awaited after `readyOk` is set: the new
// value has to count at once, not from the next render.
test('Ok does nothing until it is ready', async () => {
  const { dialog } = await open('<zuv-dialog content-type="menu" with-button-group><p>List</p></zuv-dialog>');
  const labels: unknown[] = [];
  dialog.buttonsHandler = label => labels.push(label);
  const ok = button(dialog, 'ok');
  const press = () => {
    ok.dispatchEvent(new KeyboardEvent('keypress', { keyCode: 13, bubbles: true }));
    ok.dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
  };
  press();
  expect(labels).toEqual([]);
  dialog.readyOk = true;
  press();
  expect(labels).toEqual(['Ok', 'Ok']);
  await dialog.dismiss();
});

test('a second tap while the dialog fades out submits nothing', async () => {
  const { dialog } = await open('<zuv-dialog content-type="menu" with-button-group ready-ok><p>List</p></zuv-dialog>');
  const labels: unknown[] = [];
  dialog.buttonsHandler = label => labels.push(label);
  const dismissed = dialog.onDidDismiss();
  const closing = dialog.onWillDismiss();
  const press = () => button(dialog, 'ok').dispatchEvent(new MouseEvent('mousedown', { bubbles: true }));
  press();
  // The second press must fall between the start of the closing and its end, while the button is
  // still there. It is a mousedown, which the click filter of `PagePanel` doesn't catch.
  await closing;
  press();
  await dismissed;
  expect(labels).toEqual(['Ok']);
});

// Each row holds the type, the title and whether the close button shows. For "custom" without a
// title `ZuvDialogHeader` renders no slot for the button, and an element without a slot has no
// box, so `checkVisibility` returns false.
test.each([
  ['text', 'Title', false],
  ['menu', 'Title', true],
  ['menu', '', true],
  ['custom', 'Title', true],
  ['custom', '', false],
])('a header of type "%s" with the title "%s": close button %s', async (type, title, hasClose) => {
  const { dialog } = await open(`<zuv-dialog content-type="${type}" header="${title}"><p>Text</p></zuv-dialog>`);
  const close = inner(dialog, '[slot="cancel-noTitle"]');
  expect(close.checkVisibility()).toBe(hasClose);
  await dialog.dismiss();
});

// The footer and padding take 86 px in each row of the table. Five tree rows with a search bar
// make 48 + 86 + 5 * 44 = 354, twenty are capped at twelve and make 614, and none leaves the bare
// 86.
test.each([
  [5, true, 354],
  [20, false, 614],
  [0, false, 86],
])('a dialog with a tree of %i rows, search bar %s, is %i px high', async (rows, hasSearch, height) => {
  const { dialog } = await open(`<zuv-dialog content-type="menu" with-button-group>
    ${hasSearch ? '<zuv-searchbar></zuv-searchbar>' : ''}
    <zuv-tree>${'<zuv-tree-item></zuv-tree-item>'.repeat(rows)}</zuv-tree>
  </zuv-dialog>`);
  // Holds only in a window higher than 614 px, as `sizeTreeDialog` otherwise sets a height
  // relative to the window.
  expect(inner(dialog, '.dialog-wrapper').style.height).toBe(`${height}px`);
  await dialog.dismiss();
});

test('the events are sent in order, to the dialog and to its component', async () => {
  // `open` returns after the dialog has been presented, too late to record the opening events, so
  // this test mounts and presents by itself.
  const place = await mount('<div><zuv-dialog content-type="custom"></zuv-dialog></div>');
  const dialog = place.querySelector('zuv-dialog')!;
  const hosted = document.createElement('section');
  dialog.component = hosted;
  const seen: string[] = [];
  for (const name of ['WillPresent', 'AnimationEnter', 'DidPresent', 'AnimationLeave', 'WillDismiss', 'DidDismiss']) {
    dialog.addEventListener(`zuvDialog${name}`, () => seen.push(name), true);
  }
  for (const name of ['WillEnter', 'DidEnter', 'WillLeave', 'DidLeave']) {
    hosted.addEventListener(`zuvView${name}`, () => seen.push(name), true);
  }
  await dialog.present();
  await dialog.dismiss();
  // Both elements write to one list, so the string also fixes how their events interleave, and a
  // missing or repeated event fails the test. The leave animation is announced before
  // `WillDismiss`.
  expect(seen.join(' ')).toBe(
    'WillPresent WillEnter AnimationEnter DidPresent DidEnter AnimationLeave WillDismiss WillLeave DidDismiss DidLeave',
  );
});
