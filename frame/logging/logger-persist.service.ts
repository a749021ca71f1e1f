/*
 * Takes records from `log`, adds details about the app and the device, and routes each one to the
 * shell's log, to the list for upload or to the list for storage. Outside the shell, a shared
 * trigger empties both lists: every 10 seconds, on `sendNow` and when diagnostic mode is turned
 * on. Uploads start once the app is ready, while storing doesn't wait for that. Turning on
 * diagnostic mode also sends the batches stored earlier and deletes them from the device.
 */
import { HttpClient, HttpContext } from '@angular/common/http';
import { Injectable, inject, type OnDestroy } from '@angular/core';
import { AppLogLevel, environment, pageWindow, runningInLumeno, tenantId$ } from '@frame/contracts';
import { DeviceDetailsService, randomUuid } from '@frame/device';
import { NEEDS_NO_ACCESS_TOKEN } from '@frame/http/access-token.interceptor';
import { StorageService } from '@frame/storage';
import { LumenoCommon } from '@shell/common';
import {
  EMPTY,
  NEVER,
  Subject,
  catchError,
  concatMap,
  defaultIfEmpty,
  defer,
  delay,
  filter,
  first,
  forkJoin,
  interval,
  map,
  merge,
  mergeMap,
  of,
  take,
  takeUntil,
  timer,
  type Observable,
} from 'rxjs';
import {
  appIsInDiagnosticMode$,
  appIsReadyToSendLogsToLoggerBackend$,
  appVersion$,
  loggerBackendServiceUrl$,
  supportCode$,
  webViewPackageInfo$,
} from './log-inputs';
import type { AppVersion, HandedOnRecord, LogRecord } from './log-record';
import { prepareContextForLog, prepareTextForLog } from './log-text';

/** How often a browser uploads the log, in milliseconds. */
const bufferTime = 10_000;
/** How long a record waits for device details and the like, in milliseconds. */
const ENRICHMENT_WAIT = 100;
/** Until then, the records about the switch to diagnostic mode have been stored as well. In milliseconds. */
const RESEND_DELAY = 500;
/**
 * Counts batches, not records: one batch is whatever was collected between two flushes.
 */
const STORED_BATCHES = 20;
/**
 * Batches are found by this prefix when they are deleted or sent, so the key of the index must not
 * start with it. With another prefix, batches already on a device would no longer be found.
 */
const storageKeyPrefix = 'PL_IGNORED_LOG_';
const storageIndexKey = 'PL_INDEX_IGNORED_LOG';

type ExtraData = Pick<LogRecord, 'supportCode' | 'tenantId' | 'device' | 'webView'> & { appVersion: AppVersion | null };

/**
 * Maps each level to the name of the method that writes it in the shell's log.
 */
const NATIVE_LEVELS = {
  [AppLogLevel.trace]: 'verbose',
  [AppLogLevel.debug]: 'debug',
  [AppLogLevel.info]: 'info',
  [AppLogLevel.warn]: 'warn',
  [AppLogLevel.error]: 'error',
  [AppLogLevel.silent]: 'off',
} as const;

/**
 * Stores and uploads the log. Inside the shell, records go to its native log. Outside, those within the level are
 * uploaded in batches, and the others stay on the device until diagnostic mode is turned on.
 */
