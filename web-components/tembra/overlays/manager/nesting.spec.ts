/*
 * Stacks five overlays of mixed kinds and closes them again from the top, checking after each step
 * that only the topmost can be used. `mountLevels` writes the page, with the overlays either side
 * by side or inside one another, and describes each level by its overlay, its opener and the
 * button for the next. On the way up the openers are clicked; on the way down the levels take
 * turns in how they are closed.
 */
import { inner, mount, nextEvent, settled, userEvent } from '../../testing';

/** The tag of each kind of overlay, and the events that end its opening and its closing. */
const KINDS = {
  modal: ['zuv-modal', 'zuvModalDidPresent', 'zuvModalDidDismiss'],
  dialog: ['zuv-dialog', 'zuvDialogDidPresent', 'zuvDialogDidDismiss'],
  list: ['zuv-interactive-popover', 'zuvPopoverDidPresent', 'zuvPopoverDidDismiss'],
  menu: ['zuv-menu', 'zuvMenuPresented', 'zuvMenuDismissed'],
  popover: ['zuv-popover', 'zuvPopoverDidPresent', 'zuvPopoverDidDismiss'],
};
type Kind = keyof typeof KINDS;
type Overlay = HTMLElement & { present(opener: Event | HTMLElement): Promise<unknown>; dismiss(): Promise<unknown> };

interface Level {
  kind: Kind;
  overlay: Overlay;
  opener: HTMLElement;
  /** In the overlay; opens the next one. */
  next: HTMLElement;
}

/** A page with a button that opens the first overlay; a button in each overlay opens the next one. */
async function mountLevels(kinds: Kind[], isNested: boolean): Promise<Level[]> {
  // Calls itself for the level above and puts the result inside the panel or behind the overlay.
  // With two nested kinds, overlay0 holds button1 and overlay1, which holds button2; the last
  // button opens nothing.
  const write = (at: number): string => {
    if (at === kinds.length) return '';
    const [tag] = KINDS[kinds[at]];
    const slot = kinds[at] === 'menu' ? 'slot="custom-content"' : '';
    const above = write(at + 1);
    return `
      <${tag} id="overlay${at}" aria-label="Level ${at}" content-type="custom">
        <div ${slot} style="padding: 20px"><button id="button${at + 1}">Next</button>${isNested ? above : ''}</div>
      </${tag}>
      ${isNested ? '' : above}`;
  };
  const place = await mount(`<div><button id="button0">First</button>${write(0)}</div>`);
  return kinds.map((kind, at) => {
    const overlay = inner<Overlay>(place, `#overlay${at}`);
    const opener = inner(place, `#button${at}`);
    // A popover is given the element it belongs to, the others the click event.
    opener.addEventListener('click', event => void overlay.present(kind === 'popover' ? opener : event));
    return { kind, overlay, opener, next: inner(place, `#button${at + 1}`) };
  });
}

/** Taps in the corner, outside every panel: the topmost element there gets the tap. */
async function tapBeside() {
  const corner = { x: window.innerWidth - 5, y: window.innerHeight - 5 };
  // The position counts from the corner of the clicked element, so the window's coordinates fit
  // only if that element begins at the window's top left, as a backdrop over the whole window
  // does.
  await userEvent.click(document.elementFromPoint(corner.x, corner.y)!, { position: corner });
}

/**
 * Chosen by level modulo three: from level 4 down to 0 that is tap, Escape, `dismiss`, tap,
 * Escape.
 */
const WAYS = [() => userEvent.keyboard('{Escape}'), tapBeside, ({ overlay }: Level) => overlay.dismiss()];

function isWithinReach(element: HTMLElement): boolean {
  const { x, y, width, height } = element.getBoundingClientRect();
  // The hit must be the element itself, which works for these buttons because they contain only
  // text.
  return !element.closest('[inert]') && document.elementFromPoint(x + width / 2, y + height / 2) === element;
}

const countPresented = () => document.querySelectorAll('.zuv-overlay-presented').length;

// Each kind comes once right above each other kind.
test.each<[string, Kind[]]>([
  ['beside each other', ['modal', 'dialog', 'list', 'menu', 'popover']],
  ['beside each other', ['popover', 'modal', 'list', 'popover', 'dialog']],
  ['in each other', ['dialog', 'menu', 'modal', 'menu', 'dialog']],
  ['in each other', ['dialog', 'popover', 'list', 'modal', 'popover']],
  ['in each other', ['popover', 'menu', 'list', 'dialog', 'modal']],
])('overlays written %s open above each other and close one at a time: %s', async (how, kinds) => {
  const levels = await mountLevels(kinds, how === 'in each other');
  for (const [at, { kind, overlay, opener, next }] of levels.entries()) {
    const presented = nextEvent(overlay, KINDS[kind][1]);
    await userEvent.click(opener);
    await presented;
    await settled();
    expect([kind, isWithinReach(next), countPresented()]).toEqual([kind, true, at + 1]);
    // The openers up to this level all lie below the overlay that has just opened. Tab may leave
    // its button, but must not get to any of them.
    const below = levels.slice(0, at + 1).map(level => level.opener);
    for (let step = 0; step < 3; step++) {
      await userEvent.keyboard('{Tab}');
      expect(below).not.toContain(document.activeElement);
    }
  }
  for (const [at, level] of Array.from(levels.entries()).reverse()) {
    const { kind, overlay, opener } = level;
    // Listens before closing, as the event may come before the closing call returns.
    const dismissed = nextEvent(overlay, KINDS[kind][2]);
    await WAYS[at % WAYS.length](level);
    await dismissed;
    await settled();
    // The kind stands on both sides only so that a failure names it.
    expect([kind, document.activeElement, countPresented()]).toEqual([kind, opener, at]);
    expect(isWithinReach(opener)).toBe(true);
  }
  expect([document.querySelector('[inert]'), document.body.style.overflow]).toEqual([null, '']);
});
