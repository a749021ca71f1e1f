/*
 * Registers the search state together with the effects that feed it, and passes the feature's own
 * name to holdsUserData, so the two can't drift apart.
 */
import { makeEnvironmentProviders } from '@angular/core';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { ContentSearchEffects } from './content-search.effects';
import { contentSearchFeature } from './content-search.slice';

export const provideContentSearch = () =>
  makeEnvironmentProviders([
    provideState(contentSearchFeature),
    holdsUserData(contentSearchFeature.name),
    provideEffects(ContentSearchEffects),
  ]);
