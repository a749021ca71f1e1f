import { makeEnvironmentProviders, type EnvironmentProviders } from '@angular/core';
import { holdsUserData, persist } from '@frame/state';
import { provideState } from '@ngrx/store';
import { timeReducers } from './time.reducer';

/** The store feature `time` with the slices of all time products. Can be provided again without losing the state. */
export function provideTimeStore(): EnvironmentProviders {
  return makeEnvironmentProviders([
    provideState('time', timeReducers),
    holdsUserData('time'),
    persist({
      persist: [
        'time.shared.timeProducts.lastSelectedProduct',
        'time.pta.timesheets.teamTimesheets.currentFilters.teamName',
        'time.vaq.componentCompanies.currentTaCompanyId',
        'time.vaq.componentCompanies.currentToaCompanyId',
        'time.vaq.toa.teamRequests.filter',
      ],
    }),
  ]);
}
