import { combineReducers, createReducer } from '@ngrx/store';

export const taxFormsReducer = combineReducers({
  yearEndTaxForms: createReducer({}),
  withholdingForms: createReducer({}),
});
