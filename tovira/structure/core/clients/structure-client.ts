import type { HttpErrorResponse, HttpResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { LoggerService, apiBaseUrl$ } from '@frame/contracts';
import { GatewayClient, type GatewayPath, type GatewayRequest } from '@frame/http';
import { unlessDone } from '@tovira/core/http/record-writes';
import { catchError, filter, map, of, switchMap, take, tap, throwError, type Observable } from 'rxjs';

interface Call extends Omit<GatewayRequest, 'retry'> {
  /** Set this for a POST that changes nothing, so that it is repeated like a GET. */
  onlyReads?: boolean;
  /** The log message of a failure, if it isn't "<operation>() failed.". */
  failure?: string;
}

/** The base class of the feature's API services. `operation` is "<Service>.<method>", for the log. */
export abstract class StructureClient {
  private readonly gateway = inject(GatewayClient);
  private readonly logger = inject(LoggerService);
  readonly baseUrl$ = inject(apiBaseUrl$).pipe(filter(Boolean));

  protected get<T>(operation: string, path: GatewayPath, call?: Call): Observable<T> {
    return this.send<T>(operation, 'GET', path, call).pipe(map(({ body }) => body as T));
  }

  protected getFile(operation: string, path: GatewayPath, call?: Call): Observable<Blob> {
    return this.get(operation, path, { ...call, responseType: 'blob' });
  }

  protected post<T>(operation: string, path: GatewayPath, call?: Call): Observable<T> {
    return this.send<T>(operation, 'POST', path, call).pipe(map(({ body }) => body as T));
  }

  /** Emits null, which means "not done", if the status is not 200. */
  protected postFor200<T>(operation: string, path: GatewayPath, call?: Call): Observable<T | null> {
    return this.send<T>(operation, 'POST', path, call).pipe(map(({ status, body }) => (status === 200 ? body : null)));
  }

  /**
   * `unlessDone` for changes whose response is needed: if the change fails, but the server has its result, this emits what
   * `find$` makes of it. `find$` emits undefined if the change hasn't been made.
   */
  protected orFound<T>(change$: Observable<T>, find$: Observable<T | undefined>): Observable<T> {
    let found: T | undefined;
    return unlessDone(change$, find$.pipe(map(result => (found = result) !== undefined))).pipe(
      map(answer => (answer === undefined ? found! : answer)),
    );
  }

  /** For `orFound`: emits the result of a removal if the record can't be found any more. */
  protected ifGone<T>(read$: Observable<unknown>, result: T): Observable<T | undefined> {
    return read$.pipe(
      map(() => undefined),
      catchError((error: HttpErrorResponse) => (error.status === 404 ? of(result) : throwError(() => error))),
    );
  }

  protected send<T>(
    operation: string,
    method: 'GET' | 'POST',
    path: GatewayPath,
    { onlyReads = method === 'GET', failure = `${operation}() failed.`, ...request }: Call = {},
  ): Observable<HttpResponse<T>> {
    const sendsJson = method === 'POST' && !(request.body instanceof FormData);
    const onRetry = (error: unknown) => this.logger.info(`${operation}(): Retrying request.`, { error });
    return this.baseUrl$.pipe(
      take(1),
      switchMap(baseUrl =>
        this.gateway
          .request<T>(method, path, {
            ...request,
            headers: sendsJson ? { 'Content-Type': 'application/json' } : undefined,
            retry: onlyReads && { onRetry },
          })
          .pipe(tap({ error: (error: unknown) => this.logger.warn(failure, { error, context: { baseUrl } }) })),
      ),
    );
  }
}
