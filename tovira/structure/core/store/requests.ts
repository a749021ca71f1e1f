import { Injectable, inject } from '@angular/core';
import { Store, createSelector, createFeatureSelector, type Action } from '@ngrx/store';
import { distinctUntilChanged, filter, map, take, takeWhile, type Observable } from 'rxjs';
import { NOT_ASKED, type RequestError, type RequestSlice, type RequestState, type TicketAction } from './request-slice';
import { REQUESTS_FEATURE, type RequestsState } from './slices';

const selectRequests = createFeatureSelector<RequestsState | undefined>(REQUESTS_FEATURE);

/** What facades do with slices. A request is sent once, when it is asked for: never because a slice looks empty. */
@Injectable({ providedIn: 'root' })
export class Requests {
  private readonly store = inject(Store);
  private readonly lastTickets = new Map<object, number>();
  private readonly lastResets = new Map<object, number>();
  private readonly lastRequests = new Map<object, object>();

  /** Sends the request; the slice keeps its data meanwhile. */
  send<Request extends object, Answer>(slice: RequestSlice<Request, Answer>, request: Request): void {
    this.lastRequests.set(slice, request);
    this.dispatch(slice, slice.load(request));
  }

  /** Sends the slice's last request again. */
  repeat<Request extends object, Answer>(slice: RequestSlice<Request, Answer>): void {
    const request = this.lastRequests.get(slice) as Request | undefined;
    if (request) this.send(slice, request);
  }

  reset(...slices: { reset(): TicketAction }[]): void {
    for (const slice of slices) {
      const action = slice.reset();
      this.lastResets.set(slice, action.ticket);
      this.dispatch(slice, action);
    }
  }

  /** Empties the slice and loads it. The stream goes on with the answers to later loads. */
  load<Request extends object, Answer>(slice: RequestSlice<Request, Answer>, request: Request): Observable<Answer> {
    this.reset(slice);
    this.send(slice, request);
    return this.data$(slice);
  }

  /** Like `load`, but the stream ends with its one answer, or without one when the slice is emptied or asked anew. */
  ask<Request extends object, Answer>(slice: RequestSlice<Request, Answer>, request: Request): Observable<Answer> {
    this.load(slice, request);
    const reset = this.lastResets.get(slice);
    return this.state$(slice).pipe(
      takeWhile(() => this.lastResets.get(slice) === reset),
      map(finishedData),
      filter(Boolean),
      take(1),
    );
  }

  /** Loads only a slice that holds no data, no running load and no error. */
  loadOnce<Answer>(slice: RequestSlice<object, Answer>): Observable<Answer> {
    const { data, loading, error, ticket } = this.now(slice);
    const isQueued = ticket > 0 && ticket < (this.lastTickets.get(slice) ?? 0);
    if (!data && !loading && !error && !isQueued) this.send(slice, {});
    return this.data$(slice);
  }

  state$<Request extends object, Answer>(slice: RequestSlice<Request, Answer>): Observable<RequestState<Answer>> {
    return this.stored$(slice).pipe(
      // NgRx queues an action that is dispatched by one of its subscribers: until then the slice holds an old answer.
      map(state => (state.ticket < (this.lastResets.get(slice) ?? 0) ? NOT_ASKED : state)),
    );
  }

  data$<Request extends object, Answer>(slice: RequestSlice<Request, Answer>): Observable<Answer> {
    return this.state$(slice).pipe(map(finishedData), filter(Boolean), distinctUntilChanged());
  }

  loading$<Request extends object, Answer>(slice: RequestSlice<Request, Answer>): Observable<boolean> {
    return this.state$(slice).pipe(
      map(({ loading }) => loading),
      distinctUntilChanged(),
    );
  }

  error$<Request extends object, Answer>(slice: RequestSlice<Request, Answer>): Observable<RequestError | null> {
    return this.state$(slice).pipe(
      map(({ error }) => error),
      distinctUntilChanged(),
    );
  }

  failed$<Request extends object, Answer>(slice: RequestSlice<Request, Answer>): Observable<boolean> {
    return this.error$(slice).pipe(map(Boolean), distinctUntilChanged());
  }

  now<Request extends object, Answer>(slice: RequestSlice<Request, Answer>): RequestState<Answer> {
    let now: RequestState<Answer> = NOT_ASKED;
    this.stored$(slice)
      .pipe(take(1))
      .subscribe(state => (now = state));
    return now;
  }

  private stored$<Request extends object, Answer>({ type }: RequestSlice<Request, Answer>) {
    return this.store.select(
      createSelector(selectRequests, states => (states?.[type] ?? NOT_ASKED) as RequestState<Answer>),
    );
  }

  private dispatch(slice: object, action: TicketAction): void {
    this.lastTickets.set(slice, action.ticket);
    this.store.dispatch(action as Action);
  }
}

const finishedData = <Answer>({ data, loading }: RequestState<Answer>) => (loading ? null : data);
