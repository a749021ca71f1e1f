import { DOCUMENT, Injectable, inject } from '@angular/core';
import { firstValueFrom, timer } from 'rxjs';

/** Those of the elements lie behind the page kit's in the document, and over them on screen. */
const OPEN_OVERLAYS = [
  ':is(ion-modal, ion-popover, ion-action-sheet, ion-alert:not(.logout-alert)):not(.overlay-hidden)',
  'zuv-modal:not(.zuv-modal-hidden)',
  'zuv-dialog:not(.zuv-dialog-hidden)',
].join();

/** How long an overlay may take to close; the shell waits longer for its page. */
const CLOSING_TIME = 1000;
const POLL_INTERVAL = 50;

/** Forms and menus that lie over the page, as the way back finds them. */
@Injectable({ providedIn: 'root' })
export class PageOverlays {
  private readonly document = inject(DOCUMENT);

  /** @returns whether there was one */
  closeTop(): boolean {
    const top = this.open().at(-1);
    if (top) this.close(top);
    return !!top;
  }

  /** @returns false when one stays: the user wants to finish it, or is asked whether to drop it */
  async closeAll(): Promise<boolean> {
    for (let open = this.open(); open.length; open = this.open()) {
      this.close(open.at(-1)!);
      for (let waited = 0; waited < CLOSING_TIME && this.open().length === open.length; waited += POLL_INTERVAL)
        await firstValueFrom(timer(POLL_INTERVAL));
      if (this.open().length >= open.length) return false;
    }
    return true;
  }

  /** The top one last. */
  open(): HTMLIonModalElement[] {
    const overlays = this.document.querySelectorAll<HTMLIonModalElement>(OPEN_OVERLAYS);
    // Ionic takes the taps from an overlay that is closing: a page may well go back as its last question closes.
    return [...overlays].filter(({ style }) => style.pointerEvents !== 'none');
  }

  /**
   * One that insists on an answer stays. A form may ask before it drops what was typed, so its own button is pressed:
   * the one in the header, or marked with "data-closes". A form under its preview is inert.
   */
  private close(overlay: HTMLIonModalElement): void {
    const ownButton = Array.from(
      overlay.querySelectorAll<HTMLElement>(
        '[data-closes], ion-header ion-buttons[slot=start] :is(ion-button, button)',
      ),
    ).find(button => !button.closest('[inert]'));
    if (ownButton) ownButton.click();
    else if (overlay.backdropDismiss) void overlay.dismiss(undefined, 'backdrop');
  }
}
