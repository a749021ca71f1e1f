import { createReducer } from '@ngrx/store';

export const retirementReducer = createReducer({});
