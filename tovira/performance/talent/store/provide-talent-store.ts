import { makeEnvironmentProviders } from '@angular/core';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { NoteEffects, TalentEffects } from './talent.effects';
import { TALENT_FEATURE, talentReducer } from './talent.reducer';

export const provideTalentStore = () =>
  makeEnvironmentProviders([
    provideState(TALENT_FEATURE, talentReducer),
    holdsUserData(TALENT_FEATURE),
    provideEffects(TalentEffects, NoteEffects),
  ]);
