import { HttpErrorResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { toProblemDetail } from '@frame/http';
import { Actions, createEffect } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { refusalOf } from '@tovira/ui/forms/refusal';
import { injectSettle } from '@tovira/core/state/settle';
import { EMPTY, defer, filter, mergeMap, switchMap, type Observable } from 'rxjs';

/** What is kept of a failure. `type` is that of the gateway's problem document. */
export interface RequestError {
  /** 0 without an answer. */
  status: number;
  type?: string;
  /** Why the server has refused a request, in its words. */
  refusal?: string;
}

export const toRequestError = (error: unknown): RequestError =>
  error instanceof HttpErrorResponse
    ? { status: error.status, type: toProblemDetail(error)?.type, refusal: refusalOf(error) }
    : { status: 0 };

const EMPTY_ANSWER: RequestError = { status: 0, type: 'empty-answer' };

export interface RequestState<Answer> {
  data: Answer | null;
  loading: boolean;
  error: RequestError | null;
  /** Also true after an empty answer, which counts as a failure. */
  answered: boolean;
  /** Numbers the last load or reset. Only the answer with this number is taken. */
  ticket: number;
}

export const NOT_ASKED: RequestState<never> = { data: null, loading: false, error: null, answered: false, ticket: 0 };

export interface TicketAction extends Action {
  ticket: number;
}

let lastTicket = 0;

/** One kind of request in the store: its actions, and the state of the last one. */
export class RequestSlice<Request extends object, Answer> {
  constructor(
    /** The start of its actions' types. */
    readonly type: string,
  ) {}

  load(request: Request): Request & TicketAction {
    return { ...request, type: this.type, ticket: ++lastTicket };
  }

  reset(): TicketAction {
    return { type: `${this.type} Reset`, ticket: ++lastTicket };
  }

  success(ticket: number, data: Answer) {
    return { type: `${this.type} Success`, ticket, data };
  }

  fail(ticket: number, error: RequestError) {
    return { type: `${this.type} Fail`, ticket, error };
  }

  readonly isLoad = (action: Action): action is Request & TicketAction => action.type === this.type;
  readonly isReset = ({ type }: Action): boolean => type === `${this.type} Reset`;
  readonly isSuccess = (action: Action): action is TicketAction & { data: Answer } =>
    action.type === `${this.type} Success`;

  reduce(state: RequestState<Answer>, action: Action): RequestState<Answer> {
    const { ticket, error = null } = action as TicketAction & { error?: RequestError };
    if (this.isReset(action)) return { ...NOT_ASKED, ticket };
    if (this.isLoad(action)) return { ...state, loading: true, error: null, answered: false, ticket };
    if (ticket !== state.ticket) return state;
    return this.isSuccess(action)
      ? { ...NOT_ASKED, data: action.data, answered: true, ticket }
      : { ...NOT_ASKED, error, answered: error === EMPTY_ANSWER, ticket };
  }
}

/** Makes the effects that answer a slice's loads. For the fields of an effects class. */
export function injectAnswering() {
  const actions = inject(Actions);
  const settle = injectSettle();

  const answerTo = <Request extends object, Answer>(
    slice: RequestSlice<Request, Answer>,
    { ticket }: TicketAction,
    send: () => Observable<Answer | null>,
  ) =>
    settle(
      defer(send),
      data => (data ? slice.success(ticket, data) : slice.fail(ticket, EMPTY_ANSWER)),
      error => slice.fail(ticket, toRequestError(error)),
    );

  return {
    /** Every request runs to its end. */
    each: <Request extends object, Answer>(
      slice: RequestSlice<Request, Answer>,
      send: (request: Request) => Observable<Answer | null>,
    ) =>
      createEffect((): Observable<Action> =>
        actions.pipe(
          filter(slice.isLoad),
          mergeMap(action => answerTo(slice, action, () => send(action))),
        ),
      ),
    /** A new load or a reset cancels the request before it. A request may give several answers, as a polling does. */
    latest: <Request extends object, Answer>(
      slice: RequestSlice<Request, Answer>,
      send: (request: Request) => Observable<Answer | null>,
    ) =>
      createEffect((): Observable<Action> =>
        actions.pipe(
          filter(action => slice.isLoad(action) || slice.isReset(action)),
          switchMap(action => (slice.isLoad(action) ? answerTo(slice, action, () => send(action)) : EMPTY)),
        ),
      ),
  };
}
