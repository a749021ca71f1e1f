import { inject } from '@angular/core';
import { AuthActions, ShowToastLocalized, ToastType } from '@frame/contracts';
import { injectSettle } from '@frame/state/settle';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';

export const toast = (translationKey: string, id: string) =>
  ShowToastLocalized({ id, translationKey, type: ToastType.Success });

export abstract class ScheduleEffectsBase {
  protected readonly actions = inject(Actions);
  protected readonly store = inject(Store);
  protected readonly signedOut$ = this.actions.pipe(ofType(AuthActions.Logout));
  protected readonly settle = injectSettle();
}
