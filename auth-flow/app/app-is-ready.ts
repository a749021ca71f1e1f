import { inject } from '@angular/core';
import { runningInLumeno } from '@frame/contracts';
import { Store } from '@ngrx/store';
import { authFeature } from '@session/auth';
import { tenantFeature } from '@session/tenant/tenant.slice';
import { combineLatest, distinctUntilChanged, filter, map, type Observable } from 'rxjs';

/** True once the first page can be shown: it is known who is signed in and, inside the shell, at which company. */
export function signInAppIsReady$(): Observable<boolean> {
  const store = inject(Store);
  const isInShell = inject(runningInLumeno);
  return combineLatest([
    store.select(authFeature.selectIsRestored),
    store.select(tenantFeature.selectIsValidTenantLumeno),
    store.select(tenantFeature.selectIsVelquistTenant),
  ]).pipe(
    map(([isRestored, isValidTenant, isVlqTenant]) => {
      const isCompanySettled = !isInShell || isValidTenant !== null || isVlqTenant;
      return isRestored && isCompanySettled;
    }),
    filter(Boolean),
    distinctUntilChanged(),
  );
}
