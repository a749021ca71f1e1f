import { Injectable, inject } from '@angular/core';
import { createEffect } from '@ngrx/effects';
import { PLEmployeeService, type EmployeeId } from '@tovira/core/people';
import { catchError, map, of, switchMap, timeout, type Observable } from 'rxjs';
import { EmergencyContactsService } from './contacts/emergency-contacts.service';
import { lacksCurrency, withCurrencies } from './history/history-items';
import { PelloraJobHistoryService } from './history/job-history.service';
import { LicensesService } from './licenses/licenses.service';
import * as People from './people.slice';
import { NamePronunciationService } from './pronunciation/name-pronunciation.service';
import { loadRecords } from './records/person-records';
import { TerminationService } from './termination/termination.service';

/** How long the employment history waits for its currency, in milliseconds. */
const LONGEST_WAIT = 5000;

/** Loads the records that `people.slice.ts` keeps for each employee. */
@Injectable()
export class PeopleRecordsEffects {
  private readonly contacts = inject(EmergencyContactsService);
  private readonly employees = inject(PLEmployeeService);
  private readonly jobHistory = inject(PelloraJobHistoryService);
  private readonly licenses = inject(LicensesService);
  private readonly pronunciations = inject(NamePronunciationService);
  private readonly terminations = inject(TerminationService);

  readonly contacts$ = createEffect(() => loadRecords(People.contactRecords, id => this.contacts.getList(id)));
  readonly employment$ = createEffect(() =>
    loadRecords(People.employmentRecords, id => this.employees.getEmploymentInfo(id)),
  );
  readonly jobHistory$ = createEffect(() =>
    loadRecords(People.jobHistoryRecords, id =>
      this.jobHistory.getEmployeeJobHistory(id).pipe(
        switchMap(records => {
          const currency$ = lacksCurrency(records) ? this.getCurrency(id) : of(undefined);
          return currency$.pipe(map(currency => withCurrencies(records, currency)));
        }),
      ),
    ),
  );
  readonly licenses$ = createEffect(() => loadRecords(People.licenseRecords, id => this.licenses.getList(id)));
  readonly namePronunciation$ = createEffect(() =>
    loadRecords(People.pronunciationRecords, id => this.pronunciations.getNamePronunciation(id)),
  );
  readonly termination$ = createEffect(() => loadRecords(People.terminationRecords, id => this.terminations.get(id)));

  /** Undefined if it can't be loaded soon: the history is then shown without a currency. */
  private getCurrency(id: EmployeeId): Observable<string | undefined> {
    return this.employees.getEmploymentInfo(id).pipe(
      timeout(LONGEST_WAIT),
      map(({ salaryInfo }) => salaryInfo?.currencyCode),
      catchError(() => of(undefined)),
    );
  }
}
