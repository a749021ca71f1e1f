import { createReducer } from '@ngrx/store';

export const thirdPartyPaysReducer = createReducer({});
