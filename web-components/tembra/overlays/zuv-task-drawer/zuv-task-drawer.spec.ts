/*
 * Runs a task drawer inside its container and checks how it opens and closes, where the focus
 * goes, which events its buttons send and how it works together with a modal, a menu and a dialog
 * inside it. The mounting helper returns the drawer, the button that toggles it and the main
 * content, whose inert state shows whether the page behind is blocked. Tests begin to wait for an
 * event before the action that causes it, and await it afterwards.
 */
import { expectAccessible, inner, mount, nextEvent, recordEvents, settled, userEvent } from '../../testing';

/**
 * The button calls `triggerDrawer` on the drawer of its own container, so tests can open it by key
 * or tap as a user would. `main` is the wrapper that the container renders around the slotted
 * content, not the slotted element itself.
 */
async function mountTaskDrawer(attributes = '', content = '<input aria-label="Month" />') {
  const page = await mount(`
    <div style="height: 400px">
      <zuv-task-drawer-container>
        <zuv-task-drawer heading="Filters" ${attributes}>${content}</zuv-task-drawer>
        <div slot="task-main-content">
          <button onclick="this.closest('zuv-task-drawer-container').querySelector('zuv-task-drawer').triggerDrawer()">
            Filter
          </button>
        </div>
      </zuv-task-drawer-container>
    </div>`);
  return {
    page,
    drawer: page.querySelector('zuv-task-drawer')!,
    opener: inner(page, '[slot="task-main-content"] button'),
    main: page.querySelector<HTMLElement>('[slot="base-main-content"]')!,
  };
}

const opened = (drawer: HTMLElement) => nextEvent(drawer, 'zuvTaskDrawerDidOpen');
const closed = (drawer: HTMLElement) => nextEvent(drawer, 'zuvTaskDrawerDidClose');

test('opened with a key, the focus goes to the first button and back when that closes the drawer', async () => {
  const { drawer, opener, main } = await mountTaskDrawer();
  // The second round also shows that a drawer which was closed once can be opened again and gives
  // the focus back as before.
  for (const key of ['{Enter}', ' ']) {
    opener.focus();
    const didOpen = opened(drawer);
    await userEvent.keyboard(key);
    expect((await didOpen).detail).toEqual({ currentVisualState: 'full-screen' });
    await expect.poll(() => document.activeElement).toBe(inner(drawer, 'zuv-button'));
    expect(main.inert).toBe(true);
    await expectAccessible(drawer);
    const didClose = closed(drawer);
    await userEvent.keyboard(key);
    await didClose;
    await expect.poll(() => document.activeElement).toBe(opener);
  }
});

test('opened with a tap, the drawer itself takes the focus', async () => {
  const { drawer, opener } = await mountTaskDrawer();
  const didOpen = opened(drawer);
  await userEvent.click(opener);
  await didOpen;
  expect(document.activeElement).toBe(inner(drawer, 'zuv-drawer'));
});

test('every change of is-open toggles', async () => {
  const { drawer } = await mountTaskDrawer('is-open');
  expect(await drawer.isDrawerOpen()).toBe(true);
  const didClose = closed(drawer);
  inner(drawer, 'zuv-nav-header zuv-button').click();
  await didClose;
  const didOpen = opened(drawer);
  // The button has closed the drawer by now, so false opens it: a change of the property means a
  // toggle, and its value doesn't tell whether the drawer is open.
  drawer.isOpen = false;
  await didOpen;
});

test('the buttons of the header send events, and only the navigation buttons close the drawer', async () => {
  const { drawer } = await mountTaskDrawer(
    'is-open has-back-button has-reset-button has-apply-button reset-button-text="" apply-button-text="Show"',
    '<zuv-nav-header heading="Own" show-close-button></zuv-nav-header>',
  );
  const [reset, apply] = ['#taskResetButton', '#taskApplyButton'].map(id => inner(drawer, id));
  expect([reset.textContent, apply.textContent]).toEqual(['Reset', 'Show']);
  const resets = recordEvents(drawer, 'zuvTaskDrawerResetButtonClicked');
  const applies = recordEvents(drawer, 'zuvTaskDrawerApplyButtonClicked');
  const closings = recordEvents(drawer, 'zuvTaskDrawerWillClose');
  await userEvent.click(reset);
  await userEvent.click(apply);
  // This header belongs to the content. Its close button must not close the drawer, hence the
  // count of 0 closings below.
  inner(drawer, '.task-drawer-content-container zuv-button').click();
  expect([resets[0].detail, applies[0].detail].map(detail => detail instanceof MouseEvent)).toEqual([true, true]);
  expect([resets.length, applies.length, closings.length]).toEqual([1, 1, 0]);
  // Recorded only after the click in the content, so the one event counted comes from the drawer's
  // own header. It must reach the document.
  const back = recordEvents(document, 'zuvNavBackButtonSelected');
  const didClose = closed(drawer);
  expect(drawer.querySelectorAll('.task-nav-header .icons zuv-button')).toHaveLength(1);
  inner(drawer, '.task-nav-header .icons zuv-button').click();
  await didClose;
  expect(back).toHaveLength(1);
});

