import { ErrorHandler, Injectable, Injector, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { LoggerService } from '@frame/contracts';
import { fromEvent, merge } from 'rxjs';

/** Logs the errors that nobody has caught, as they may have left a page without its content. */
@Injectable()
export class UncaughtErrorHandler extends ErrorHandler {
  private readonly injector = inject(Injector);

  constructor() {
    super();
    // An error in a subscriber doesn't reach Angular: RxJS throws it again on its own, after the event.
    merge(fromEvent<ErrorEvent>(window, 'error'), fromEvent<PromiseRejectionEvent>(window, 'unhandledrejection'))
      .pipe(takeUntilDestroyed())
      .subscribe(event => {
        const error: unknown = 'reason' in event ? event.reason : event.error;
        // The browser's own warnings come without an error.
        if (error) this.log(error);
      });
  }

  override handleError(error: unknown): void {
    super.handleError(error);
    this.log(error);
  }

  private log(error: unknown): void {
    try {
      // Not injected earlier, because this is what reports an error in the logger's own start.
      this.injector.get(LoggerService).error('Uncaught error', { error });
    } catch {
      // The console has the error.
    }
  }
}
