import { inject, type Type } from '@angular/core';
import type { CanActivateFn } from '@angular/router';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { defaultIfEmpty, distinctUntilChanged, forkJoin, from, map, of, switchMap, tap, type Observable } from 'rxjs';

/** Lazy-loads a component, so that only users of its product load it. */
export type LoadView = () => Promise<Type<unknown>>;

/** A page's view for one product. The page shows the first view with an enabled flag. */
export interface ProductView {
  flags: readonly FeatureFlagId[];
  /** One of these flags must be enabled, too. */
  beside?: readonly FeatureFlagId[];
  load: LoadView;
}

const loaded = new Map<LoadView, Type<unknown>>();

/** Emits synchronously if the view has been loaded before. */
export function loadView(load: LoadView): Observable<Type<unknown>> {
  const view = loaded.get(load);
  return view ? of(view) : from(load()).pipe(tap(view => loaded.set(load, view)));
}

/** For guards: loads the page's views before its transition starts, because its title gets the focus then. */
export const loadViews = (...views: (LoadView | null | undefined)[]): Observable<boolean> =>
  forkJoin(views.filter(view => !!view).map(loadView)).pipe(
    map(() => true),
    defaultIfEmpty(true),
  );

/** The view for the user's product, for `pla-loaded-view`. Null if the user has none of the products. */
export function productView(views: readonly ProductView[]): Observable<LoadView | null> {
  return inject(FeatureFlagsService)
    .getEnabledFlags(views.flatMap(({ flags }) => flags))
    .pipe(
      map(enabled => {
        const hasOne = (flags: readonly FeatureFlagId[]) => flags.some(flag => enabled.includes(flag));
        return views.find(({ flags, beside }) => hasOne(flags) && (!beside || hasOne(beside)))?.load ?? null;
      }),
      distinctUntilChanged(),
    );
}

export const withProductView =
  (views: readonly ProductView[]): CanActivateFn =>
  () =>
    productView(views).pipe(switchMap(view => loadViews(view)));
