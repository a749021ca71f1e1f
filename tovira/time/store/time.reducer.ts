/*
 * Builds the reducer map of the feature `time` from one combined reducer per product and the
 * shared slice.
 */
import { combineReducers, type ActionReducerMap } from '@ngrx/store';
import { coreTimeOffReducer } from '../time-off/core/core-time-off.slice';
import { ptaReducers } from './pta.reducers';
import { ptmReducers } from './ptm.reducers';
import { sharedReducer } from './shared.slice';
import { vaqReducers } from './vaq.reducers';

const reducers = {
  core: combineReducers({ timeOff: coreTimeOffReducer }),
  pta: combineReducers(ptaReducers),
  ptm: combineReducers(ptmReducers),
  vaq: combineReducers(vaqReducers),
  shared: sharedReducer,
};

/**
 * Derived from the reducers, so a slice added above reaches the types of the selectors without a
 * second declaration.
 */
export type TimeState = { [Product in keyof typeof reducers]: ReturnType<(typeof reducers)[Product]> };

export const timeReducers: ActionReducerMap<TimeState> = reducers;
