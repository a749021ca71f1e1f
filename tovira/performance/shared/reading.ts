import { DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { BehaviorSubject, take, type Observable, type Subscription } from 'rxjs';

/**
 * For a screen that loads its data again whenever it comes into view, or does something with the response.
 * `injectAnswer` is for data that is loaded once, when the screen opens. Create it in a field; a newer read cancels the
 * older one.
 */
export class Reading {
  private readonly destroyRef = inject(DestroyRef);
  private running?: Subscription;

  readonly loading$ = new BehaviorSubject(true);
  readonly error = signal<unknown>(null);

  start<Value>(source$: Observable<Value>, takeOver: (value: Value) => void): void {
    this.running?.unsubscribe();
    this.loading$.next(true);
    this.error.set(null);
    this.running = source$.pipe(take(1), takeUntilDestroyed(this.destroyRef)).subscribe({
      next: takeOver,
      error: (error: unknown) => {
        this.error.set(error);
        this.loading$.next(false);
      },
      complete: () => this.loading$.next(false),
    });
  }
}
