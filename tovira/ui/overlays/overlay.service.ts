import { Injectable, inject } from '@angular/core';
import { OverlayController } from '@frame/ui/overlays';
import type { ActionSheetOptions } from '@ionic/core/components';
import { Store, createAction } from '@ngrx/store';
import { findSheetAnchor, placeBeside } from './sheet-place';

const OverlayCreated = createAction('[Shared UI] Overlay Created');

/**
 * Creates action sheets, and dispatches an action for each. On wide screens, a sheet opens beside the button that was
 * pressed.
 */
@Injectable({ providedIn: 'root' })
export class OverlayService extends OverlayController<ActionSheetOptions, HTMLIonActionSheetElement> {
  private readonly store = inject(Store);

  protected load = async () => new (await import('@ionic/angular/action-sheet-controller')).ActionSheetController();

  override async create(options: ActionSheetOptions): Promise<HTMLIonActionSheetElement> {
    const anchor = findSheetAnchor();
    const beside = anchor && { animated: false, cssClass: ['beside-button', ...[options.cssClass ?? []].flat()] };
    try {
      // The same look on all phones, as for forms.
      const sheet = await super.create({ mode: 'md', ...options, ...beside });
      if (anchor) placeBeside(sheet, anchor);
      returnFocusEarly(sheet);
      ignoreSecondTap(sheet);
      return sheet;
    } finally {
      this.store.dispatch(OverlayCreated());
    }
  }
}

/**
 * Ionic returns the focus once the sheet has closed. A form that opens on the user's choice needs it earlier, because it
 * remembers which button had the focus, and returns it to that one.
 */
function returnFocusEarly(sheet: HTMLElement): void {
  let focused = document.activeElement;
  while (focused?.shadowRoot?.activeElement) focused = focused.shadowRoot.activeElement;
  sheet.addEventListener('willDismiss', () => {
    // Otherwise Ionic would keep the focus in the sheet until it has closed.
    sheet.classList.add('ion-disable-focus-trap');
    if (focused instanceof HTMLElement) focused.focus({ preventScroll: true });
  });
}

/**
 * While a sheet is closing, it stays above what opens next, and takes all taps. Otherwise the second tap of a double tap
 * would choose in the next sheet, close a question, or press a button on the page below.
 */
function ignoreSecondTap(sheet: HTMLElement): void {
  sheet.addEventListener('willDismiss', () => {
    // Ionic gives overlays a z-index from 20000 on, and lets taps through while they are closing.
    Object.assign(sheet.style, { zIndex: '50000', pointerEvents: 'auto' });
    sheet.addEventListener('click', event => event.stopImmediatePropagation(), { capture: true });
    // Otherwise the tap would take the focus.
    sheet.addEventListener('mousedown', event => event.preventDefault());
  });
}
