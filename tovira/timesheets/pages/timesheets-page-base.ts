import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { navigatedToPage, type PageId } from '@frame/navigation';
import { Actions } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { AddTimeProductsTrackingUrlParams } from '@tovira/core/state/app.actions';
import { LoadingPage } from '@tovira/time';
import { switchMap, take, zip } from 'rxjs';
import type { ProductFlags } from './timesheet-flags';

/** Reports the user's time products to analytics, also after each change of the page's address. */
export abstract class TimesheetsPageBase extends LoadingPage {
  constructor(pageId: PageId, flags: ProductFlags) {
    super();
    const store = inject(Store);
    const service = inject(FeatureFlagsService);
    inject(Actions)
      .pipe(
        navigatedToPage(pageId),
        switchMap(() => zip([flags.vaq, flags.pta, flags.ptm].map(set => service.hasAny(set))).pipe(take(1))),
        takeUntilDestroyed(),
      )
      .subscribe(([vaq, pta, ptm]) => store.dispatch(AddTimeProductsTrackingUrlParams({ vaq, pta, ptm })));
  }
}
