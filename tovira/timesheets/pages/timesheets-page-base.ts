import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { FeatureFlagsService } from '@frame/feature-flags';
import { Store } from '@ngrx/store';
import { AddTimeProductsTrackingUrlParams } from '@tovira/core/state/app.actions';
import { LoadingPage } from '@tovira/time';
import { switchMap, take, zip } from 'rxjs';
import type { ProductFlags } from './timesheet-flags';

/** Reports the user's time products to analytics, and passes the page's address to its components. */
export abstract class TimesheetsPageBase extends LoadingPage {
  readonly activatedRoute = inject(ActivatedRoute);

  constructor(flags: ProductFlags) {
    super();
    const store = inject(Store);
    const service = inject(FeatureFlagsService);
    this.activatedRoute.queryParams
      .pipe(
        switchMap(() => zip([flags.vaq, flags.pta, flags.ptm].map(set => service.hasAny(set))).pipe(take(1))),
        takeUntilDestroyed(),
      )
      .subscribe(([vaq, pta, ptm]) => store.dispatch(AddTimeProductsTrackingUrlParams({ vaq, pta, ptm })));
  }
}
