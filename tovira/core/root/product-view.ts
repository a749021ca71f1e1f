import { inject, type Type } from '@angular/core';
import type { CanActivateFn } from '@angular/router';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { distinctUntilChanged, from, map, of, switchMap, tap, type Observable } from 'rxjs';

type LoadView = () => Promise<Type<unknown>>;

/** What a page shows for one product: the first whose flags include one that is on. */
export interface ProductView {
  flags: readonly FeatureFlagId[];
  load: LoadView;
}

const loaded = new Map<LoadView, Type<unknown>>();

/** At once, when it has been loaded before. */
function viewOf({ load }: ProductView): Observable<Type<unknown>> {
  const view = loaded.get(load);
  return view ? of(view) : from(load()).pipe(tap(view => loaded.set(load, view)));
}

/**
 * The component that the user's product shows on a page, for `ngComponentOutlet`. Each lies in a file of its own, so
 * that a user loads only theirs. Null without any of the products.
 */
export function productView(views: readonly ProductView[]): Observable<Type<unknown> | null> {
  return inject(FeatureFlagsService)
    .getEnabledFlags(views.flatMap(({ flags }) => flags))
    .pipe(
      map(enabled => views.find(({ flags }) => flags.some(flag => enabled.includes(flag)))),
      distinctUntilChanged(),
      switchMap(view => (view ? viewOf(view) : of(null))),
    );
}

/** Loads the view before the page moves in: its title takes the focus then. */
export const withProductView =
  (views: readonly ProductView[]): CanActivateFn =>
  () =>
    productView(views).pipe(map(() => true));
