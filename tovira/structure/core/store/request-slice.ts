import { HttpErrorResponse } from '@angular/common/http';
import { EnvironmentInjector, inject, runInInjectionContext } from '@angular/core';
import { withPayload } from '@frame/contracts';
import { toProblemDetail } from '@frame/http';
import { UnconfirmedError } from '@frame/http/explained-error';
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { createAction, createReducer, on, type Action } from '@ngrx/store';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { refusalOf } from '@tovira/ui/forms/refusal';
import { EMPTY, defer, mergeMap, switchMap, type Observable } from 'rxjs';

/** What is kept of a failure. `type` is that of the gateway's problem document. */
export interface RequestError {
  /** 0 if there was no response. */
  status: number;
  type?: string;
  /** The server's own words for why it refused the request. */
  refusal?: string;
}

export const toRequestError = (error: unknown): RequestError =>
  error instanceof HttpErrorResponse
    ? { status: error.status, type: toProblemDetail(error)?.type, refusal: refusalOf(error) }
    : { status: 0 };

/** It doesn't tell what has become of the request. */
const emptyAnswer = () => new UnconfirmedError('The response is empty.', 'mobile.common.changeUnconfirmed');

/** After a failure there is no value. */
export interface RequestState<Answer> extends Loadable<Answer | null> {
  error: RequestError | null;
  /** The last request. */
  request: object | null;
  /** The number of the last load or reset. Responses to older loads are ignored. */
  ticket: number;
}

export const NOT_ASKED: RequestState<never> = { ...notLoaded(null), error: null, request: null, ticket: 0 };

export const REQUESTS_FEATURE = 'structure-requests';

let lastTicket = 0;
const withTicket = <More extends object>(more: More) => ({ payload: { ...more, ticket: ++lastTicket } });

/** The actions, the reducer and the selector of one kind of request. `type` is the start of its actions' types. */
export function requestSlice<Request extends object, Answer>(type: string) {
  const load = createAction(type, (request: Request) => withTicket({ request: { ...request } }));
  const reset = createAction(`${type} Reset`, () => withTicket({}));
  const success = createAction(`${type} Success`, withPayload<{ ticket: number; answer: Answer }>());
  /** `cause` is the original error, for the form that has sent the request. */
  const fail = createAction(`${type} Fail`, withPayload<{ ticket: number; error: RequestError; cause: unknown }>());
  return {
    type,
    select: (state: object): RequestState<Answer> =>
      (state as { [REQUESTS_FEATURE]?: Record<string, RequestState<Answer>> })[REQUESTS_FEATURE]?.[type] ?? NOT_ASKED,
    load,
    reset,
    success,
    fail,
    reducer: createReducer<RequestState<Answer>>(
      NOT_ASKED,
      on(load, (state, { payload }) => ({ ...loading(state), loaded: false, ...payload })),
      on(reset, (_state, { payload }) => ({ ...NOT_ASKED, ...payload })),
      on(success, (state, { payload: { ticket, answer } }) =>
        ticket === state.ticket ? { ...state, ...loaded(answer), error: null } : state,
      ),
      on(fail, (state, { payload: { ticket, error } }) =>
        ticket === state.ticket ? { ...failed(state, error), error, value: null } : state,
      ),
    ),
  };
}

export type RequestSlice<Request extends object, Answer> = ReturnType<typeof requestSlice<Request, Answer>>;
/** A slice of which only the state is read, so the type of its requests doesn't matter. */
export type ReadableSlice<Answer> = Pick<RequestSlice<never, Answer>, 'select'>;

/** The structure that a request changes, or one of whose positions. */
function structureOf(request: object): string | undefined {
  const { structureId, data } = request as { structureId?: string; data?: { structureId?: string } };
  return structureId ?? data?.structureId;
}

/**
 * What happens to earlier requests of the same slice:
 * - `write`: the new one waits for them, and none is dropped. Writes that name the same structure also wait for each
 *   other, so that it isn't published without a unit that is still being added.
 * - `each`: they go on at the same time.
 * - `latest`: they are cancelled, also by a reset. A request may emit several times, as polling does.
 */
export type RequestMode = 'write' | 'each' | 'latest';

/** The effect that sends a slice's requests. `send` may inject services. */
export const requestEffect = <Request extends object, Answer>(
  slice: RequestSlice<Request, Answer>,
  mode: RequestMode,
  send: (request: Request) => Observable<Answer | null>,
) =>
  createEffect(
    (): Observable<Action> => {
      const actions = inject(Actions);
      const injector = inject(EnvironmentInjector);
      const settle = injectSettle();
      const queueWrites = injectWriteQueue();
      const answerTo = ({ request, ticket }: { request: Request; ticket: number }) => {
        const fail = (cause: unknown) => slice.fail({ ticket, error: toRequestError(cause), cause });
        return settle(
          defer(() => runInInjectionContext(injector, () => send(request))),
          answer => (answer ? slice.success({ ticket, answer }) : fail(emptyAnswer())),
          fail,
        );
      };
      if (mode === 'latest')
        return actions.pipe(
          ofType(slice.load, slice.reset),
          switchMap(({ payload }) => ('request' in payload ? answerTo(payload) : EMPTY)),
        );
      const loads$ = actions.pipe(ofType(slice.load));
      if (mode === 'each') return loads$.pipe(mergeMap(({ payload }) => answerTo(payload)));
      return loads$.pipe(
        queueWrites(
          ({ payload }) => answerTo(payload),
          ({ payload }) => {
            const structureId = structureOf(payload.request);
            return structureId && `structure ${structureId}`;
          },
        ),
      );
    },
    { functional: true },
  );
