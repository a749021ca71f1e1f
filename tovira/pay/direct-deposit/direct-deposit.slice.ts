import { createReducer } from '@ngrx/store';

export const directDepositsReducer = createReducer({});