test('the content of each slot is shown in its place', async () => {
  const { drawer } = await mountTaskDrawer(
    'is-open',
    `<i slot="nav-header-left"></i><b slot="bottom"></b><u slot="sticky-content"></u><s></s>`,
  );
  expect(inner(drawer, 'i').closest('.left-slot')).not.toBeNull();
  expect(inner(drawer, 'b').closest('.zuv-nav-header-bottom')).not.toBeNull();
  expect(inner(drawer, 'u').parentElement!.className).toContain('zuv-task-drawer-sticky-content');
  expect(inner(drawer, 's').parentElement!.className).toContain('task-drawer-content-container');
});

test('a menu in a modal in a drawer, and a dialog over them: Escape closes one at a time', async () => {
  const { drawer, opener, main } = await mountTaskDrawer(
    'visual-state="overlay"',
    `<button id="months">Months</button>
     <zuv-modal aria-label="Months" trap-focus>
       <div>
         <button id="sort">Sort</button>
         <zuv-menu popover-label="Sort"><zuv-menu-item>Newest first</zuv-menu-item></zuv-menu>
       </div>
     </zuv-modal>
     <zuv-dialog header="Signed out soon"><zuv-dialog-text ok-string="Stay">Are you there?</zuv-dialog-text></zuv-dialog>`,
  );
  const [months, sort] = ['#months', '#sort'].map(id => inner(drawer, id));
  const modal = inner<HTMLZuvModalElement>(drawer, 'zuv-modal');
  const menu = inner<HTMLZuvMenuElement>(drawer, 'zuv-menu');
  const dialog = inner<HTMLZuvDialogElement>(drawer, 'zuv-dialog');
  months.onclick = event => void modal.present(event);
  sort.onclick = event => void menu.present(event);
  // `done` is created while the arguments are evaluated, so its listener is in place before the
  // key is pressed. Settling afterwards lets pending updates finish before the next key.
  const press = async (key: string, done: Promise<unknown>) => {
    await userEvent.keyboard(key);
    await done;
    await settled();
  };

  opener.focus();
  await press('{Enter}', opened(drawer));
  months.focus();
  await press('{Enter}', modal.onDidPresent());
  sort.focus();
  await press('{Enter}', nextEvent(menu, 'zuvMenuPresented'));
  // The element that has the focus in the open menu, to which it must return after the dialog.
  const entry = document.activeElement;
  // The dialog stands in the drawer, outside the modal, yet opens above the menu, so it must be
  // the first to close.
  await dialog.present();
  // The phone's keyboard opens: the drawer below stays.
  window.dispatchEvent(new Event('resize'));

  await press('{Escape}', dialog.onDidDismiss());
  expect(document.activeElement).toBe(entry);
  await press('{Escape}', nextEvent(menu, 'zuvMenuDismissed'));
  expect(document.activeElement).toBe(sort);
  await press('{Escape}', modal.onDidDismiss());
  expect(document.activeElement).toBe(months);
  // Closing the inner layers must not undo what the drawer set up: the main content stays inert,
  // and the drawer itself is under no inert element.
  expect([await drawer.isDrawerOpen(), main.inert, drawer.closest('[inert]')]).toEqual([true, true, null]);
  await press('{Escape}', closed(drawer));
  // With the last layer gone, nothing may stay inert, and the body must have no inline overflow
  // left.
  expect([document.querySelector('[inert]'), document.body.style.overflow]).toEqual([null, '']);
});

test('a menu closes with the drawer around its button, and stays when a keyboard opens', async () => {
  const { drawer } = await mountTaskDrawer(
    'is-open visual-state="full-screen"',
    '<button>Sort</button><zuv-menu popover-label="Sort"><zuv-menu-item>Newest first</zuv-menu-item></zuv-menu>',
  );
  const menu = inner<HTMLZuvMenuElement>(drawer, 'zuv-menu');
  const presented = nextEvent(menu, 'zuvMenuPresented');
  await menu.present(undefined, inner(drawer, '.task-drawer-content-container button'));
  await presented;
  window.dispatchEvent(new Event('resize'));
  expect(await menu.isPresented()).toBe(true);
  const dismissed = nextEvent(menu, 'zuvMenuDismissed');
  await drawer.close();
  await dismissed;
  // The inert state may end only after the menu's event, hence the poll.
  await expect.poll(() => document.querySelector('[inert]')).toBeNull();
});
