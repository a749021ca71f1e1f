import type { SeenHours } from '../../seen-hours';
import type { PtaAttestationState, PtaWorkSummary } from './pta-timesheets-api';

/** Whose timesheet, and its first and last day as "YYYY-MM-DD". */
export interface PtaTimesheetParams {
  empName: string;
  startDate: string;
  endDate: string;
}

/** The minutes of some days of a timesheet, by their ids, as the page showed them when the user decided on these days. */
export interface PtaSeenDays extends PtaTimesheetParams {
  minutes: SeenHours;
}

/** What the page shows of a premium; not all users may see the rate. */
export type PtaPremiumField = 'minutes' | 'rate';

/** Only the page of a single day shows premiums. */
export const minutesById = (days: readonly PtaWorkSummary[], premiumFields: PtaPremiumField[] = []): SeenHours =>
  Object.fromEntries(
    days.flatMap(({ id, wrkMins, premiums }) => [
      [id, wrkMins],
      ...premiumFields.map(field => [
        `${id} ${field}`,
        (premiums ?? []).reduce((sum, premium) => sum + (premium[field] ?? 0), 0),
      ]),
    ]),
  );

export interface PtaEmployeeTimesheet extends PtaTimesheetParams {
  id: string;
  workSummaries: PtaWorkSummary[];
  totalMinsWorked: number;
  /** A translation key; empty if there is no time on the timesheet. */
  statusLabel: string;
}

/** What the list of a team shows. */
export const minutesByName = (timesheets: readonly PtaEmployeeTimesheet[]): SeenHours =>
  Object.fromEntries(timesheets.map(({ empName, totalMinsWorked }) => [empName, totalMinsWorked]));

interface Totalled<T> {
  minutes: number;
  details: T[];
}

/** The minutes of a period, by hour type and by time code. */
export interface PtaCodeSummary {
  id: string;
  hourType: Totalled<{ hourType: string } & Totalled<{ timeCode: string; minutes: number }>>;
  timeCode: Totalled<{ timeCode: string } & Totalled<{ hourType: string; minutes: number }>>;
}

export const ptaTimesheetId = ({ empName, startDate, endDate }: PtaTimesheetParams) =>
  [empName, startDate, endDate].join('|');

/** "YYYY-MM-DD", the same on every device. */
export const workDayOf = ({ workDate }: Pick<PtaWorkSummary, 'workDate'>) =>
  (typeof workDate === 'number' ? new Date(workDate).toISOString() : workDate).slice(0, 10);

export const absenceOf = ({ absentTimeCode: code }: PtaWorkSummary) =>
  typeof code === 'string' ? { name: code, locName: code } : code;

/** Days off need no attention. */
export const hasEntries = (day: PtaWorkSummary) =>
  !!day.wrkMins || [day.clocks?.clocks, day.workDetails, day.premiums, day.exceptions].some(list => list?.length);

export const canBeAuthorized = ({ readOnly, exceptions }: PtaWorkSummary) => !readOnly && !exceptions?.length;

export const isAttested = ({ timeAttestation }: PtaWorkSummary, ...states: PtaAttestationState[]) =>
  states.some(state => state === timeAttestation?.state.name.toUpperCase());

export const awaitsAttestation = (day: PtaWorkSummary) => isAttested(day, 'PENDING', 'SHOWN');

/** The errors of some days, and how many of the days need attention. */
export function countStatuses(days: readonly PtaWorkSummary[]) {
  const count = (state: PtaAttestationState) => days.filter(day => isAttested(day, state)).length;
  return {
    errorCount: days.flatMap(({ exceptions }) => exceptions ?? []).filter(({ error }) => error).length,
    rejectedCount: count('REJECT'),
    pendingCount: count('PENDING'),
    shownCount: count('SHOWN'),
    unauthorizedCount: days.filter(day => hasEntries(day) && !day.authorized).length,
  };
}

export function getStatusLabel(workSummaries: readonly PtaWorkSummary[]): string {
  const used = workSummaries.filter(hasEntries);
  if (!used.length) return '';
  return used.every(({ authorized }) => authorized) ? 'pta.mob_authorize' : 'pta.mob_unauthorized';
}
