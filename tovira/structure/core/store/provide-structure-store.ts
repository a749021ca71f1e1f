import { makeEnvironmentProviders } from '@angular/core';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { importPositionsFeature } from './import-positions.slice';
import { allPositionsFeature, nodePositionsFeature } from './position-lists.slice';
import * as positionsEffects from './positions.effects';
import { REQUESTS_FEATURE } from './request-slice';
import { requestEffects, requestsReducer } from './requests.slice';
import * as structureEffects from './structure.effects';
import * as treeEffects from './tree.effects';
import { treeFeature } from './tree.slice';

export const provideStructureStore = () =>
  makeEnvironmentProviders([
    provideState(REQUESTS_FEATURE, requestsReducer),
    provideState(allPositionsFeature),
    provideState(nodePositionsFeature),
    provideState(importPositionsFeature),
    provideState(treeFeature),
    holdsUserData(
      REQUESTS_FEATURE,
      allPositionsFeature.name,
      nodePositionsFeature.name,
      importPositionsFeature.name,
      treeFeature.name,
    ),
    provideEffects(
      requestEffects,
      ...Object.values(structureEffects),
      ...Object.values(treeEffects),
      ...Object.values(positionsEffects),
    ),
  ]);
