/*
 * Registers the feature's state and effects as environment providers, for the app or for a test.
 */
import { makeEnvironmentProviders } from '@angular/core';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { importPositionsFeature } from './import-positions.slice';
import { allPositionsFeature } from './position-lists.slice';
import { REQUESTS_FEATURE } from './request-slice';
import { requestEffects, requestsReducer } from './requests.slice';
import * as structureEffects from './structure.effects';
import { treeFeature } from './tree.slice';

/**
 * A slice added here has to be named to `holdsUserData` as well, as the present four are. Each
 * export of the structure effects module is registered, so it should export nothing but effects.
 */
export const provideStructureStore = () =>
  makeEnvironmentProviders([
    provideState(REQUESTS_FEATURE, requestsReducer),
    provideState(allPositionsFeature),
    provideState(importPositionsFeature),
    provideState(treeFeature),
    holdsUserData(REQUESTS_FEATURE, allPositionsFeature.name, importPositionsFeature.name, treeFeature.name),
    provideEffects(requestEffects, ...Object.values(structureEffects)),
  ]);
