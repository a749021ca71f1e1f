import { inject } from '@angular/core';
import { withPayload } from '@frame/contracts';
import { Actions, ofType } from '@ngrx/effects';
import { createAction, createReducer, on } from '@ngrx/store';
import { type EmployeeId } from '@tovira/core/people';
import { injectSettle } from '@tovira/core/state/settle';
import { failed, loaded, loading, notLoaded, type Loadable } from '@tovira/core/state/loadable';
import { groupBy, mergeMap, switchMap, type Observable } from 'rxjs';

export type ByKey<Value> = Readonly<Record<string, Loadable<Value | undefined> | undefined>>;

/** The actions, reducer and selector of one kind of record, kept for each employee in a slice of the feature "people". */
export function personRecords<Value>(source: string, slice: string) {
  const load = createAction(`[${source}] Load`, withPayload<{ eeid: EmployeeId }>());
  const success = createAction(`[${source}] Load Success`, withPayload<{ eeid: EmployeeId; value: Value }>());
  const fail = createAction(`[${source}] Load Fail`, withPayload<{ eeid: EmployeeId; error: unknown }>());
  const entry = (state: ByKey<Value>, eeid: EmployeeId) => state[eeid] ?? notLoaded(undefined);
  return {
    load,
    success,
    fail,
    reducer: createReducer<ByKey<Value>>(
      {},
      on(load, (state, { payload: { eeid } }) => ({ ...state, [eeid]: loading(entry(state, eeid)) })),
      on(success, (state, { payload: { eeid, value } }) => ({ ...state, [eeid]: loaded(value) })),
      on(fail, (state, { payload: { eeid, error } }) => ({ ...state, [eeid]: failed(entry(state, eeid), error) })),
    ),
    select: (eeid: EmployeeId) => (state: object) =>
      (state as { people?: Record<string, ByKey<Value>> }).people?.[slice]?.[eeid],
  };
}

/** For an effect: answers each load action. A newer one for the same employee cancels the older. */
export function loadRecords<Value>(
  records: ReturnType<typeof personRecords<Value>>,
  read: (eeid: EmployeeId) => Observable<Value>,
) {
  const settle = injectSettle();
  return inject(Actions).pipe(
    ofType(records.load),
    groupBy(({ payload }) => payload.eeid),
    mergeMap(loads =>
      loads.pipe(
        switchMap(({ payload: { eeid } }) =>
          settle(
            read(eeid),
            value => records.success({ eeid, value }),
            error => records.fail({ eeid, error }),
          ),
        ),
      ),
    ),
  );
}
