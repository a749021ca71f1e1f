/*
 * Supplies the outcome toasts with the period and the name that a write was about.
 */
import { inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { AuthorizePtaTeam, selectPtaEmployeeTimesheets, selectPtaTeamTimesheets } from '@tovira/time/pta';
import { injectOutcomeToasts } from '../outcome-toasts';
import { injectEmployeeName } from './forms/employee-name';

export function injectPtaOutcomeToasts() {
  const store = inject(Store);
  const timesheets = store.selectSignal(selectPtaEmployeeTimesheets);
  const teams = store.selectSignal(selectPtaTeamTimesheets);
  const employeeName = injectEmployeeName();
  const isForTeam = (write: { type: string }): write is ReturnType<typeof AuthorizePtaTeam> =>
    write.type === AuthorizePtaTeam.type;
  // A team write brings its own query, so its toast keeps the right period even if another team is
  // on screen by then. Other writes take the timesheet that is current when this callback runs.
  // The name stays undefined if the team isn't in the loaded list.
  return injectOutcomeToasts(write => {
    if (!isForTeam(write)) return { ...timesheets().current, name: employeeName() };
    const { query } = write.payload;
    return { ...query, name: teams().teams.value.find(({ name }) => name === query.teamName)?.locName };
  });
}
