/*
 * Checks the drawer together with its container in a browser window: the order of its events, its
 * size, the room it takes from the content, and where the focus goes. Each test mounts its own
 * frame through `mountDrawer`, then drives the drawer by its methods, keys, clicks or a new window
 * size. An event is awaited by calling `nextEvent` before the step that causes it, since a move
 * without animation ends within the call. The window is shared by the tests, so its size is set
 * back after each.
 */
import { inner, mount, nextEvent, page, recordEvents, settled, userEvent } from '../../testing';

const MOVES = ['zuvDrawerWillOpen', 'zuvDrawerDidOpen', 'zuvDrawerWillClose', 'zuvDrawerDidClose'];

/**
 * A drawer also sends a pair of events when it is first placed. The listeners are added after
 * mounting, so `moves` starts empty and holds just what a test causes.
 */
async function mountDrawer(attributes = '', container = '') {
  const frame = await mount(`
    <div style="height: 400px">
      <zuv-drawer-container ${container}>
        <zuv-drawer ${attributes}><input aria-label="Month" /><button>Last</button></zuv-drawer>
        <div slot="base-main-content"><input aria-label="Search" /></div>
      </zuv-drawer-container>
    </div>`);
  const drawer = frame.querySelector('zuv-drawer')!;
  const moves: string[] = [];
  for (const move of MOVES) drawer.addEventListener(move, () => moves.push(move.replace('zuvDrawer', '')));
  return {
    frame,
    drawer,
    moves,
    content: frame.querySelector<HTMLElement>('[slot="base-main-content"]')!,
    backdrop: inner(frame, 'zuv-backdrop'),
  };
}

/**
 * Sends the event without a new size, so the media queries give the same visual state as before.
 */
const resizeWindow = () => window.dispatchEvent(new Event('resize'));

// The expected sizes, such as 390px and 844px, and the default state "overlay" depend on this
// window size.
afterEach(() => page.viewport(390, 844));

test('a call during a move is ignored, and the state changes only when the move ends', async () => {
  const { drawer, moves } = await mountDrawer();
  const opened = nextEvent(drawer, 'zuvDrawerDidOpen');
  await drawer.triggerDrawer();
  await drawer.triggerDrawer();
  // `_isOpen` changes only in the callback at the end of the move, so a drawer that is sliding in
  // is visible but doesn't count as open yet.
  expect([await drawer.isDrawerOpen(), drawer.checkVisibility({ visibilityProperty: true })]).toEqual([false, true]);
  expect((await opened).detail).toEqual({ currentVisualState: 'overlay' });
  expect(drawer.getBoundingClientRect().left).toBe(0);
  const closed = nextEvent(drawer, 'zuvDrawerDidClose');
  await drawer.triggerDrawer();
  expect(await drawer.isDrawerOpen()).toBe(true);
  await closed;
  expect(drawer.checkVisibility({ visibilityProperty: true })).toBe(false);
  expect(moves).toEqual(['WillOpen', 'DidOpen', 'WillClose', 'DidClose']);
});

test('the end of a transition inside, or of another property, does not end the move', async () => {
  const { drawer } = await mountDrawer();
  const opened = nextEvent(drawer, 'zuvDrawerDidOpen');
  await drawer.triggerDrawer();
  // Each of the two events has one thing wrong: this one comes from the drawer but names another
  // property, the next names `transform` but bubbles up from the field.
  drawer.dispatchEvent(new TransitionEvent('transitionend', { propertyName: 'width' }));
  inner(drawer, 'input').dispatchEvent(
    new TransitionEvent('transitionend', { propertyName: 'transform', bubbles: true }),
  );
  expect(await drawer.isDrawerOpen()).toBe(false);
  await opened;
});

// Without a box no transition runs, so no `transitionend` comes. If the move waited for it,
// `isAnimating` would stay true and later calls would be ignored.
test('a drawer that is not displayed still ends its moves', async () => {
  const { frame, drawer } = await mountDrawer();
  frame.style.display = 'none';
  const opened = nextEvent(drawer, 'zuvDrawerDidOpen');
  await drawer.open();
  await opened;
  const closed = nextEvent(drawer, 'zuvDrawerDidClose');
  await drawer.close();
  await closed;
});

