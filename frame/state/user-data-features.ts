import { Injectable, inject, provideEnvironmentInitializer, type EnvironmentProviders } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import type { Action, ActionReducer } from '@ngrx/store';

/** The store's features with data of the signed-in user. */
@Injectable({ providedIn: 'root' })
export class UserDataFeatures {
  readonly names = new Set<string>();
}

/** Provide it next to `provideState`: the feature is reset when the user signs out. */
export function holdsUserData(...featureNames: string[]): EnvironmentProviders {
  return provideEnvironmentInitializer(() => {
    const features = inject(UserDataFeatures);
    featureNames.forEach(name => features.names.add(name));
  });
}

/** Resets the features with the user's data on a sign-out. */
export const signOutMetaReducer =
  (features: UserDataFeatures) =>
  <S>(reducer: ActionReducer<S>): ActionReducer<S> =>
  (state: S | undefined, action: Action) => {
    if (action.type !== AuthActions.Logout.type || !state) return reducer(state, action);
    const kept = Object.entries(state).filter(([name]) => !features.names.has(name));
    return reducer(Object.fromEntries(kept) as S, action);
  };
