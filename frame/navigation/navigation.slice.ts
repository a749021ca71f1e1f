import { NavigationReady } from '@frame/contracts/navigation.actions';
import { routerNavigatedAction } from '@ngrx/router-store';
import { createFeature, createReducer, on } from '@ngrx/store';
import type { AppRouterState } from './router-state';

interface NavigationState {
  isReady: boolean;
  /** The current route. Not named "router", because NgRx would navigate to the state under that name. */
  routerState: AppRouterState | null;
}

const initialState: NavigationState = { isReady: false, routerState: null };

export const navigationFeature = createFeature({
  name: 'navigation',
  reducer: createReducer(
    initialState,
    on(NavigationReady, state => ({ ...state, isReady: true })),
    // Created by `AppRouterStateSerializer`.
    on(routerNavigatedAction, (state, { payload }) => ({
      ...state,
      routerState: payload.routerState as object as AppRouterState,
    })),
  ),
});
