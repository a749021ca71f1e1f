/*
 * Builds a GET function that writes its retries and its final failure to the log.
 * `injectLoggedRead` takes its services at once and so needs an injection context, while the
 * function it returns can be called later and anywhere.
 */
import type { HttpErrorResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { GatewayClient, toProblemDetail, type GatewayAddress, type GatewayPath } from '@frame/http';
import { PLEmployeeService } from '@tovira/core/people';
import { catchError, switchMap, throwError, type Observable } from 'rxjs';

/**
 * For the area's clients: a GET that logs its retries and its final failure, and fails with the server's problem
 * document.
 */
export function injectLoggedRead(log: { retry: string; failure: string }) {
  const [gateway, logger, employees] = [inject(GatewayClient), inject(LoggerService), inject(PLEmployeeService)];
  // Spread after the caller's `address` below, so it replaces a `retry` given there.
  const retry = { onRetry: (error: unknown) => logger.info(log.retry, { error }) };
  return <T>(path: GatewayPath, address?: GatewayAddress): Observable<T> =>
    employees.withMobileGateway(
      switchMap(gatewayUrl =>
        gateway.get<T>(path, { ...address, retry }).pipe(
          catchError((error: HttpErrorResponse) => {
            logger.warn(log.failure, { error, context: { gatewayUrl } });
            // An error that holds no problem document is passed on as it came.
            return throwError(() => toProblemDetail(error) ?? error);
          }),
        ),
      ),
    );
}
