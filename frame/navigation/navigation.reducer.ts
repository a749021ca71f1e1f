import { NavigationReady } from '@frame/contracts/navigation.actions';
import { createFeature, createReducer, on } from '@ngrx/store';

export const navigationFeature = createFeature({
  name: 'navigation',
  reducer: createReducer(
    { isReady: false },
    on(NavigationReady, () => ({ isReady: true })),
  ),
});
