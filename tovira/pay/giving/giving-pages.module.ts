import { NgModule } from '@angular/core';
import { holdsUserData } from '@frame/state';
import { provideEffects } from '@ngrx/effects';
import { provideState } from '@ngrx/store';
import { GivingEffects } from './giving.effects';
import { givingFeature } from './giving.slice';

/** What the giving pages need to run. The pages and forms themselves load when they open. */
@NgModule({
  providers: [provideState(givingFeature), holdsUserData(givingFeature.name), provideEffects(GivingEffects)],
})
export class GivingPagesModule {}
