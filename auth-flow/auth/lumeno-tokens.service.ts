import { Injectable, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { LumenoStorageKey, currentTenant$, type AuthTokens } from '@frame/contracts';
import { LumenoCommonHelperService } from '@shell/common/client';
import { catchError, distinctUntilChanged, filter, map, of, startWith, switchMap, type Observable } from 'rxjs';

/** The token record that the shell keeps for all web views. Only for pages inside the shell. */
@Injectable({ providedIn: 'root' })
export class LumenoTokensService {
  private readonly lumenoCommonHelperService = inject(LumenoCommonHelperService);

  /** Companies of the AuthN service have a record of their own. After a company was cleared its key still counts. */
  private readonly key$ = inject(currentTenant$).pipe(
    filter(Boolean),
    map(tenant => (tenant.authN ? LumenoStorageKey.COMMON_ZUV_AUTHN_TOKENS : LumenoStorageKey.TOV_AUTH_TOKENS)),
    startWith(LumenoStorageKey.TOV_AUTH_TOKENS),
    distinctUntilChanged(),
  );
  private readonly key = toSignal(this.key$, { requireSync: true });

  read(): Observable<Partial<AuthTokens> | null> {
    return this.lumenoCommonHelperService.getUserData(this.key());
  }

  /** The record of a user of the AuthN service, as long as the company is not known; null when it cannot be had. */
  readAuthN(): Observable<Partial<AuthTokens> | null> {
    return this.lumenoCommonHelperService
      .getUserData<Partial<AuthTokens>>(LumenoStorageKey.COMMON_ZUV_AUTHN_TOKENS)
      .pipe(catchError(() => of(null)));
  }

  /** The current record, and each new one. */
  watch(): Observable<Partial<AuthTokens> | null> {
    return this.key$.pipe(switchMap(key => this.lumenoCommonHelperService.watchUserData<Partial<AuthTokens>>(key)));
  }

  write(value: AuthTokens): void {
    this.lumenoCommonHelperService.setUserData({ key: this.key(), value });
  }
}
