import { DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { BehaviorSubject, take, type Observable, type Subscription } from 'rxjs';

/** The state of what a component reads; make it in a field. A newer read drops the older one. */
export class Reading {
  private readonly destroyRef = inject(DestroyRef);
  private running?: Subscription;

  readonly loading$ = new BehaviorSubject(true);
  readonly failed = signal(false);

  start<Value>(source$: Observable<Value>, takeOver: (value: Value) => void): void {
    this.running?.unsubscribe();
    this.loading$.next(true);
    this.failed.set(false);
    this.running = source$.pipe(take(1), takeUntilDestroyed(this.destroyRef)).subscribe({
      next: takeOver,
      error: () => {
        this.failed.set(true);
        this.loading$.next(false);
      },
      complete: () => this.loading$.next(false),
    });
  }
}
