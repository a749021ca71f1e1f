/*
 * Turns calls from the apps into event-bus requests, and the shell's answers into values or
 * errors. Stored values travel as JSON in base64, so writes encode before sending and reads decode
 * after the answer; of a tenant, only the attributes are encoded. Requests for values pass through
 * one shared step that holds them until the bus is ready, while those for the user, the tenant and
 * the device leave that waiting to the bus. An answer without data or success becomes an error,
 * except when a user is refused whom the shell already holds.
 */
import { catchError, defer, filter, first, map, of, type Observable, switchMap, tap, throwError } from 'rxjs';
import { outlineForLog } from '../log-outline';
import type { LumenoTenant } from '../lumeno-tenant';
import type { AnswerData, DeviceInfo, EventBusMessage, StoredTenant, LumenoUser, ValueAnswerData } from '../types';
import { b64DecodeJSON, b64DecodeText, b64EncodeAnyJSON } from '../utilities';
import { EventBusAction } from './event-bus-action';
import type { EventBusService } from './event-bus.service';
import type { ClientLogger } from './logger';

/**
 * Starts the log lines and error texts here. The spec compares whole messages, so a change shows
 * up there.
 */
const NAME = '[LumenoPersistenceService]';
/**
 * The fields by which `isCurrentUser` compares two users.
 */
const USER_FIELDS = ['tenantName', 'tovID', 'velquistID', 'vocoraID'] as const;

/**
 * Reads and writes what the apps store in the shell: values of the user, values for all users, the tenant and the user.
 * Reading and writing values starts on subscription, the other operations start at once.
 */
export class LumenoPersistenceService {
  constructor(
    private readonly eventBusService: EventBusService,
    private readonly logger: ClientLogger,
  ) {}

  /** A value of the signed-in user. If nothing is stored, the default or null. */
  getUserData<Value>(key: string, defaultValue?: Value): Observable<Value | null> {
    return this.readValue(EventBusAction.GetUserData, key, defaultValue, JSON.parse);
  }

  /** A value for all users. With `raw`, the stored text itself. */
  getGlobalData<Value>(key: string, defaultValue?: Value, raw = false): Observable<Value | null> {
    // For a stored text `true`, `raw` gives the string 'true', otherwise the boolean true.
    return this.readValue(EventBusAction.GetGlobalData, key, defaultValue, raw ? text => text : JSON.parse);
  }

  setGlobalData(key: string, value: unknown): Observable<void> {
    // The value is encoded inside the callback, so each subscription encodes and sends it again,
    // and an encoding error reaches `catchError` below.
    return this.whenReady(() => {
      const data = { key, value: b64EncodeAnyJSON(value) };
      return this.eventBusService.postMessageWithSingleResponse<AnswerData>(EventBusAction.SetGlobalData, data);
    }).pipe(
      map(response => {
        if (!response.data) {
          throw new Error(`Expected 'data' field to be defined in message: ${JSON.stringify(response)}`);
        }
        if (!response.data.success) throw new Error(`Non-success response: ${JSON.stringify(response)}`);
      }),
      catchError(failure => {
        // The JSON of an error is empty, so log its message.
        const text = `${NAME} setGlobalData Error: ${JSON.stringify(messageOf(failure))}`;
        this.logger.error(text);
        // Subscribers get this text as a plain string, not as an `Error`, so they can't read a
        // `message` from it.
        return throwError(() => text);
      }),
    );
  }

  /** Deletes a value that is stored for all users. @public */
  deleteGlobalData(key: string): Observable<true> {
    // Like a write, the deletion is sent only on subscription; without a subscriber nothing is
    // deleted.
    return this.whenReady(() =>
      this.eventBusService.postMessageWithSingleResponse<AnswerData>(EventBusAction.DeleteGlobalData, { key }),
    ).pipe(
      map(response => {
        // An answer without data counts as a failure too.
        if (!response.data?.success) this.fail(`DeleteGlobalData (${key}) Non-success response`);
        return true as const;
      }),
    );
  }

  /**
   * Tells the shell who has signed in. A failure also makes the shell show its fatal-error screen, unless it already has
   * this user: a full phone refuses every write, but the session can go on.
   */
  upsertUser(user: LumenoUser): Observable<void> {
    // One id is enough. Without any, the fatal error is reported at once, but the method goes on
    // and sends the user all the same.
    if (!user.tovID && !user.velquistID && !user.vocoraID) {
      const text = `${NAME} upsertUser Error: Must have either tov/vlq/vocora ID`;
      this.logger.error(text);
      this.handleFatalError(text);
    }
    // The request leaves at the call, but the handling of a failure below runs only if someone
    // subscribes.
    return this.eventBusService.postSuccessResponseMessage(EventBusAction.UpsertUser, user).pipe(
      map(() => undefined),
      catchError(failure => {
        this.logger.error(messageOf(failure));
        return this.isCurrentUser(user).pipe(
          map(isCurrent => {
            // The shell already has this user, so the failure is swallowed and the stream emits as
            // after a successful write.
            if (isCurrent) return;
            this.handleFatalError(failure);
            // Thrown inside `map`, so the subscriber gets the failure of the write and not one of
            // the second request.
            throw failure;
          }),
        );
      }),
    );
  }

  private isCurrentUser(user: LumenoUser): Observable<boolean> {
    return this.eventBusService
      .postSuccessResponseMessage<ValueAnswerData<LumenoUser>>(EventBusAction.GetCurrentUser)
      .pipe(
        map(({ value }) => USER_FIELDS.every(field => !user[field] || user[field] === value?.[field])),
        catchError(() => of(false)),
      );
  }

