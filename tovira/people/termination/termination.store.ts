/*
 * Holds the state of terminations together with the service and the effect that fill it. Records
 * and form lists take different paths: a load action makes the effect call the service for a
 * record, while the lists are requested by calling the service, which stores them itself. Saving
 * goes through the shared change service, which is given the request and the actions that reload
 * the data.
 */
import { Injectable, inject } from '@angular/core';
import { withPayload } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { createEffect } from '@ngrx/effects';
import { Store, createAction, createReducer, createSelector, on } from '@ngrx/store';
import { EmployeeApiLoadEmployee, type Code, type EmployeeId } from '@tovira/core/people';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { forkJoin, of, tap, type Observable } from 'rxjs';
import { loadRecords, personRecords } from '../records/person-records';
import { RecordChangesService } from '../records/record-changes.service';
import { addressOf } from '../records/record-page';
import { TerminationPath, type Termination, type TerminationChange, type TerminationTypes } from './termination-api';

/**
 * The load action, the selector by id and the effect below all come from this one definition, so
 * they agree on where a record is kept.
 */
export const terminationRecords = personRecords<Termination>('Termination', 'termination');

export interface TerminationLists {
  types: TerminationTypes;
  cobraQualifyingReasons: Code[];
  roeReasons: Code[];
}

interface EditTerminationState extends Partial<Omit<TerminationLists, 'types'>> {
  terminationTypes?: Record<string, TerminationTypes | undefined>;
}

/**
 * Not exported: the lists get into the store only through getLists.
 */
const TerminationListsLoaded = createAction(
  '[Termination API] Lists Loaded',
  withPayload<TerminationLists & { countryCode: string }>(),
);

/**
 * The state starts empty rather than with empty lists, because getLists takes an empty array for a
 * loaded list. An answer for a second country adds its types to those of the first and replaces
 * both reason lists.
 */
export const editTerminationReducer = createReducer<EditTerminationState>(
  {},
  on(TerminationListsLoaded, (state, { payload: { countryCode, types, ...reasons } }) => ({
    ...reasons,
    terminationTypes: { ...state.terminationTypes, [countryCode]: types },
  })),
);

/**
 * The state is typed as a plain object, so the optional steps cover an application state without
 * people.
 */
const selectEdit = (state: object) =>
  (state as { people?: { editTermination: EditTerminationState } }).people?.editTermination;
/**
 * The country is fixed when the selector is created. An unknown country gives undefined, which
 * makes getLists ask the gateway.
 */
export const selectTerminationTypes = ({ countryCode }: { countryCode: string }) =>
  createSelector(selectEdit, edit => edit?.terminationTypes?.[countryCode]);
export const selectCobraQualifyingReasons = createSelector(selectEdit, edit => edit?.cobraQualifyingReasons);
export const selectRoeReasons = createSelector(selectEdit, edit => edit?.roeReasons);

@Injectable({ providedIn: 'root' })
export class TerminationService {
  private readonly gateway = inject(GatewayClient);
  private readonly store = inject(Store);
  private readonly changes = inject(RecordChangesService);

  get(id: EmployeeId): Observable<Termination> {
    return this.gateway.get(TerminationPath.record, addressOf(id));
  }

  /** Asks the gateway once for each country. */
  getLists(countryCode: string): Observable<TerminationLists> {
    // The three values are read once, as they are now. Later changes of the store don't reach the
    // returned observable.
    const types = this.store.selectSignal(selectTerminationTypes({ countryCode }))();
    const cobraQualifyingReasons = this.store.selectSignal(selectCobraQualifyingReasons)();
    const roeReasons = this.store.selectSignal(selectRoeReasons)();
    if (types && cobraQualifyingReasons && roeReasons) return of({ types, cobraQualifyingReasons, roeReasons });
    // The requests start on subscription and run side by side. The lists are stored only after all
    // of them have answered, so a failure never leaves a part of them in the store.
    return forkJoin({
      types: this.gateway.get<TerminationTypes>(TerminationPath.types, { params: { countryCode } }),
      cobraQualifyingReasons: this.gateway.get<Code[]>(TerminationPath.cobraReasons),
      roeReasons: this.gateway.get<Code[]>(TerminationPath.roeReasons),
    }).pipe(tap(lists => this.store.dispatch(TerminationListsLoaded({ countryCode, ...lists }))));
  }

  /**
   * Sends the whole change as it was given, without reading the record first.
   */
  save(id: EmployeeId, data: TerminationChange): Promise<void> {
    return this.changes.submit({
      id,
      jobCode: WorkflowJobCode.Termination,
      data,
      // A function, because the approvers are known only when the change service calls it.
      send: approvers => this.gateway.put(TerminationPath.record, { data, approvers }, addressOf(id)),
      reload: () => [terminationRecords.load({ eeid: id }), EmployeeApiLoadEmployee({ id })],
    });
  }
}

/**
 * Has no providedIn, so it must be registered with the effects of the application or a route
 * before load actions have any result.
 */
@Injectable()
export class TerminationEffects {
  private readonly terminations = inject(TerminationService);

  /**
   * The service is called only when loadRecords passes an id, not when the effect is created.
   */
  readonly load$ = createEffect(() => loadRecords(terminationRecords, id => this.terminations.get(id)));
}
