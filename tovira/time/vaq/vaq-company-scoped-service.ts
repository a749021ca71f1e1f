import { inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { AuthActions } from '@frame/contracts';
import type { GatewayPath, GatewayRequest } from '@frame/http';
import { Actions, ofType } from '@ngrx/effects';
import { map, switchMap } from 'rxjs';
import { VaqApiServiceBase, type VaqGatewayAndHeaders } from './vaq-api-service-base';

/**
 * The base class of clients for the clock and the timesheets, which keep using the company of their first request until
 * the user signs out.
 */
export abstract class VaqCompanyScopedService extends VaqApiServiceBase {
  private first?: VaqGatewayAndHeaders;
  private readonly requestUrlAndCoid$ = this.mobileGatewayAndHeaders('ta').pipe(
    map(current => (this.first ??= current)),
  );

  constructor() {
    super();
    inject(Actions)
      .pipe(ofType(AuthActions.Logout), takeUntilDestroyed())
      .subscribe(() => (this.first = undefined));
  }

  protected getOfCompany<T>(path: GatewayPath, query?: GatewayRequest['query']) {
    return this.requestUrlAndCoid$.pipe(
      switchMap(({ headers }) => this.get<T>('ta', path, { query, headers, retry: false })),
    );
  }
}
