import { keepReachable } from '../../utils';
import { getStackingLevel, getZIndex, PRESENTED } from './stacking';

/**
 * Ionic has modals, alerts and toasts of its own, which know nothing of this library. Left alone, an alert would open
 * behind a `zuv-modal` where nobody can press it, and an Ionic modal would take the focus back out of a `zuv-dialog`
 * above it.
 */
const KINDS = ['Alert', 'ActionSheet', 'Loading', 'Modal', 'Popover'];
const TAGS = 'ion-alert,ion-action-sheet,ion-loading,ion-modal,ion-popover';

interface Stack {
  isOpen(): boolean;
  open(overlay: HTMLElement): void;
  close(overlay: HTMLElement): void;
}

/** Puts each overlay that Ionic opens above those that are already open. */
export function admitIonicOverlays(stack: Stack): void {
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
      // Ionic gives the focus back first.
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

/** Ionic's overlays that are covered by others. */
const held = new Set<HTMLElement>();

/** Keeps Ionic's overlays from taking the focus while another overlay covers them. */
export function holdIonicOverlays(isCovered: (overlay: HTMLElement) => boolean): void {
  for (const overlay of new Set([...held, ...document.querySelectorAll<HTMLElement>(TAGS)])) {
    const isHeld = isCovered(overlay);
    if (isHeld === held.has(overlay)) continue;
    if (isHeld) held.add(overlay);
    else held.delete(overlay);
    overlay.classList.toggle('ion-disable-focus-trap', isHeld);
  }
}
