import { inject } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { Store } from '@ngrx/store';
import { IonActivatedRouteService, type PageOutlet } from '@tovira/core/root/ion-activated-route.service';
import { AddTimeProductsTrackingUrlParams } from '@tovira/core/state/app.actions';
import { LoadingPage } from '@tovira/time';
import { switchMap, take, zip } from 'rxjs';
import type { ProductFlags } from './timesheet-flags';

/** Tells the analytics service which time products the user has, and the parts of the page its address. */
export abstract class TimesheetsPageBase extends LoadingPage {
  readonly activatedRoute;

  constructor(flags: ProductFlags, outlet?: PageOutlet | null) {
    super();
    const store = inject(Store);
    const service = inject(FeatureFlagsService);
    const activatedRoute$ = inject(IonActivatedRouteService).getActivatedRoute(this, outlet);
    this.activatedRoute = toSignal(activatedRoute$);
    activatedRoute$
      .pipe(
        switchMap(({ queryParams }) => queryParams),
        switchMap(() => zip([flags.vaq, flags.pta, flags.ptm].map(set => service.hasAny(set))).pipe(take(1))),
        takeUntilDestroyed(),
      )
      .subscribe(([vaq, pta, ptm]) => store.dispatch(AddTimeProductsTrackingUrlParams({ vaq, pta, ptm })));
  }
}
