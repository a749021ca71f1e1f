/*
 * Joins the reducers of the separate kinds of records into one store feature named 'people'. A
 * reset action takes all of them back to their beginning together, and the service offers the same
 * action as a stream for code outside the reducers.
 */
import { Injectable, inject } from '@angular/core';
import { Actions, ofType } from '@ngrx/effects';
import { combineReducers, createFeature, type Action } from '@ngrx/store';
import { PeopleReinitialize } from '@tovira/core/people';
import { contactRecords } from './contacts/emergency-contacts.store';
import { employmentReducers } from './employment/employment.store';
import { jobHistoryReducer } from './history/job-history.store';
import { jobReferenceReducers } from './job/job-reference.store';
import { licenseRecords } from './licenses/licenses.service';
import { pronunciationRecords } from './pronunciation/name-pronunciation.service';
import { editTerminationReducer, terminationRecords } from './termination/termination.store';

const slices = combineReducers({
  ...employmentReducers,
  ...jobReferenceReducers,
  jobHistory: jobHistoryReducer,
  contacts: contactRecords.reducer,
  namePronunciation: pronunciationRecords.reducer,
  licenses: licenseRecords.reducer,
  termination: terminationRecords.reducer,
  editTermination: editTerminationReducer,
});

export type PeopleRecordsState = ReturnType<typeof slices>;

/** The records behind the hub. Who people are is kept by the people store of the core. */
export const peopleRecordsFeature = createFeature({
  name: 'people',
  // With undefined as their state, the reducers start from their initial values, so a slice added
  // above is reset without code of its own.
  reducer: (state: PeopleRecordsState | undefined, action: Action) =>
    slices(action.type === PeopleReinitialize.type ? undefined : state, action),
});

@Injectable({ providedIn: 'root' })
export class CommonPeopleService {
  /**
   * Emits for resets from the moment of subscribing; earlier ones aren't repeated.
   */
  readonly onResetPeopleState = inject(Actions).pipe(ofType(PeopleReinitialize));
}
