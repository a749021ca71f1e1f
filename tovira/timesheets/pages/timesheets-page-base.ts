import { inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { Store } from '@ngrx/store';
import { IonActivatedRouteService, type PageOutlet } from '@tovira/core/root/ion-activated-route.service';
import { AddTimeProductsTrackingUrlParams } from '@tovira/core/state/app.actions';
import { LoadingPage } from '@tovira/time';
import { switchMap, take, zip } from 'rxjs';

export type ProductFlags = Record<'pta' | 'ptm' | 'vaq', FeatureFlagId[]>;

/** Chooses the time product whose timesheets a page shows, and tells the analytics service which the user has. */
export abstract class TimesheetsPageBase extends LoadingPage {
  protected readonly activatedRoute;
  /** The time-and-attendance product stands alone: with it the page shows no other. */
  protected readonly showsPta;

  constructor(
    protected readonly flags: ProductFlags,
    outlet?: PageOutlet | null,
  ) {
    super();
    const store = inject(Store);
    const service = inject(FeatureFlagsService);
    const activatedRoute$ = inject(IonActivatedRouteService).getActivatedRoute(this, outlet);
    this.activatedRoute = toSignal(activatedRoute$);
    this.showsPta = toSignal(service.hasAny(flags.pta));
    activatedRoute$
      .pipe(
        switchMap(({ queryParams }) => queryParams),
        switchMap(() => zip([flags.vaq, flags.pta, flags.ptm].map(set => service.hasAny(set))).pipe(take(1))),
        takeUntilDestroyed(),
      )
      .subscribe(([vaq, pta, ptm]) => store.dispatch(AddTimeProductsTrackingUrlParams({ vaq, pta, ptm })));
  }
}
