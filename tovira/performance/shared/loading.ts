import { DestroyRef, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { Params } from '@angular/router';
import { IonActivatedRouteService, splitViewOutlet } from '@tovira/core/root/ion-activated-route.service';
import { BehaviorSubject, switchMap, take, type Observable, type Subscription } from 'rxjs';

/** For a page's constructor: calls back with the route's parameters each time that the page comes into view. */
export function onPageShown(page: object, shown: (params: Params) => void): void {
  inject(IonActivatedRouteService)
    .getActivatedRoute(page, inject(splitViewOutlet, { optional: true }))
    .pipe(
      switchMap(({ params }) => params),
      takeUntilDestroyed(),
    )
    .subscribe(shown);
}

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
