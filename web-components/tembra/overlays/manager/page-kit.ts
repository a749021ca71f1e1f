import { keepReachable } from '../../utils';
import { getStackingLevel, getZIndex, PRESENTED } from './stacking';

/**
 * The apps' page kit has modals, alerts and toasts of its own, which know nothing of this library. Left alone, an alert
 * would open behind a `zuv-modal` where nobody can press it, and a modal of the page kit would draw the focus back out
 * of a `zuv-dialog` above it, and close with it on the same Escape.
 */
const KINDS = ['Alert', 'ActionSheet', 'Loading', 'Modal', 'Popover'];
const TAGS = 'ion-alert,ion-action-sheet,ion-loading,ion-modal,ion-popover';

interface PageKitOverlay extends HTMLElement {
  backdropDismiss?: boolean;
}

interface Stack {
  isOpen(): boolean;
  open(overlay: HTMLElement): void;
  close(overlay: HTMLElement): void;
}

/** Puts what the page kit opens above the overlays that are open by then. */
export function admitPageKitOverlays(stack: Stack): void {
  const lift = (overlay: HTMLElement) => {
    document.body.append(overlay);
    overlay.style.zIndex = getZIndex(getStackingLevel(overlay), 0);
  };
  for (const kind of KINDS) {
    document.addEventListener(`ion${kind}WillPresent`, event => {
      if (!stack.isOpen()) return;
      const overlay = event.target as HTMLElement;
      lift(overlay);
      overlay.classList.add(PRESENTED);
      stack.open(overlay);
    });
    document.addEventListener(`ion${kind}DidDismiss`, event => {
      const overlay = event.target as HTMLElement;
      overlay.classList.remove(PRESENTED);
      // The page kit gives the focus back first.
      setTimeout(() => stack.close(overlay));
    });
  }
  // A toast takes neither focus nor keys.
  document.addEventListener('ionToastWillPresent', event => {
    if (!stack.isOpen()) return;
    const toast = event.target as HTMLElement;
    lift(toast);
    toast.addEventListener('ionToastDidDismiss', keepReachable(toast), { once: true });
  });
}

/** The page kit's overlays that lie below others, and whether Escape closed them before. */
const held = new Map<PageKitOverlay, boolean | undefined>();

/** Keeps the page kit's overlays from drawing the focus and hearing Escape while something lies above them. */
export function holdPageKitOverlays(isCovered: (overlay: HTMLElement) => boolean): void {
  for (const overlay of new Set([...held.keys(), ...document.querySelectorAll<PageKitOverlay>(TAGS)])) {
    const isHeld = isCovered(overlay);
    if (isHeld === held.has(overlay)) continue;
    const heardEscape = isHeld ? overlay.backdropDismiss : held.get(overlay);
    if (heardEscape) overlay.backdropDismiss = !isHeld;
    if (isHeld) held.set(overlay, heardEscape);
    else held.delete(overlay);
    overlay.classList.toggle('ion-disable-focus-trap', isHeld);
  }
}
