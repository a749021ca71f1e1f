import { ErrorHandler, Injectable, Injector, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { LoggerService } from '@frame/contracts';
import { fromEvent } from 'rxjs';

/** Logs the errors that nobody has caught, as they may have left a page without its content. */
@Injectable()
export class UncaughtErrorHandler extends ErrorHandler {
  private readonly injector = inject(Injector);

  constructor() {
    super();
    fromEvent<PromiseRejectionEvent>(window, 'unhandledrejection')
      .pipe(takeUntilDestroyed())
      .subscribe(({ reason }) => this.log(reason));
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
