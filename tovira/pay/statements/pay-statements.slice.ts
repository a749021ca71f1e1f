import { createReducer } from '@ngrx/store';

export const payStatementsReducer = createReducer({});