  /**
   * Encodes and sends at the call, without waiting for a subscriber. An undefined timeout leaves
   * the choice to the default of the bus.
   */
  upsertTenant(tenant: LumenoTenant, timeoutMs?: number): Observable<true> {
    let record: StoredTenant;
    try {
      // Builds a new record, so that the caller's tenant keeps its readable attributes. Both the
      // copy and the encoding can throw, for example on a BigInt in the attributes; then nothing
      // is sent and the error comes through the stream.
      record = { ...structuredClone(tenant), attributes: b64EncodeAnyJSON(tenant.attributes) };
    } catch (error) {
      this.logger.error(`${NAME} upsertTenant - The tenant could not be encoded.`, { error });
      return throwError(() => error);
    }
    const received = `${NAME} upsertTenant got a response for upsert tenant`;
    return this.eventBusService
      .postMessageWithSingleResponse<AnswerData>(EventBusAction.UpsertTenant, record, undefined, timeoutMs)
      .pipe(
        tap(() => this.logger.debug(received)),
        map(response => {
          const data = this.dataOf('upsertTenant', response, `: ${JSON.stringify(outlineForLog(response))}`);
          this.logger.debug(received, { context: outlineForLog(data) });
          return true as const;
        }),
      );
  }

  /** The current tenant. If there is none, the shell returns one without products. */
  getCurrentTenant(timeoutMs?: number): Observable<LumenoTenant> {
    return this.eventBusService
      .postMessageWithSingleResponse<ValueAnswerData<StoredTenant>>(
        EventBusAction.getCurrentTenant,
        undefined,
        undefined,
        timeoutMs,
      )
      .pipe(
        map(response => {
          const tenant = this.dataOf('getCurrentTenant', response).value;
          this.logger.info(`${NAME} got a response for getCurrentTenant tenant`);
          // Without products the record is passed on as it came, because its attributes may be
          // absent and are not decoded.
          if (!tenant?.products?.length) return tenant as unknown as LumenoTenant;
          return { ...tenant, attributes: b64DecodeJSON<LumenoTenant['attributes']>(tenant.attributes) };
        }),
      );
  }

  /** Makes the shell show its fatal-error screen. */
  handleFatalError(error: unknown): void {
    // The JSON of an `Error` doesn't include its message, so the message is sent in its place.
    const data = error instanceof Error ? error.message : error;
    this.eventBusService.postMessageWithoutResponse(EventBusAction.FatalError, undefined, data);
  }

  getDeviceInfo(timeoutMs?: number): Observable<AnswerData & DeviceInfo> {
    return this.eventBusService
      .postMessageWithSingleResponse<AnswerData & DeviceInfo>(
        EventBusAction.GetDeviceInfo,
        undefined,
        undefined,
        timeoutMs,
      )
      .pipe(
        map(response => {
          const data = this.dataOf('GetDeviceInfo', response);
          this.logger.info(`${NAME} got a response for GetDeviceInfo`);
          return data;
        }),
      );
  }

  private readValue<Value>(
    action: string,
    key: string,
    defaultValue: Value | undefined,
    parse: (text: string) => unknown,
  ): Observable<Value | null> {
    return this.whenReady(() => this.eventBusService.postSuccessResponseMessage<ValueAnswerData>(action, { key })).pipe(
      map(({ value }) => {
        // Missing, null and empty text all mean that nothing is stored. A stored false or 0
        // arrives as non-empty base64 and is parsed, so it doesn't fall back to the default.
        if (!value) {
          this.logger.warn(`${NAME} ${action}(${key}) No value found for key '${key}'.`);
          return defaultValue ?? null;
        }
        try {
          return parse(b64DecodeText(value)) as Value;
        } catch (cause) {
          const text = `${NAME} ${action}(${key}) Error parsing data.`;
          this.logger.error(text, { error: cause });
          throw new Error(text, { cause });
        }
      }),
    );
  }

  private whenReady<Result>(send: () => Observable<Result>): Observable<Result> {
    // `defer` repeats the whole process for each subscriber, and `first` makes sure that one
    // subscription sends one request. The timeout of the request starts only after the bus is
    // ready.
    return defer(() => this.eventBusService.isReady.pipe(filter(Boolean), first(), switchMap(send)));
  }

  /** The data of an answer that reports success. */
  private dataOf<Data extends AnswerData>(operation: string, response: EventBusMessage<Data>, details = '.'): Data {
    if (!response.data) return this.fail(`${operation} - Expected 'data' field to be defined in message.`, response);
    // Any truthy `success` passes here, while `postSuccessResponseMessage` accepts only true.
    if (!response.data.success) return this.fail(`${operation} - Non-success response${details}`, response);
    return response.data;
  }

  /**
   * Logs an outline of the context, then throws. As it returns `never`, callers can write `return
   * this.fail(...)` and the compiler knows that the data exists afterwards.
   */
  private fail(reason: string, context?: unknown): never {
    const text = `${NAME} ${reason}`;
    this.logger.error(text, { context: outlineForLog(context) });
    throw new Error(text);
  }
}

/**
 * A failure need not be an `Error`: `setGlobalData`, for one, fails with a string.
 */
const messageOf = (failure: unknown): string => (failure instanceof Error ? failure.message : String(failure));
