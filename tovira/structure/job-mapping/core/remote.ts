import { DestroyRef, inject } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { failed, isAwaited, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { BehaviorSubject, distinctUntilChanged, filter, map, type Observable, type Subscription } from 'rxjs';

/** What a service of job mapping has loaded. Only the last request counts, and an empty response is a failure. */
export class Remote<T> {
  private readonly destroyRef = inject(DestroyRef);
  private readonly state = new BehaviorSubject<Loadable<T | null>>(notLoaded(null));
  private request?: Subscription;

  readonly value$ = this.select(({ value }) => value);
  readonly loading$ = this.select(({ loading }) => loading);
  readonly failed$ = this.select(({ error }) => !!error);
  /** Whether there is a value or a failure to show. */
  readonly settled$ = this.select(state => !isAwaited(state));
  /** Like `value$`, but emits nothing until then. */
  readonly outcome$ = this.state.pipe(
    filter(state => !isAwaited(state)),
    map(({ value }) => value),
  );

  get value(): T | null {
    return this.state.value.value;
  }

  /** Keeps the last value while loading and after a failure. */
  load(request: Observable<T | null>): void {
    this.cancel();
    this.state.next(loading(this.state.value));
    const fail = (error: unknown) => this.state.next(failed(this.state.value, error));
    this.request = request.pipe(takeUntilDestroyed(this.destroyRef)).subscribe({
      next: value => (value ? this.state.next(loaded(value)) : fail(new Error('The response is empty'))),
      error: fail,
    });
  }

  set(value: T): void {
    this.cancel();
    this.state.next(loaded(value));
  }

  clear(): void {
    this.cancel();
    this.state.next(notLoaded(null));
  }

  cancel(): void {
    this.request?.unsubscribe();
  }

  private select<Part>(part: (state: Loadable<T | null>) => Part): Observable<Part> {
    return this.state.pipe(map(part), distinctUntilChanged());
  }
}
