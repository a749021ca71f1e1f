import { ScreenBreakpoint } from '@bindings/breakpoints';

const CONTROLS = 'button, a, [role=button], [role=combobox], zuv-button, zuv-list-item';
/** The smallest distance between a sheet and the window's edges, in px. */
const EDGE = 16;
const GAP = 4;
const MIN_WIDTH = 280;
const MAX_WIDTH = 600;

/** What the user pressed last, outside sheets. */
let pressed: Element | null = null;

// A button has the focus only in some browsers when it is tapped, and callers don't pass on the event.
for (const name of ['pointerdown', 'keydown']) {
  document.addEventListener(
    name,
    ({ target }) => {
      if (target instanceof Element && !target.closest('ion-action-sheet'))
        pressed = target.closest(CONTROLS) ?? target;
    },
    { capture: true, passive: true },
  );
}

/** The button beside which a sheet should open; undefined if it should rise from the bottom of the screen. */
export function findSheetAnchor(): Element | undefined {
  const isVisible = !!pressed?.getClientRects().length;
  return pressed && isVisible && innerWidth >= ScreenBreakpoint.S ? pressed : undefined;
}

/** Places an open sheet below the button, or above it if there is more room, and keeps it there. */
export function placeBeside(sheet: HTMLElement, anchor: Element): void {
  const place = () => {
    const wrapper = sheet.querySelector<HTMLElement>('.action-sheet-wrapper');
    if (!wrapper || !anchor.isConnected) return;
    const button = anchor.getBoundingClientRect();
    const width = Math.min(Math.max(button.width, MIN_WIDTH), MAX_WIDTH);
    const left = Math.max(EDGE, Math.min(button.left, innerWidth - width - EDGE));
    Object.assign(wrapper.style, { inset: `0 auto auto ${left}px`, width: `${width}px`, margin: '0' });
    const height = wrapper.offsetHeight;
    const below = button.bottom + GAP;
    const above = button.top - GAP - height;
    const fitsBelow = below + height + EDGE <= innerHeight;
    const top = fitsBelow ? below : above >= EDGE ? above : Math.max(EDGE, innerHeight - EDGE - height);
    wrapper.style.top = `${top}px`;
  };
  const showing = new AbortController();
  sheet.addEventListener('ionActionSheetWillPresent', () => {
    // Ionic displays the sheet only after this event, but it must be displayed to be measured.
    sheet.classList.remove('overlay-hidden');
    place();
    addEventListener('resize', place, { signal: showing.signal });
  });
  sheet.addEventListener('ionActionSheetDidDismiss', () => showing.abort());
}