// A drawer that pushes is measured by its 400px high frame, one over the content by the window. So
// the default height of 100% gives 400px at the left in "push", but 844px at the right in
// "overlay".
test.each([
  ['left', 'push', '300px', '400px'],
  ['right', 'overlay', '300px', '844px'],
  ['top', 'push', '390px', '300px'],
  ['bottom', 'full-screen', '390px', '844px'],
])('without animation a drawer at the %s in %s is there at once', async (position, visualState, width, height) => {
  // A margin of the body would take away from the 390px that the drawer at the top has to fill.
  document.body.style.margin = '0';
  const { drawer, moves } = await mountDrawer(`position="${position}" visual-state="${visualState}"`);
  await drawer.triggerDrawer(false);
  // Checked before `settled()`: without animation both events are sent before the call returns.
  expect(moves).toEqual(['WillOpen', 'DidOpen']);
  await settled();
  const box = drawer.getBoundingClientRect();
  expect([`${box.width}px`, `${box.height}px`]).toEqual([width, height]);
  expect(drawer.style.transform).toBe('');
  await drawer.triggerDrawer(false);
  expect([drawer.style.opacity, drawer.style.visibility]).toEqual(['0', 'hidden']);
  document.body.style.margin = '';
});

test('the content makes room for a drawer beside it, also when the drawer gets another width', async () => {
  const { drawer, content, backdrop } = await mountDrawer('visual-state="push" is-open');
  await settled();
  expect([content.style.marginLeft, content.inert]).toEqual(['300px', false]);
  expect(getComputedStyle(backdrop).pointerEvents).toBe('none');
  drawer.width = '200px';
  // Polled, because the margin follows the new width some time after the property is set.
  await expect.poll(() => content.style.marginLeft).toBe('200px');
  drawer.visualState = 'overlay';
  await settled();
  expect([content.style.marginLeft, content.inert]).toEqual(['', true]);
  // The drawer waits for a microtask to see whether it was only moved within the document, so the
  // content isn't free at once.
  drawer.remove();
  await expect.poll(() => content.inert).toBe(false);
});

// The default drawer is 300px wide at the left of a 390px window, so a tap at x = 380 lands on the
// backdrop and not on the drawer.
test('a drawer over the content keeps it away until it closes, also on Escape and with a tap beside it', async () => {
  const { drawer, content, backdrop } = await mountDrawer();
  for (const close of [
    () => userEvent.keyboard('{Escape}'),
    () => userEvent.click(backdrop, { position: { x: 380, y: 100 } }),
  ]) {
    await drawer.open(false);
    await settled();
    expect([content.inert, getComputedStyle(backdrop).pointerEvents]).toEqual([true, 'auto']);
    expect(document.body.style.overflow).toBe('');
    const closed = nextEvent(drawer, 'zuvDrawerDidClose');
    await close();
    await closed;
    await settled();
    expect([content.inert, getComputedStyle(backdrop).pointerEvents]).toEqual([false, 'none']);
  }
});

test('the focus returns to where the drawer was opened, unless it has moved on', async () => {
  const { drawer, content } = await mountDrawer();
  const search = inner(content, 'input');
  // In the first round the focus stays where opening leaves it, in the second it is on a button in
  // the drawer. Both must end at the search field, which can't take the focus while the content is
  // inert.
  for (const inside of [undefined, 'button']) {
    search.focus();
    await drawer.open(false);
    if (inside) inner(drawer, inside).focus();
    const closed = nextEvent(drawer, 'zuvDrawerDidClose');
    await userEvent.keyboard('{Escape}');
    await closed;
    expect(document.activeElement).toBe(search);
  }
});

// The inner container stands in the content of the outer one, so events that bubble from its
// drawer pass the outer container too, which must not react to them.
test('a container leaves the drawers of others alone', async () => {
  const { content, backdrop } = await mountDrawer();
  content.innerHTML = `
    <zuv-drawer-container><zuv-drawer></zuv-drawer><p slot="base-main-content"></p></zuv-drawer-container>`;
  await settled();
  const drawer = inner<HTMLZuvDrawerElement>(content, 'zuv-drawer');
  await drawer.open(false);
  await settled();
  expect([content.inert, inner(content, 'p').inert]).toEqual([false, true]);
  const closing = recordEvents(drawer, 'zuvDrawerWillClose');
  // Calling `click()` reaches the outer backdrop even while it lets pointers through, so this
  // shows that the container itself ignores the click.
  backdrop.click();
  await settled();
  expect(closing).toHaveLength(0);
  inner(content, 'zuv-backdrop').click();
  await settled();
  expect(closing).toHaveLength(1);
});

