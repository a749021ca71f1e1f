import type { HttpResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { requiredList } from '@frame/http';
import { injectSettle } from '@frame/state/settle';
import { Actions, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { filter, groupBy, map, mergeMap, startWith, switchMap, takeUntil, type Observable } from 'rxjs';
import { NEXT_CURSOR } from '../knowledge-base-api';
import type { ListAddress, RecordAddress } from './knowledge-base-addresses';
import * as Hrsd from './knowledge-base.actions';
import { knowledgeBaseFeature, listAt } from './knowledge-base.slice';

type Trigger<Payload> = { type: string } & ((payload: never) => { payload: Payload });
type PageAnswer = Observable<HttpResponse<unknown[]>>;

/**
 * For the effects that load HR help's lists and records: sends the request that belongs to each trigger and reports
 * how it went, with the address in the store. A newer load of a list or record replaces the older one; loads of
 * different ones run side by side.
 */
export function injectLoads() {
  const actions = inject(Actions);
  const settle = injectSettle();
  const lists = inject(Store).selectSignal(knowledgeBaseFeature.selectLists);

  const payloadsOf = <Payload>(trigger: Trigger<Payload>): Observable<Payload> =>
    actions.pipe(
      ofType<Action & { payload: Payload }>(trigger.type),
      map(({ payload }) => payload),
    );

  /** @param failure what a further page logs when it fails; a first page has none */
  const page = (address: ListAddress, answer$: PageAnswer, failure?: string): Observable<Action> => {
    const isFirst = !failure;
    return settle(
      answer$,
      answer =>
        Hrsd.PageLoaded({ ...address, isFirst, rows: requiredList(answer), next: answer.headers.get(NEXT_CURSOR) }),
      error => Hrsd.PageFailed({ ...address, error }),
      failure,
    ).pipe(startWith(Hrsd.PageRequested({ ...address, isFirst })));
  };

  return {
    payloadsOf,

    record: <Payload>(asked$: Observable<Payload>, plan: (payload: Payload) => [RecordAddress, Observable<unknown>]) =>
      newestOfEach(asked$.pipe(map(plan)), (address, answer$) =>
        settle(
          answer$,
          value => Hrsd.RecordLoaded({ ...address, value }),
          error => Hrsd.RecordFailed({ ...address, error }),
        ).pipe(startWith(Hrsd.RecordRequested(address))),
      ),

    firstPage: <Payload>(trigger: Trigger<Payload>, plan: (payload: Payload) => [ListAddress, PageAnswer]) =>
      newestOfEach(payloadsOf(trigger).pipe(map(plan)), (address, answer$) => page(address, answer$)),

    nextPage: <Payload>(
      trigger: Trigger<Payload>,
      failure: string,
      addressOf: (payload: Payload) => ListAddress,
      ask: (payload: Payload, cursor: string) => PageAnswer,
    ): Observable<Action> => {
      const plans$ = payloadsOf(trigger).pipe(
        mergeMap((payload): [ListAddress, PageAnswer][] => {
          const address = addressOf(payload);
          const cursor = listAt(lists(), address)?.next;
          return cursor ? [[address, ask(payload, cursor)]] : [];
        }),
      );
      return newestOfEach(plans$, (address, answer$) => {
        // After a fresh first page, this one would leave a gap or repeat rows.
        const restarts$ = payloadsOf(Hrsd.PageRequested).pipe(
          filter(({ list, key, isFirst }) => isFirst && list === address.list && key === address.key),
        );
        return page(address, answer$, failure).pipe(takeUntil(restarts$));
      });
    },
  };
}

function newestOfEach<Address, Answer>(
  plans$: Observable<[Address, Answer]>,
  run: (address: Address, answer: Answer) => Observable<Action>,
): Observable<Action> {
  return plans$.pipe(
    groupBy(([address]) => JSON.stringify(address)),
    mergeMap(switchMap(plan => run(...plan))),
  );
}
