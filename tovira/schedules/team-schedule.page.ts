/*
 * Shows whichever of the team schedule's views `productView` yields and keeps the store's time
 * product flags in step with the enabled features. On construction it announces the page to the
 * store, then reduces the feature flags listed for this page to two booleans, `pta` and `vaq`, and
 * dispatches them while the page lives. Each change of the `timeProduct` query parameter
 * subscribes to the flags anew, so an unchanged pair is dispatched again as well.
 */
import { Component, inject } from '@angular/core';
import { takeUntilDestroyed, toObservable, toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { injectQuery } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { LoadedViewComponent } from '@tovira/core/root/loaded-view.component';
import { productView } from '@tovira/core/root/product-view';
import { TIME_PRODUCT_FLAGS, timeProductsOf } from '@tovira/core/root/time-products';
import { SetTimeProductFlags } from '@tovira/core/state/app.actions';
import { LoadingPage, PageLoads } from '@tovira/time';
import { TeamSchedulePageInit } from '@tovira/time/vaq';
import { distinctUntilChanged, map, switchMap } from 'rxjs';
import { teamScheduleViews } from './schedule-views';

/** The schedule of a manager's team. */
@Component({
  selector: 'pla-team-schedule-page',
  imports: [LoadedViewComponent],
  providers: [PageLoads],
  template: '<pla-loaded-view [load]="view()" />',
})
export class TeamSchedulePage extends LoadingPage {
  protected readonly view = toSignal(productView(teamScheduleViews));

  constructor() {
    super();
    const store = inject(Store);
    store.dispatch(TeamSchedulePageInit({ params: null }));
    const flags = TIME_PRODUCT_FLAGS.TeamSchedulePage;
    // `map` builds a new object each time, so the pairs are compared by their values. The
    // comparison starts afresh with each subscription that `switchMap` makes below.
    const products$ = inject(FeatureFlagsService)
      .getEnabledFlags(Object.values(flags).flat())
      .pipe(
        map(enabled => timeProductsOf(flags, enabled)),
        map(products => ({ pta: products.includes('PTA'), vaq: products.includes('VAQ') })),
        distinctUntilChanged((before, now) => before.pta === now.pta && before.vaq === now.vaq),
      );
    // The flags are written into the address, which loses them when the page is opened again from a menu.
    toObservable(injectQuery('timeProduct'))
      .pipe(
        switchMap(() => products$),
        takeUntilDestroyed(),
      )
      .subscribe(products => store.dispatch(SetTimeProductFlags(products)));
  }
}