@Injectable({ providedIn: 'root' })
export class LoggerPersistService implements OnDestroy {
  private readonly storage = inject(StorageService);
  private readonly http = inject(HttpClient);
  private readonly deviceDetailsService = inject(DeviceDetailsService);
  private readonly appName = inject(environment).appName;
  private readonly tenantId$ = inject(tenantId$);
  private readonly appIsInDiagnosticMode$ = inject(appIsInDiagnosticMode$);
  private readonly page = inject(pageWindow);
  private readonly runningInLumeno = inject(runningInLumeno, { optional: true }) ?? false;
  /**
   * Made once, so all records of this service share it. It is the default for `supportCode$`
   * below, and therefore has to be declared first. It also stands in if a supplied stream is late,
   * empty or fails, but not if that stream emits null.
   */
  private readonly backupSupportCode = randomUuid().slice(0, 8);
  private readonly loggerBackendServiceUrl$ = inject(loggerBackendServiceUrl$, { optional: true }) ?? of(null);
  private readonly appIsReadyToSendLogsToLoggerBackend$ =
    inject(appIsReadyToSendLogsToLoggerBackend$, { optional: true }) ?? of(true);
  /** The code under which support finds this app's records. */
  readonly supportCode$ = inject(supportCode$, { optional: true }) ?? of(this.backupSupportCode);
  private readonly appVersion$ = inject(appVersion$, { optional: true }) ?? of({ version: '', build: '' });
  private readonly webViewPackageInfo$ = inject(webViewPackageInfo$, { optional: true }) ?? of(null);

  private readonly records = new Subject<HandedOnRecord>();
  private readonly flushRequests = new Subject<void>();
  private readonly forgetRequests = new Subject<void>();
  private readonly destroyed = new Subject<void>();
  /**
   * Each subscriber gets its own interval, which starts when it subscribes. The fields used here
   * must be declared above, because initializers run in order.
   */
  private readonly flushTrigger$: Observable<unknown> = merge(
    interval(bufferTime),
    this.appIsInDiagnosticMode$.pipe(filter(Boolean)),
    this.flushRequests,
  ).pipe(takeUntil(this.destroyed));

  /**
   * Grows until the app is ready, because nothing empties it before then.
   */
  private toUpload: LogRecord[] = [];
  private toStore: LogRecord[] = [];

  constructor() {
    // Inside the shell, nothing listens to the flush trigger, so no timer runs and `sendNow` has
    // no effect.
    if (!this.runningInLumeno) {
      this.setupSubscriptionForLogsExportToServer();
      this.setupSubscriptionToStoreIgnoredMessages();
      this.sendLocalLogsOnDiagnosticMode();
    }
    // Records get their details side by side, so a slow one doesn't hold up the next, but they may
    // finish in another order. An error is caught for each record, otherwise the first one would
    // end logging for good. `forgetStored` drops waiting records below the level and keeps those
    // meant for upload.
    this.records
      .pipe(
        mergeMap(record =>
          this.addExtraData(record).pipe(
            map(made => this.sendTovLog(made, record)),
            takeUntil(record.withinLevel ? NEVER : this.forgetRequests),
            catchError(() => EMPTY),
          ),
        ),
        takeUntil(this.destroyed),
      )
      .subscribe();
  }

  ngOnDestroy(): void {
    // Ends the timers and also an upload that is still under way. Records that are still collected
    // aren't flushed.
    this.destroyed.next();
  }

  log(record: HandedOnRecord): void {
    this.records.next(record);
  }

  /** Sends and stores the collected records at once. @public */
  sendNow(): void {
    // Records that are still waiting for their details miss this flush and go with the next one.
    this.flushRequests.next();
  }

  /** Deletes the log that is stored on the device, because it is about the user who signs out. */
  forgetStored(): void {
    // Clears the list first. The request then drops records still waiting for their details and
    // queues the deletion behind any batch that is just being stored. Records collected for upload
    // stay.
    this.toStore = [];
    this.forgetRequests.next();
  }

