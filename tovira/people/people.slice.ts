/*
 * Keeps the records that are loaded for each employee, in one store feature beside the reducers of
 * two other slices. Each set made by `personRecords` supplies a load action, a reducer and a
 * selector by employee id. The selectors further down read one employee's entry and shape it for
 * display; they never start a load themselves.
 */
import { Injectable, inject } from '@angular/core';
import { Actions, ofType } from '@ngrx/effects';
import { combineReducers, createFeature, createSelector, type Action } from '@ngrx/store';
import { PeopleReinitialize, type EmployeeId, type EmploymentInfo } from '@tovira/core/people';
import type { EmergencyContactView } from './contacts/emergency-contacts.service';
import type { JobHistoryRecord } from './history/history-api';
import { withCurrencies } from './history/history-items';
import { jobReferenceReducers } from './job/job-reference.slice';
import type { License } from './licenses/licenses-api';
import { personRecords } from './records/person-records';
import type { NamePronunciation } from './records/records-api';
import type { Termination } from './termination/termination-api';
import { editTerminationReducer } from './termination/termination-lists.slice';

/**
 * The second argument of each set equals the key of its reducer in `slices`, so rename the two
 * together.
 */
export const contactRecords = personRecords<EmergencyContactView[]>('Emergency Contacts', 'contacts');
export const employmentRecords = personRecords<EmploymentInfo>('Employment', 'employment');
export const jobHistoryRecords = personRecords<JobHistoryRecord[]>('Job History', 'jobHistory');
export const licenseRecords = personRecords<License[]>('Licenses', 'licenses');
export const pronunciationRecords = personRecords<NamePronunciation>('Name Pronunciation', 'namePronunciation');
export const terminationRecords = personRecords<Termination>('Termination', 'termination');

const slices = combineReducers({
  ...jobReferenceReducers,
  editTermination: editTerminationReducer,
  contacts: contactRecords.reducer,
  employment: employmentRecords.reducer,
  jobHistory: jobHistoryRecords.reducer,
  licenses: licenseRecords.reducer,
  namePronunciation: pronunciationRecords.reducer,
  termination: terminationRecords.reducer,
});

export type PeopleRecordsState = ReturnType<typeof slices>;

/** The records behind a person's hub. Who people are is kept by the people store in `core/people`. */
export const peopleRecordsFeature = createFeature({
  name: 'people',
  // On `PeopleReinitialize` the reducers get undefined as their state, so each one starts from its
  // initial state and the records of all employees go at once.
  reducer: (state: PeopleRecordsState | undefined, action: Action) =>
    slices(action.type === PeopleReinitialize.type ? undefined : state, action),
});

export const LoadEmergencyContacts = contactRecords.load;

/** Undefined until the contacts have been loaded. */
export const getEmployeeEmergencyContacts = ({ eeid }: { eeid: EmployeeId }) =>
  createSelector(contactRecords.select(eeid), entry => entry?.value);

interface OfEmployee {
  employeeId: EmployeeId;
}

/**
 * Null both before anything is loaded and when the loaded employment has no job info. Each call
 * makes a new selector with its own memory, so keep the selector instead of calling this again for
 * each read.
 */
export const getJobInfoByEmployeeId = ({ employeeId }: OfEmployee) =>
  createSelector(employmentRecords.select(employeeId), entry => entry?.value?.jobInfo ?? null);
export const getSalaryInfoByEmployeeId = ({ employeeId }: OfEmployee) =>
  createSelector(employmentRecords.select(employeeId), entry => entry?.value?.salaryInfo ?? null);

/**
 * Null without an entry; otherwise only `value` is replaced and the rest of the entry stays. The
 * currency comes from the employment records, so it is undefined until those are loaded too.
 */
export const getJobHistoryByEmployeeId = ({ employeeId }: OfEmployee) =>
  createSelector(jobHistoryRecords.select(employeeId), getSalaryInfoByEmployeeId({ employeeId }), (entry, salary) =>
    entry ? { ...entry, value: entry.value && withCurrencies(entry.value, salary?.currencyCode) } : null,
  );
/**
 * Compares as text, because `recordId` is a string: a `historyId` of 42 matches '42' but not
 * '042'.
 */
export const getJobHistoryRecordById = ({ employeeId, recordId }: OfEmployee & { recordId: string }) =>
  createSelector(
    getJobHistoryByEmployeeId({ employeeId }),
    entry => entry?.value?.find(({ historyId }) => String(historyId) === recordId) ?? null,
  );

@Injectable({ providedIn: 'root' })
export class CommonPeopleService {
  /**
   * `Actions` emits after the reducers have run, so subscribers find the records already reset.
   */
  readonly onResetPeopleState = inject(Actions).pipe(ofType(PeopleReinitialize));
}
