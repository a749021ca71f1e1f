/*
 * Registers the talent reducer and both effect classes as environment providers, and marks the
 * feature's state, under the same key, as holding user data.
 */
import { makeEnvironmentProviders } from '@angular/core';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { NoteEffects, TalentEffects } from './talent.effects';
import { TALENT_FEATURE, talentReducer } from './talent.slice';

export const provideTalentStore = () =>
  makeEnvironmentProviders([
    provideState(TALENT_FEATURE, talentReducer),
    holdsUserData(TALENT_FEATURE),
    provideEffects(TalentEffects, NoteEffects),
  ]);