test('resizing the window closes a drawer over the content, unless the user is busy in it', async () => {
  const { drawer, moves } = await mountDrawer();
  await drawer.open(false);
  inner(drawer, 'input').focus();
  resizeWindow();
  // A closing drawer sends `WillClose` while the resize event is handled, so no waiting is needed
  // to see that it stays open.
  expect(moves).toEqual(['WillOpen', 'DidOpen']);
  inner(drawer, 'input').blur();
  const closed = nextEvent(drawer, 'zuvDrawerDidClose');
  resizeWindow();
  await closed;
});

// A drawer with a fixed visual state is placed anew on each resize, even when closed. It then
// reports the opposite state first: a closed one sends open, then close; an open one sends close,
// then open. The focus must not follow these events.
test("opening a phone's keyboard takes no focus from a field beside or in a drawer", async () => {
  const { drawer, moves, content } = await mountDrawer('visual-state="full-screen"');
  inner(content, 'input').focus();
  await page.viewport(390, 500);
  await settled();
  expect(moves).toEqual(['WillOpen', 'DidOpen', 'WillClose', 'DidClose']);
  expect(document.activeElement).toBe(inner(content, 'input'));
  await drawer.open(false);
  inner(drawer, 'input').focus();
  // Empties the array in place, since the listeners keep pushing to this same one.
  moves.length = 0;
  await page.viewport(390, 844);
  await settled();
  expect(moves).toEqual(['WillClose', 'DidClose', 'WillOpen', 'DidOpen']);
  expect(document.activeElement).toBe(inner(drawer, 'input'));
});

// At 390px the drawer is below the breakpoint of 600 and lies over the content; at 800px it
// changes to "push" and the content gets a margin of 300px.
test('an open drawer moves beside the content when the window has room for it', async () => {
  const { drawer, content } = await mountDrawer('push-breakpoint="600"');
  await drawer.open(false);
  inner(drawer, 'input').focus();
  await page.viewport(800, 844);
  await expect.poll(() => content.style.marginLeft).toBe('300px');
  expect([content.inert, await drawer.isDrawerOpen()]).toEqual([false, true]);
});

test('Tab wraps around only while the drawer is over the content', async () => {
  const { drawer } = await mountDrawer('visual-state="overlay" is-open', 'disable-inert');
  const [first, last] = [inner(drawer, 'input'), inner(drawer, 'button')];
  // Without these two elements the drawer leaves Tab alone. With them it wraps only in the state
  // "overlay", so after the change to "push" the same key moves on.
  await drawer.setFocusableChildElements(first, last);
  last.focus();
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement).toBe(first);
  drawer.visualState = 'push';
  await settled();
  last.focus();
  await userEvent.keyboard('{Tab}');
  expect(document.activeElement).not.toBe(first);
});

test("the page's header goes under a drawer over it, and comes back when the drawer closes or leaves", async () => {
  const { frame, drawer, content } = await mountDrawer();
  content.innerHTML = '<zuv-nav-header heading="Pay"></zuv-nav-header>';
  await settled();
  const header = inner(content, 'zuv-nav-header');
  await drawer.open(false);
  // The header is found and lowered as part of placing the drawer, so this holds as soon as `open`
  // returns.
  expect(header.style.zIndex).toBe('0');
  await drawer.close(false);
  expect(header.style.zIndex).toBe('');
  // Removed while it opens, and added again.
  await drawer.open();
  // Kept now, because a removed element no longer has a parent.
  const place = drawer.parentElement!;
  drawer.remove();
  await expect.poll(() => [header.style.zIndex, content.inert]).toEqual(['', false]);
  // On its return the drawer reports the state its move was heading for: `_isOpen` is false and
  // `isAnimating` true, they differ, so the content is told that it is open.
  place.prepend(drawer);
  await expect.poll(() => content.inert).toBe(true);
  frame.remove();
  await expect.poll(() => content.inert).toBe(false);
});
