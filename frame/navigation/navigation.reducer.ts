import { NavigationReady } from '@frame/contracts/navigation.actions';
import { routerNavigatedAction } from '@ngrx/router-store';
import { createFeature, createReducer, on } from '@ngrx/store';
import type { AppRouterState } from './router-state';

interface NavigationState {
  isReady: boolean;
  /** Where the router has arrived. Not under the name "router": the router would follow what stands there. */
  routerState: AppRouterState | null;
}

const initialState: NavigationState = { isReady: false, routerState: null };

export const navigationFeature = createFeature({
  name: 'navigation',
  reducer: createReducer(
    initialState,
    on(NavigationReady, state => ({ ...state, isReady: true })),
    // As the app's serializer has made it.
    on(routerNavigatedAction, (state, { payload }) => ({
      ...state,
      routerState: payload.routerState as object as AppRouterState,
    })),
  ),
});
