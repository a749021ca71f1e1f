/*
 * Turns calls such as `debug` and `message` into requests on one subject, and handles them in a
 * single subscription. A second subscription derives the current level from the diagnostic mode
 * and the configured level name. Each request that passes the filters is compared with that level,
 * printed if it may be, and handed to the persistence service with the result of the comparison.
 */
import { Injectable, inject, type OnDestroy } from '@angular/core';
import { AppLogLevel, LoggerService, environment, type LogOptions } from '@frame/contracts';
import { ReplaySubject, Subject, filter, map, type Observable, type Subscription } from 'rxjs';
import { droppedLogMessages } from './action-log';
import { appIsInDiagnosticMode$ } from './log-inputs';
import { LoggerPersistService } from './logger-persist.service';

const CONSOLE_METHODS = ['debug', 'info', 'warn', 'error'] as const;
type ConsoleMethod = (typeof CONSOLE_METHODS)[number];

interface LogRequest {
  level: AppLogLevel;
  message: string;
  options?: LogOptions;
}

/** Prints messages within the current level, and passes all of them on to `LoggerPersistService`. */
@Injectable({ providedIn: 'root' })
export class AppLogger extends LoggerService implements OnDestroy {
  private readonly environment = inject(environment, { optional: true });
  private readonly persistence = inject(LoggerPersistService);
  private readonly diagnosticMode$ = inject(appIsInDiagnosticMode$);

  private readonly logMethods = this.checkLocalAvailability();
  private readonly requests = new Subject<LogRequest>();
  private readonly currentLevel$ = new ReplaySubject<AppLogLevel>(1);
  /**
   * The same level as in `currentLevel$`, kept as a plain field so that `run` can read it
   * synchronously. It is undefined until the diagnostic mode has emitted for the first time.
   */
  private currentLevel?: AppLogLevel;
  private readonly subscriptions: Subscription[];

  /** The current level, and every change. @public */
  readonly logLevel$: Observable<AppLogLevel> = this.currentLevel$.asObservable();

  constructor() {
    super();
    // The level comes first: if the diagnostic mode emits on subscription, `currentLevel` is set
    // before any request is handled. The subject doesn't buffer, so requests need `run` to be
    // subscribed already.
    this.subscriptions = [this.autoAdjustLevel(), this.run()];
  }

  ngOnDestroy(): void {
    this.subscriptions.forEach(subscription => subscription.unsubscribe());
  }

  debug(message: string, options?: LogOptions): void {
    this.requests.next({ level: AppLogLevel.debug, message, options });
  }
  info(message: string, options?: LogOptions): void {
    this.requests.next({ level: AppLogLevel.info, message, options });
  }
  warn(message: string, options?: LogOptions): void {
    this.requests.next({ level: AppLogLevel.warn, message, options });
  }
  error(message: string, options?: LogOptions): void {
    this.requests.next({ level: AppLogLevel.error, message, options });
  }
  message(level: AppLogLevel, message: string, options?: LogOptions): void {
    // Callers may pass a value that isn't a level at runtime. The string 'error', for example, is
    // no number, so the message is logged as debug.
    this.requests.next({ level: isLevel(level) ? level : AppLogLevel.debug, message, options });
  }

  private autoAdjustLevel(): Subscription {
    const name = this.environment?.logging?.level as keyof typeof AppLogLevel | undefined;
    // A missing or unknown name gives info: 'loud' finds nothing in the enum, so `isLevel` rejects
    // it.
    const configured = name !== undefined && isLevel(AppLogLevel[name]) ? AppLogLevel[name] : AppLogLevel.info;
    return this.diagnosticMode$
      .pipe(map(isDiagnostic => (isDiagnostic ? AppLogLevel.trace : configured)))
      .subscribe(level => {
        this.currentLevel = level;
        this.currentLevel$.next(level);
      });
  }

  private checkLocalAvailability(): Record<ConsoleMethod, boolean> {
    const has = (method: ConsoleMethod) => typeof globalThis.console?.[method] === 'function';
    return { debug: has('debug'), info: has('info'), warn: has('warn'), error: has('error') };
  }

  private run(): Subscription {
    // Requests on the dropped list, or made before a level is known, are neither printed nor
    // persisted.
    return this.requests
      .pipe(
        filter(({ message }) => !droppedLogMessages.includes(message)),
        filter(() => this.currentLevel !== undefined),
      )
      .subscribe(request => {
        try {
          this.process(request, this.currentLevel!);
        } catch {
          // Logging must never cause an error.
        }
      });
  }

  private process({ level, message, options }: LogRequest, currentLevel: AppLogLevel): void {
    const withinLevel = level >= currentLevel;
    const method = CONSOLE_METHODS.find(name => AppLogLevel[name] === level);
    // Levels without a console method of their own, such as trace and silent, find no `method`
    // here. They aren't printed, but still reach the persistence below.
    if (withinLevel && method && this.logMethods[method]) console[method](message, options ?? '');
    this.persistence.log({ level, message, options, withinLevel });
  }
}

/**
 * A numeric enum also has its numbers as keys, so `in` recognises them. The type check keeps out
 * the names, which are keys too.
 */
const isLevel = (level: unknown): level is AppLogLevel => typeof level === 'number' && level in AppLogLevel;
