/*
 * On each navigation to the page, asks for the flags of the three time products and dispatches the
 * answers to the store as tracking parameters.
 */
import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { navigatedToPage } from '@frame/navigation';
import { Actions } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { TIME_PRODUCT_FLAGS } from '@tovira/core/root/time-products';
import { AddTimeProductsTrackingUrlParams } from '@tovira/core/state/app.actions';
import { LoadingPage } from '@tovira/time';
import { switchMap, take, zip } from 'rxjs';

/** Reports the user's time products to analytics, also after each change of the page's address. */
export abstract class TimesheetsPageBase extends LoadingPage {
  constructor(pageId: 'EmployeeTimesheetsPage' | 'TeamTimesheetsPage') {
    super();
    const { VAQ, PTA, PTM } = TIME_PRODUCT_FLAGS[pageId];
    const store = inject(Store);
    const service = inject(FeatureFlagsService);
    // `zip` waits until all three checks have answered, and `take(1)` ends them after that first
    // set, so later flag changes dispatch nothing. The array's order must match the names
    // destructured in `subscribe`. `takeUntilDestroyed()` has no argument and so must run in the
    // constructor.
    inject(Actions)
      .pipe(
        navigatedToPage(pageId),
        switchMap(() => zip([VAQ, PTA, PTM].map(flags => service.hasAny(flags))).pipe(take(1))),
        takeUntilDestroyed(),
      )
      .subscribe(([vaq, pta, ptm]) => store.dispatch(AddTimeProductsTrackingUrlParams({ vaq, pta, ptm })));
  }
}
