import { Injectable, inject } from '@angular/core';
import type { AppRouterState } from '@frame/navigation/router-state';
import { Store, createFeatureSelector, createSelector } from '@ngrx/store';

const selectState = createSelector(
  createFeatureSelector<{ state: AppRouterState } | undefined>('router'),
  router => router?.state,
);
const selectField = <Field extends keyof AppRouterState>(field: Field) =>
  createSelector(selectState, state => state?.[field]);

/** The current route as streams. Their values are undefined until the first navigation. */
@Injectable({ providedIn: 'root' })
export class RouterStateFacade {
  private readonly store = inject(Store);

  readonly state = this.store.select(selectState);
  readonly url = this.store.select(selectField('url'));
  readonly componentTree = this.store.select(selectField('componentTree'));
  readonly queryParams = this.store.select(selectField('queryParams'));
  readonly splitViewRoute = this.store.select(selectField('splitViewRoute'));
}
