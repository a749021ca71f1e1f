/*
 * Ties each set of per-person records from the slice to the service call that fetches it. An
 * effect gives `loadRecords` one set and a function that turns an employee id into a request. The
 * effects share no state and don't rely on one another. Callers never use this class directly:
 * they dispatch a set's load action and read the result through its selector.
 */
import { Injectable, inject } from '@angular/core';
import { createEffect } from '@ngrx/effects';
import { PLEmployeeService } from '@tovira/core/people';
import { EmergencyContactsService } from './contacts/emergency-contacts.service';
import { PelloraJobHistoryService } from './history/job-history.service';
import { LicensesService } from './licenses/licenses.service';
import * as People from './people.slice';
import { NamePronunciationService } from './pronunciation/name-pronunciation.service';
import { loadRecords } from './records/person-records';
import { TerminationService } from './termination/termination.service';

/** Loads the records that `people.slice.ts` keeps for each employee. */
@Injectable()
export class PeopleRecordsEffects {
  private readonly contacts = inject(EmergencyContactsService);
  private readonly employees = inject(PLEmployeeService);
  private readonly jobHistory = inject(PelloraJobHistoryService);
  private readonly licenses = inject(LicensesService);
  private readonly pronunciations = inject(NamePronunciationService);
  private readonly terminations = inject(TerminationService);

  /**
   * NgRx runs the function given to `createEffect` at once, while the fields are being set, so
   * `loadRecords` is called in an injection context. The inner arrow touches the service only when
   * it gets an id.
   */
  readonly contacts$ = createEffect(() => loadRecords(People.contactRecords, id => this.contacts.getList(id)));
  readonly employment$ = createEffect(() =>
    loadRecords(People.employmentRecords, id => this.employees.getEmploymentInfo(id)),
  );
  readonly jobHistory$ = createEffect(() =>
    loadRecords(People.jobHistoryRecords, id => this.jobHistory.getEmployeeJobHistory(id)),
  );
  readonly licenses$ = createEffect(() => loadRecords(People.licenseRecords, id => this.licenses.getList(id)));
  readonly namePronunciation$ = createEffect(() =>
    loadRecords(People.pronunciationRecords, id => this.pronunciations.getNamePronunciation(id)),
  );
  readonly termination$ = createEffect(() => loadRecords(People.terminationRecords, id => this.terminations.get(id)));
}
