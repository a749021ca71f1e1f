import { createReducer } from '@ngrx/store';

/** `time.vaq.toa` */
export interface VaqToaState {
  teamRequests: { filter: object };
}

export const vaqToaReducer = createReducer<VaqToaState>({ teamRequests: { filter: {} } });

/** `time.vaq.companyDisplayPreferences` */
export type VaqCompanyDisplayPreferencesState = object;

export const vaqCompanyDisplayPreferencesReducer = createReducer<VaqCompanyDisplayPreferencesState>({});