  private addExtraData({ level, message, options }: HandedOnRecord): Observable<LogRecord> {
    // Each lookup goes through `firstWithin`, because `forkJoin` gives no result if one source
    // completes without a value. They run at the same time, so together they take 100 ms at most.
    const supportCode = firstWithin(this.supportCode$, this.backupSupportCode);
    // The shell's log takes only the support code. Looking up the rest for hundreds of records would slow the start.
    const extraData: Observable<ExtraData> = this.runningInLumeno
      ? supportCode.pipe(
          map(code => ({ supportCode: code, device: null, webView: null, appVersion: null, tenantId: null })),
        )
      : forkJoin({
          supportCode,
          device: firstWithin(this.deviceDetailsService.deviceDetails, null),
          webView: firstWithin(this.webViewPackageInfo$, null),
          appVersion: firstWithin(this.appVersion$, null),
          tenantId: firstWithin(this.tenantId$, null),
        });
    return extraData.pipe(
      map(({ device, webView, appVersion, supportCode, tenantId }) => {
        // Read after the lookups, so the time can be up to about 100 ms later than the call of
        // `log`.
        const now = new Date();
        const context = prepareContextForLog(options?.context);
        const error = prepareContextForLog(options?.error);
        return {
          supportCode,
          tenantId,
          version: appVersion?.version ?? '',
          build: appVersion?.build ?? '',
          device,
          webView,
          msg: prepareTextForLog(message),
          type: 'msg',
          lvl: AppLogLevel[level].toUpperCase(),
          ...(options?.correlationId !== undefined && { correlationId: options.correlationId }),
          log_context: { ...(context !== undefined && { context }), ...(error !== undefined && { error }) },
          app: this.appName,
          ts: now,
          timestamp: now.toISOString(),
        };
      }),
    );
  }

  private sendTovLog(record: LogRecord, { level, withinLevel }: HandedOnRecord): void {
    if (this.runningInLumeno) this.sendTovLogToLumeno(record, level);
    else if (withinLevel) this.toUpload.push(record);
    else this.toStore.push(record);
  }

  private sendTovLogToLumeno(record: LogRecord, level: AppLogLevel): void {
    LumenoCommon.LOG[NATIVE_LEVELS[level]](this.page, {
      message: record.msg,
      correlationCode: record.correlationId,
      supportCode: record.supportCode,
      logContext: record.log_context,
    }).catch(() => undefined);
  }

  private setupSubscriptionForLogsExportToServer(): void {
    // Only the first true counts: a later false doesn't stop the uploads. If the stream ends
    // without a true, `first` fails, and the error is swallowed below.
    this.appIsReadyToSendLogsToLoggerBackend$
      .pipe(
        first(Boolean),
        mergeMap(() => this.flushTrigger$),
        takeUntil(this.destroyed),
        catchError(() => EMPTY),
      )
      .subscribe(() => {
        // The list is replaced before sending, so records that arrive later go into the next batch
        // and none is sent twice.
        const batch = this.toUpload;
        this.toUpload = [];
        if (batch.length) this.sendBulkLogs(batch);
      });
  }

  private sendBulkLogs(batch: LogRecord[]): void {
    // One JSON object per line, without a line break at the end. An empty batch gives an empty
    // text, for which no request is made.
    const body = batch.map(record => JSON.stringify(record)).join('\n');
    if (body) this.sendToLoggerBackendService(body);
  }

  /** Without retries: the records of a failed upload are lost. */
  private sendToLoggerBackendService(body: string): void {
    // Waits for the first address that isn't empty: for null followed by an address, it posts
    // once, to the address. Later changes don't send the batch again.
    this.loggerBackendServiceUrl$
      .pipe(
        filter(Boolean),
        take(1),
        mergeMap(url => {
          // The stream may come from a configured factory whose result isn't type-checked, so
          // something other than a string could arrive at run time.
          if (typeof url === 'string') {
            const context = new HttpContext().set(NEEDS_NO_ACCESS_TOKEN, true);
            return this.http.post(`${url}/bulk/`, body, { context, responseType: 'text' });
          }
          console.error(
            `LoggerPersistService: failed to send log to logger service back-end: invalid url: "${String(url)}"`,
          );
          return EMPTY;
        }),
        takeUntil(this.destroyed),
        catchError(() => EMPTY),
      )
      .subscribe();
  }

