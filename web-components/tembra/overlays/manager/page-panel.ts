import { makeOthersInert } from '../../utils';
import { DeclaredPlace } from './declared-place';
import { closeLayer, type FocusOptions, moveFocusInto, returnFocus } from './layers';

/**
 * The lifecycle that the dialog and the modal share: they move to the end of the page, take the focus, make the rest of
 * the page inert, and undo all of it when they close.
 */
export class PagePanel {
  private readonly place: DeclaredPlace;
  private revertInert?: () => void;
  /** The panel fades out. */
  private isClosing = false;

  /** @param dismiss called when the page that declared the overlay goes away under it */
  constructor(
    private readonly host: HTMLElement,
    private readonly hiddenClass: string,
    private readonly dismiss: () => Promise<unknown>,
  ) {
    this.place = new DeclaredPlace(host, () => void dismiss());
    host.addEventListener('click', event => this.refuseSecondTap(event), { capture: true });
  }

  /** Ignores the second tap of a double tap: the first one has already closed the panel. */
  private refuseSecondTap(event: MouseEvent): void {
    // Clicks made in code belong to the first tap: a button sends the form around it with one.
    if (!this.isClosing || !event.isTrusted) return;
    event.preventDefault();
    event.stopPropagation();
  }

  willPresent(panel: HTMLElement, focus: FocusOptions, leavesPlace: boolean, opener?: EventTarget | null): void {
    this.isClosing = false;
    if (leavesPlace) this.place.leave(opener);
    else this.place.stay(opener);
    // The next render does the same, but until then the panel isn't displayed and can't take the focus.
    this.host.classList.remove(this.hiddenClass);
    moveFocusInto(this.host, panel, focus);
  }

  didPresent(panel: HTMLElement, takesPage: boolean): void {
    if (takesPage) this.revertInert = makeOthersInert(this.host);
    // Inside a transformed box, `position: fixed` would be relative to that box.
    panel.style.transform = 'none';
  }

  willDismiss(focusTarget?: unknown): void {
    this.isClosing = true;
    this.freePage();
    returnFocus(this.host, focusTarget);
  }

  didDismiss(): void {
    this.isClosing = false;
    this.host.classList.add(this.hiddenClass);
    this.place.comeBack();
  }

  /** For `disconnectedCallback`: cleans up if the overlay is removed from the page while it is shown. */
  disconnected(isPresented: () => boolean): void {
    // Moving the element within the document disconnects it for a moment, too.
    queueMicrotask(() => {
      if (this.host.isConnected || !isPresented()) return;
      this.freePage();
      closeLayer(this.host);
      this.place.comeBack();
      void this.dismiss();
    });
  }

  private freePage(): void {
    this.revertInert?.();
    this.revertInert = undefined;
  }
}

interface FocusTrap {
  trapFocus: boolean;
  firstElementId?: string;
  lastElementId?: string;
  firstChildElement?: HTMLElement;
  lastChildElement?: HTMLElement;
}

/** Whether the focus must stay in the overlay, which is also the case if the page sets its first or last element. */
export function hasFocusTrap(overlay: FocusTrap): boolean {
  const { trapFocus, firstElementId, lastElementId, firstChildElement, lastChildElement } = overlay;
  return trapFocus || !!(firstElementId || lastElementId || firstChildElement || lastChildElement);
}
