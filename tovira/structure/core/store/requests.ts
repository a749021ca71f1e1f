import { Injectable, inject, untracked } from '@angular/core';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { distinctUntilChanged, filter, firstValueFrom, map, take, takeWhile, type Observable } from 'rxjs';
import {
  NOT_ASKED,
  type ReadableSlice,
  type RequestError,
  type RequestSlice,
  type RequestState,
} from './request-slice';

/** How facades send the requests of `requests.slice.ts` and read their state. */
@Injectable({ providedIn: 'root' })
export class Requests {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  /**
   * The ticket of each slice's last reset. NgRx queues an action that one of the store's subscribers dispatches, so
   * until the reset has been reduced, the store still holds the old answer.
   */
  private readonly resets = new Map<object, number>();

  /** Sends the request. Until the response, the slice keeps its value. */
  send<Request extends object, Answer>(slice: RequestSlice<Request, Answer>, request: Request): void {
    this.store.dispatch(slice.load(request));
  }

  /**
   * Sends the request. Resolves to its own response, or rejects with its error, even if another page resets the slice or
   * loads it again in the meantime. Only for slices whose effect cancels no request.
   */
  async answerTo<Request extends object, Answer>(
    slice: RequestSlice<Request, Answer>,
    request: Request,
  ): Promise<Answer> {
    const load = slice.load(request);
    const outcome = firstValueFrom(
      this.actions.pipe(
        ofType(slice.success, slice.fail),
        filter(({ payload }) => payload.ticket === load.payload.ticket),
      ),
    );
    this.store.dispatch(load);
    const { payload } = await outcome;
    if ('error' in payload) throw payload.cause;
    return payload.answer;
  }

  /** Sends the slice's last request again. */
  repeat<Request extends object, Answer>(slice: RequestSlice<Request, Answer>): void {
    const { request } = this.now(slice);
    if (request) this.send(slice, request as Request);
  }

  reset(...slices: Pick<RequestSlice<never, never>, 'reset'>[]): void {
    for (const slice of slices) {
      const action = slice.reset();
      this.resets.set(slice, action.payload.ticket);
      this.store.dispatch(action);
    }
  }

  /** Resets the slice and loads it. The stream also emits the results of later loads. */
  load<Request extends object, Answer>(slice: RequestSlice<Request, Answer>, request: Request): Observable<Answer> {
    this.reset(slice);
    this.send(slice, request);
    return this.data$(slice);
  }

  /**
   * Like `load`, but emits only the result of this request. Completes without one if the slice is reset or loaded
   * again.
   */
  ask<Request extends object, Answer>(slice: RequestSlice<Request, Answer>, request: Request): Observable<Answer> {
    this.load(slice, request);
    const reset = this.resets.get(slice);
    return this.state$(slice).pipe(
      takeWhile(() => this.resets.get(slice) === reset),
      map(finishedValue),
      filter(Boolean),
      take(1),
    );
  }

  /** Loads the slice unless it has a value, is loading or has failed. */
  loadOnce<Answer>(slice: RequestSlice<object, Answer>): Observable<Answer> {
    const { value, loading, error, ticket } = this.now(slice);
    const isQueued = ticket < this.lastReset(slice);
    return value || loading || error || isQueued ? this.data$(slice) : this.load(slice, {});
  }

  state$<Answer>(slice: ReadableSlice<Answer>): Observable<RequestState<Answer>> {
    return this.store
      .select(slice.select)
      .pipe(map(state => (state.ticket < this.lastReset(slice) ? NOT_ASKED : state)));
  }

  data$<Answer>(slice: ReadableSlice<Answer>): Observable<Answer> {
    return this.state$(slice).pipe(map(finishedValue), filter(Boolean), distinctUntilChanged());
  }

  loading$<Answer>(slice: ReadableSlice<Answer>): Observable<boolean> {
    return this.state$(slice).pipe(
      map(({ loading }) => loading),
      distinctUntilChanged(),
    );
  }

  error$<Answer>(slice: ReadableSlice<Answer>): Observable<RequestError | null> {
    return this.state$(slice).pipe(
      map(({ error }) => error),
      distinctUntilChanged(),
    );
  }

  failed$<Answer>(slice: ReadableSlice<Answer>): Observable<boolean> {
    return this.error$(slice).pipe(map(Boolean), distinctUntilChanged());
  }

  now<Answer>(slice: ReadableSlice<Answer>): RequestState<Answer> {
    return untracked(this.store.selectSignal(slice.select));
  }

  private lastReset(slice: object): number {
    return this.resets.get(slice) ?? 0;
  }
}

const finishedValue = <Answer>({ value, loading }: RequestState<Answer>) => (loading ? null : value);
