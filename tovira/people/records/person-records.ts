/*
 * Builds the store parts for a kind of record that is loaded per employee, and the effect that
 * fills them. `load` marks the employee's entry as loading, `loadRecords` sends the request, and
 * its result returns as `success` or `fail` with the same `eeid`, so that the reducer updates the
 * right entry. Entries of other employees are left as they are.
 */
import { inject } from '@angular/core';
import { withPayload } from '@frame/contracts';
import { failed, loaded, loading, notLoaded, type Loadable } from '@frame/state/loadable';
import { injectSettle } from '@frame/state/settle';
import { Actions, ofType } from '@ngrx/effects';
import { createAction, createReducer, on } from '@ngrx/store';
import type { EmployeeId } from '@tovira/core/people';
import { withEntry, type ByKey } from '@tovira/core/state/by-key';
import { groupBy, mergeMap, switchMap, type Observable } from 'rxjs';

/**
 * The value is undefined until a first load has succeeded.
 */
type Records<Value> = ByKey<Loadable<Value | undefined>>;

/** The actions, reducer and selector of one kind of record, kept for each employee in a slice of the feature "people". */
export function personRecords<Value>(source: string, slice: string) {
  // The action types are built from `source`, so two kinds of record need different ones.
  // Otherwise each reducer would also react to the other's actions.
  const load = createAction(`[${source}] Load`, withPayload<{ eeid: EmployeeId }>());
  const success = createAction(`[${source}] Load Success`, withPayload<{ eeid: EmployeeId; value: Value }>());
  const fail = createAction(`[${source}] Load Fail`, withPayload<{ eeid: EmployeeId; error: unknown }>());
  // The starting point for an employee who has no entry yet.
  const none = notLoaded<Value | undefined>(undefined);
  return {
    load,
    success,
    fail,
    reducer: createReducer<Records<Value>>(
      {},
      on(load, (state, { payload: { eeid } }) => withEntry(state, eeid, none, loading)),
      on(success, (state, { payload: { eeid, value } }) => withEntry(state, eeid, none, () => loaded(value))),
      on(fail, (state, { payload: { eeid, error } }) => withEntry(state, eeid, none, entry => failed(entry, error))),
    ),
    // Gives undefined if the feature, the slice or the employee's entry doesn't exist yet.
    select: (eeid: EmployeeId) => (state: object) =>
      (state as { people?: Record<string, Records<Value>> }).people?.[slice]?.[eeid],
  };
}

/** For an effect: sends a request for each load action. A newer one for the same employee cancels the older. */
export function loadRecords<Value>(
  records: ReturnType<typeof personRecords<Value>>,
  read: (eeid: EmployeeId) => Observable<Value>,
) {
  const settle = injectSettle();
  // Must be called in an injection context. The inner `switchMap` works on one employee's group:
  // after loads for A, B and A, the first request for A is cancelled and that for B goes on. A
  // single `switchMap` for all would cancel B too and leave its entry loading.
  return inject(Actions).pipe(
    ofType(records.load),
    groupBy(({ payload }) => payload.eeid),
    mergeMap(
      switchMap(({ payload: { eeid } }) =>
        settle(
          read(eeid),
          value => records.success({ eeid, value }),
          error => records.fail({ eeid, error }),
        ),
      ),
    ),
  );
}