  private setupSubscriptionToStoreIgnoredMessages(): void {
    // Takes the batch at the moment of the flush, but wraps the writing in a function, so that it
    // starts only when the queue below gets to it.
    const inserts$ = this.flushTrigger$.pipe(
      map(() => {
        const batch = this.toStore;
        this.toStore = [];
        return batch;
      }),
      filter(batch => batch.length > 0),
      map(batch => () => this.insertIgnoredBatch(batch)),
    );
    const removals$ = this.forgetRequests.pipe(map(() => () => this.removeStoredBatches()));
    merge(inserts$, removals$)
      .pipe(
        // One after the other, because each task reads and writes the index.
        concatMap((task: () => Promise<unknown>) => defer(task).pipe(catchError(() => EMPTY))),
        takeUntil(this.destroyed),
      )
      .subscribe();
  }

  private async removeStoredBatches(): Promise<void> {
    const keys = await this.storage.keys();
    // Goes by the prefix and not by the index, so batches that the index lacks are deleted too.
    await Promise.all(keys.filter(key => key.startsWith(storageKeyPrefix)).map(key => this.storage.remove(key)));
    await this.storage.remove(storageIndexKey);
  }

  private async insertIgnoredBatch(batch: LogRecord[]): Promise<boolean> {
    const key = storageKeyPrefix + randomUuid();
    // The batch is written before the index. If the second step fails, the batch can still be
    // found by its prefix.
    await this.storage.set(key, batch);
    const stored = await this.storage.get<unknown>(storageIndexKey);
    const index = Array.isArray(stored) ? [...(stored as string[]), key] : [key];
    // With 20 keys stored, the new one makes 21, so the first is taken off and its batch is
    // deleted once the shorter index is written.
    const oldest = index.length > STORED_BATCHES ? index.shift() : undefined;
    await this.storage.set(storageIndexKey, index);
    if (oldest) await this.storage.remove(oldest);
    return true;
  }

  private sendLocalLogsOnDiagnosticMode(): void {
    // The same signal triggers a flush, and the delay gives that flush time to store its batch, so
    // that it is sent as well.
    this.appIsInDiagnosticMode$
      .pipe(
        filter(Boolean),
        delay(RESEND_DELAY),
        concatMap(() => defer(() => this.sendStoredBatches()).pipe(catchError(() => EMPTY))),
        takeUntil(this.destroyed),
      )
      .subscribe();
  }

  private async sendStoredBatches(): Promise<void> {
    // The index lists the oldest batch first, so going through it sends the batches in order. The
    // search by name then sees only what is left.
    const index = await this.storage.get<unknown>(storageIndexKey);
    if (Array.isArray(index)) {
      for (const key of index as string[]) await this.removeAndSendFromStorage(key);
    }
    // Finds batches by their names, even if they are missing in the index.
    for (const key of await this.storage.keys()) {
      if (key.startsWith(storageKeyPrefix)) await this.removeAndSendFromStorage(key);
    }
    await this.storage.set(storageIndexKey, []);
  }

  private async removeAndSendFromStorage(key: string): Promise<boolean> {
    try {
      const batch = await this.storage.get<unknown>(key);
      if (Array.isArray(batch)) {
        this.sendBulkLogs(batch as LogRecord[]);
        // Doesn't wait for the server's answer, only for the storage. An error returns false
        // instead of being thrown, so the caller goes on with the next batch.
        await this.storage.remove(key);
      }
      return true;
    } catch {
      return false;
    }
  }
}

/** The first value, or the fallback if it takes too long. Starts no timer if the source emits at once. */
function firstWithin<T>(source: Observable<T>, fallback: T): Observable<T> {
  const instead = timer(ENRICHMENT_WAIT).pipe(map(() => fallback));
  // The source has to come first: if it emits at once, `take(1)` ends the merge before the timer
  // is subscribed. An empty source gives the fallback immediately, and one that never emits gives
  // it after 100 ms.
  return merge(source.pipe(defaultIfEmpty(fallback)), instead).pipe(
    take(1),
    catchError(() => of(fallback)),
  );
}
