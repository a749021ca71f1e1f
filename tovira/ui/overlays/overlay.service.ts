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
      return sheet;
    } finally {
      this.store.dispatch(OverlayCreated());
    }
  }
}
