import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { isAnythingOpen } from '@bindings/open-overlays';
import { pageWindow } from '@frame/contracts';
import { networkReturns } from '@frame/http/time-to-retry';
import { injectPage } from '@frame/navigation/inject-page';
import { auditTime, filter } from 'rxjs';

/** For a component that shows a failure: tries again as soon as the network is back. Call it in the constructor. */
export function retryWhenOnline(hasFailed: () => boolean, retry: () => void): void {
  networkReturns(inject(pageWindow))
    // Some phones send the event twice.
    .pipe(auditTime(0), filter(hasFailed), takeUntilDestroyed())
    .subscribe(retry);
}

/**
 * For a page that goes on showing its old data after a failed reload: reloads it as soon as the network is back, if the
 * user is still on the page. Call it in the constructor. It doesn't reload what an open form may be using.
 */
export function reloadWhenOnline(reload: () => void): void {
  const page = injectPage();
  retryWhenOnline(() => page.isShown() && !isAnythingOpen(), reload);
}
