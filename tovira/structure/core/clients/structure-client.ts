import type { HttpErrorResponse, HttpResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { AuthActions, LoggerService, apiBaseUrl$ } from '@frame/contracts';
import { GatewayClient, requiredBody, requiredList, type GatewayPath, type GatewayRequest } from '@frame/http';
import { Actions, ofType } from '@ngrx/effects';
import { unlessDone } from '@tovira/core/http/record-writes';
import type { SecondTries } from '@tovira/core/http/second-tries';
import { catchError, filter, map, of, switchMap, take, takeUntil, tap, throwError, type Observable } from 'rxjs';

interface Call extends Omit<GatewayRequest, 'retry'> {
  /** Set this for a POST that changes nothing, so that it is repeated like a GET. */
  onlyReads?: boolean;
  /** The log message of a failure, if it isn't "<operation>() failed.". */
  failure?: string;
}

const isLevel = (record: object) => 'orgTypeId' in record && !('orgUnitId' in record);

/** The fields that hold a day. In all other dates, the time counts. */
const DAY_FIELD = /^(start|end|effectiveDate|positionCreationDate)$/;

/**
 * The app compares ids with those in the address, which are texts, and calculates with FTEs. The server may write either
 * as a number or a text, and a day as midnight UTC, which is the day before in America. The levels of a structure stay as
 * they are, because they are sent back.
 */
function withTypes<T>(value: T, key = ''): T {
  if (typeof value === 'number' && /(^id|Id|Number)$/.test(key)) return String(value) as T;
  if (typeof value === 'string' && /fte$/i.test(key) && value.trim()) return Number(value) as T;
  if (typeof value === 'string' && DAY_FIELD.test(key)) return value.replace(/T.*/, '') as T;
  if (Array.isArray(value)) return value.map(item => withTypes(item, key)) as T;
  const isRecord = Object.prototype.toString.call(value) === '[object Object]';
  if (!isRecord || isLevel(value as object)) return value;
  return Object.fromEntries(
    Object.entries(value as object).map(([name, inner]) => [name, withTypes(inner, name)]),
  ) as T;
}

/** The base class of the feature's API services. `operation` is "<Service>.<method>", for the log. */
export abstract class StructureClient {
  private readonly gateway = inject(GatewayClient);
  private readonly logger = inject(LoggerService);
  private readonly signedOut$ = inject(Actions).pipe(ofType(AuthActions.Logout));
  readonly baseUrl$ = inject(apiBaseUrl$).pipe(filter(Boolean));

  protected get<T>(operation: string, path: GatewayPath, call?: Call): Observable<T> {
    return this.send<T>(operation, 'GET', path, call).pipe(map(requiredBody));
  }

  /** For records that may not exist yet: without a body, this emits `missing`. */
  protected getIfAny<T extends object>(operation: string, path: GatewayPath, missing: T, call?: Call): Observable<T> {
    return this.send<T>(operation, 'GET', path, call).pipe(map(({ body }) => body || missing));
  }

  /** Without a body, the list is empty. */
  protected getList<T>(operation: string, path: GatewayPath, call?: Call): Observable<T[]> {
    return this.send<T[]>(operation, 'GET', path, call).pipe(map(requiredList));
  }

  /** One page of a list. */
  protected getPage<Row>(
    operation: string,
    path: GatewayPath,
    call?: Call,
  ): Observable<{ list: Row[]; totalCount: number }> {
    return this.send<{ list?: Row[]; totalCount?: number }>(operation, 'GET', path, call).pipe(
      map(({ body: page }) => {
        const list = page?.list ?? [];
        return { list, totalCount: page?.totalCount ?? list.length };
      }),
    );
  }

  /** Completes without a file if the user signs out: on a phone, it would open above the sign-in page. */
  protected getFile(operation: string, path: GatewayPath, call?: Call): Observable<Blob> {
    return this.get<Blob>(operation, path, { ...call, responseType: 'blob' }).pipe(takeUntil(this.signedOut$));
  }

  /** The response to a change may have no body. */
  protected post<T>(operation: string, path: GatewayPath, call?: Call): Observable<Partial<T>> {
    return this.send<T>(operation, 'POST', path, call).pipe(map(({ body }) => body ?? {}));
  }

  /**
   * Creates a record and emits its id. If the response has none, the record is looked up in the list. If that has no such
   * record either, this emits undefined: the record exists all the same, and must not be created again.
   *
   * @param create$ emits the id from the response
   */
  protected create<List, Made extends { id: string }>(
    tries: SecondTries<List>,
    input: object,
    create$: Observable<string | undefined>,
    alikeIn: (list: List) => Made[],
    list$: Observable<List>,
  ): Observable<string | undefined> {
    let isCreated = false;
    const withId$ = create$.pipe(
      map(id => {
        isCreated = true;
        if (!id) throw new Error('The response has no id.');
        return { id };
      }),
    );
    return tries.make(input, withId$, alikeIn, list$).pipe(
      map(({ id }) => id),
      catchError((error: unknown) => (isCreated ? of(undefined) : throwError(() => error))),
    );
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

  /**
   * For `orFound`: emits the result of a removal if the record can't be found any more.
   *
   * @param isIt whether the server has returned the record itself, and not another one in its place
   */
  protected ifGone<T, Found>(
    read$: Observable<Found>,
    result: T,
    isIt: (found: Found) => boolean = () => true,
  ): Observable<T | undefined> {
    return read$.pipe(
      map(found => (isIt(found) ? undefined : result)),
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
          .pipe(
            tap({ error: (error: unknown) => this.logger.warn(failure, { error, context: { baseUrl } }) }),
            map(response => response.clone({ body: withTypes(response.body) })),
          ),
      ),
    );
  }
}
