import { Injectable, inject } from '@angular/core';
import { OverlayController } from '@frame/ui/overlays';
import type { ActionSheetOptions } from '@ionic/core/components';
import { Store, createAction } from '@ngrx/store';

const OverlayCreated = createAction('[Shared UI] Overlay Created');

/** Creates action sheets, and dispatches an action for each. */
@Injectable({ providedIn: 'root' })
export class OverlayService extends OverlayController<ActionSheetOptions, HTMLIonActionSheetElement> {
  private readonly store = inject(Store);

  protected load = async () => new (await import('@ionic/angular/action-sheet-controller')).ActionSheetController();

  override create(options: ActionSheetOptions): Promise<HTMLIonActionSheetElement> {
    return super.create(options).finally(() => this.store.dispatch(OverlayCreated()));
  }
}
