import { Injectable, InjectionToken, inject } from '@angular/core';
import { Store, createSelector } from '@ngrx/store';
import type { Observable } from 'rxjs';
import { PresentOfflinePunchModal, selectCanPunchOffline } from './offline-punch.slice';

export const PZR_OFFLINE_PUNCH = 'PZR_OFFLINE_PUNCH';

/** The injection token of a stream that says whether the app has no network. */
export const isAppOffline$ = new InjectionToken<Observable<boolean>>('isAppOffline$');

const selectProviderIds = createSelector(selectCanPunchOffline, (canPunch): string[] =>
  canPunch ? [PZR_OFFLINE_PUNCH] : [],
);

/** Which of the user's products accept punches without a network. */
@Injectable({ providedIn: 'root' })
export class OfflinePunchService {
  private readonly store = inject(Store);

  readonly providerIds$ = this.store.select(selectProviderIds);

  presentOfflinePunchModal(providerId: string): void {
    if (providerId === PZR_OFFLINE_PUNCH) this.store.dispatch(PresentOfflinePunchModal());
  }
}
