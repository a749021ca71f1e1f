/*
 * Maps the elements of the pta timesheet to the right that a user has on them, 'ACT' or 'VIEW'.
 * Saving an entry consults the same map, so what the app shows and what the gateway accepts stay
 * in step.
 */
import type { User } from '@stand-ins/records';
import type { PtaAccessibleElements } from '@tovira/time/pta/pta-api';
import { PTA_CODE_FIELDS, ptaFieldElement, PtaTimesheetElement } from '@tovira/time/pta/timesheets/pta-timesheets-api';

/** Employees can see rates and teams, but only managers can change and authorize them. */
export function ptaTimesheetElements({ account }: User): PtaAccessibleElements {
  const isManager = account.role !== 'employee';
  const fields = (entryType: Parameters<typeof ptaFieldElement>[0], names: readonly string[]) =>
    names.map(name => [
      ptaFieldElement(entryType, name),
      isManager || !['rate', 'team'].includes(name) ? 'ACT' : 'VIEW',
    ]);
  // An element that is missing here counts as not changeable when an entry is saved, even for
  // managers, such as the team of a premium.
  return Object.fromEntries([
    ...Object.values(PtaTimesheetElement)
      .filter(element => isManager || element !== PtaTimesheetElement.authorize)
      .map(element => [element, 'ACT']),
    ...fields('Clocks', ['date', 'time', 'type', 'data']),
    ...fields('WorkDetails', ['startTime', 'endTime', 'hours', 'rate', ...PTA_CODE_FIELDS]),
    ...fields('ElapsedDetails', ['hours', ...PTA_CODE_FIELDS]),
    ...fields('Premiums', ['hours', 'rate', 'timecode', 'job', 'department']),
  ]) as PtaAccessibleElements;
}
