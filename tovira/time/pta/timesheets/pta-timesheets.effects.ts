/*
 * Listens for the load actions of the shared tables, calls the API and dispatches the results or
 * the error. The transaction types are fetched in one request, and only while the store doesn't
 * have them. The transfer lists are read page by page, with an action for each page, so the tables
 * grow while later pages are still on their way.
 */
import { Injectable, inject } from '@angular/core';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { EMPTY, exhaustMap, expand, filter, switchMap } from 'rxjs';
import { clockStatuses } from '../clock-statuses';
import { PtaLookupPath, type PtaTransactionType } from '../pta-api';
import { selectPtaUser } from '../user-context/pta-user-context.slice';
import * as Tables from './pta-timesheet-tables.slice';
import { PtaTimesheetsApiService } from './pta-timesheets-api.service';

const TRANSFER_PAGE_SIZE = 100;

/**
 * Known clock types get their translation key; others show the name that the server gives them.
 */
const withLabel = (type: PtaTransactionType) => ({
  ...type,
  label: clockStatuses.find(status => status.type === type.name)?.label ?? type.locName,
});

/** Fills the tables that the clock and the timesheets share. */
@Injectable()
export class PtaTimesheetsEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly settle = injectSettle();
  /**
   * With `exhaustMap`, a trigger that comes while its table is loading is ignored instead of
   * starting again at the first page. This field must stay above the `loadTransfer…` fields, whose
   * initializers already use it.
   */
  private readonly loadOnceOn = injectLoadOn(run => exhaustMap(run));
  private readonly api = inject(PtaTimesheetsApiService);
  private readonly typesLoaded = this.store.selectSignal(Tables.selectPtaTransactionTypesLoaded);
  private readonly user = this.store.selectSignal(selectPtaUser);

  /**
   * The flag is read when the action arrives, so dispatching it again after a success costs no
   * request. After a failure it is still false, and the next action tries again.
   */
  readonly loadTransactionTypes$ = createEffect(() =>
    this.actions.pipe(
      ofType(Tables.LoadPtaTransactionTypes),
      filter(() => !this.typesLoaded()),
      switchMap(() =>
        this.settle(
          this.api.getTransactionTypes(),
          types => Tables.LoadPtaTransactionTypesSuccess({ transactionTypes: types.map(withLabel) }),
          err => Tables.LoadPtaTransactionTypesFail({ err }),
          'PtaTimesheetsEffects: Error loading Transaction Types',
        ),
      ),
    ),
  );

  readonly loadTransferJobs$ = this.loadTable(Tables.LoadPtaTransferJobs, 'jobs', 'JOB');
  readonly loadTransferDepartments$ = this.loadTable(Tables.LoadPtaTransferDepartments, 'departments', 'DEPARTMENT');
  readonly loadTransferDockets$ = this.loadTable(Tables.LoadPtaTransferDockets, 'dockets', 'DOCKET');
  readonly loadTransferProjects$ = this.loadTable(Tables.LoadPtaTransferProjects, 'projects', 'PROJECT');
  readonly loadTransferTimecodes$ = this.loadTable(Tables.LoadPtaTransferTimecodes, 'timecodes', 'TIMECODE');

  /** Loads all pages one after the other, because the transfer selector only searches what is loaded. */
  private loadTable(trigger: Action & (() => Action), table: Tables.PtaTransferTable, fieldName: string) {
    // The user is read for each page and not when the effect is created, when there may be none
    // yet. Without an employee, name and id are undefined.
    const pageFrom = (index: number) => {
      const { name, id } = this.user()?.employee ?? {};
      const path = PtaLookupPath[table];
      return this.api.getLookupData(fieldName, path, name, new Date(), id, null, index, TRANSFER_PAGE_SIZE);
    };
    // With 250 records the pages start at 0, 100 and 200, and the last one ends it as `hasMore` is
    // false. The check of `entities.length` matters as well: after an empty page the next index
    // would be the same, and the loading would never end.
    return this.loadOnceOn(
      trigger,
      () =>
        pageFrom(0).pipe(
          expand(({ hasMore, index, entities }) =>
            hasMore && entities.length ? pageFrom(index + entities.length) : EMPTY,
          ),
        ),
      page => Tables.PtaTransferPageLoaded({ table, page }),
      error => Tables.LoadPtaTransferPageFail({ table, error }),
      `PtaTimesheetsEffects: Error loading ${table}`,
    );
  }
}
