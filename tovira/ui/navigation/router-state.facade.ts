import { Injectable, inject } from '@angular/core';
import { navigationFeature } from '@frame/navigation/navigation.slice';
import type { AppRouterState } from '@frame/navigation/router-state';
import { Store, createSelector } from '@ngrx/store';

const selectField = <Field extends keyof AppRouterState>(field: Field) =>
  createSelector(navigationFeature.selectRouterState, state => state?.[field]);

/** The current route as streams. Before the first navigation there is no state, and its fields are undefined. */
@Injectable({ providedIn: 'root' })
export class RouterStateFacade {
  private readonly store = inject(Store);

  readonly state = this.store.select(navigationFeature.selectRouterState);

  // For components that don't get a route of their own, such as those around the pages.
  readonly url = this.store.select(selectField('url'));
  readonly componentTree = this.store.select(selectField('componentTree'));
  readonly queryParams = this.store.select(selectField('queryParams'));
  readonly splitViewRoute = this.store.select(selectField('splitViewRoute'));
}
