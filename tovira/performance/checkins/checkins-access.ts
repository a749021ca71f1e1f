import { DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { NavigationDataService } from '@frame/navigation';
import { NEVER, defer, map, shareReplay, switchMap, type Observable } from 'rxjs';
import { CHECK_IN_PERMISSION, PerformancePermissionService, PerformanceUserService } from '../core';

/**
 * For a page's fields: the signed-in user's performance id. Sends a user without the right to check-ins to the page
 * that says so, and then emits nothing. After a failure, the next subscriber sends the request again.
 */
export function injectCheckinsUserId(): Observable<string> {
  const userService = inject(PerformanceUserService);
  const performancePermissionService = inject(PerformancePermissionService);
  const nav = inject(NavigationDataService);
  return defer(() => performancePermissionService.currentUserHasPermission(CHECK_IN_PERMISSION)).pipe(
    takeUntilDestroyed(inject(DestroyRef)),
    switchMap(isAllowed => {
      if (isAllowed) return userService.getCurrentUser();
      nav.forward('CheckinsNoAccessPage', { replaceUrl: true });
      return NEVER;
    }),
    map(({ id }) => id),
    shareReplay(1),
  );
}
