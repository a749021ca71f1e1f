import { inject, type Type } from '@angular/core';
import type { CanActivateFn } from '@angular/router';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { defaultIfEmpty, distinctUntilChanged, forkJoin, from, map, of, switchMap, tap, type Observable } from 'rxjs';

/** Imports a component that lies in a file of its own, so that only its users load it. */
export type LoadView = () => Promise<Type<unknown>>;

/** What a page shows for one product: the first whose flags include one that is on. */
export interface ProductView {
  flags: readonly FeatureFlagId[];
  /** With one of these on as well. */
  beside?: readonly FeatureFlagId[];
  load: LoadView;
}

const loaded = new Map<LoadView, Type<unknown>>();

/** At once, when it has been loaded before. */
export function loadView(load: LoadView): Observable<Type<unknown>> {
  const view = loaded.get(load);
  return view ? of(view) : from(load()).pipe(tap(view => loaded.set(load, view)));
}

/** For a guard: loads what the page will show before it moves in, as its title takes the focus then. */
export const loadViews = (...views: (LoadView | null | undefined)[]): Observable<boolean> =>
  forkJoin(views.filter(view => !!view).map(loadView)).pipe(
    map(() => true),
    defaultIfEmpty(true),
  );

/** The view of the user's product, for `pla-loaded-view`. Null without any of the products. */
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
