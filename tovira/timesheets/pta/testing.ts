/*
 * Supplies sample work days and a fake server that answers the requests around a timesheet.
 * `workSummary` makes the days, and `playPta` spreads them over two answers: the work summaries
 * without their attestations, by way of `answerOf`, and the attestations by themselves. Code under
 * test therefore receives the two apart, linked by their dates.
 */
import type { FakeGateway } from '@tovira/testing';
import {
  PtaFormName,
  PtaPath,
  PtaTimesheetElement,
  PtaTimesheetPath,
  type PtaAccessibleElements,
  type PtaAttestationState,
  type PtaWorkSummary,
} from '@tovira/time/pta';

/**
 * Runs from a Monday to a Sunday, in line with the first day of the week that `playPta` answers.
 */
export const WEEK = { startDate: '2031-03-03', endDate: '2031-03-09' };

/** A day of `WEEK`; the id is its day of the month. */
export const workSummary = (
  id: number,
  changes: Partial<PtaWorkSummary> = {},
  state?: PtaAttestationState,
): PtaWorkSummary => {
  // Takes an id of one digit only: 3 gives 2031-03-03, but 10 would give 2031-03-010. The ids
  // within `WEEK` are 3 to 9.
  const workDate = `2031-03-0${id}T00:00:00Z`;
  // An attestation exists only if a state is given, and its id is ten times the day's: day 4 gets
  // 40, so the two can't be confused. `changes` come last and win over everything, the attestation
  // included.
  return {
    id,
    empId: 1,
    workDate,
    wrkMins: 480,
    daily: true,
    readOnly: false,
    authorized: false,
    comments: null,
    absentTimeCode: null,
    clocks: null,
    ...(state && {
      timeAttestation: {
        id: id * 10,
        startWorkDate: workDate,
        state: { name: state },
        comment: 'Too few',
        lastUpdated: workDate,
      },
    }),
    ...changes,
  };
};

/**
 * Blanks the attestations in copies of the days, so the same days can still supply them to the
 * other answer.
 */
export const answerOf = (workSummaries: PtaWorkSummary[]) => ({
  from: `${WEEK.startDate}T00:00:00Z`,
  to: `${WEEK.endDate}T00:00:00Z`,
  workSummaries: workSummaries.map(day => ({ ...day, timeAttestation: undefined })),
});

/** The signed-in user is "E1", and may use every action unless `elements` says otherwise. */
export const playPta =
  (days: PtaWorkSummary[], elements: PtaAccessibleElements = {}) =>
  (server: FakeGateway) =>
    server
      .on('GET', PtaPath.currentUser, { name: 'ida', employee: { id: 1, name: 'E1' } })
      .on('GET', PtaPath.userLocale, { time12h: false, firstDayOfTheWeekName: 'Monday' })
      .on('GET', PtaPath.employeeLookup, {})
      .on('GET', PtaPath.employeeIdentities, {})
      .on('GET', PtaPath.accessibleElements, {
        mapOfAccessibleFormElements: {
          [PtaFormName.TIMESHEET]: {
            ...Object.fromEntries(Object.values(PtaTimesheetElement).map(element => [element, 'ACT'])),
            ...elements,
          },
        },
      })
      .on(
        'GET',
        PtaPath.transactionTypes,
        ['ON', 'OFF', 'JOB', 'TRANSFER'].map((name, id) => ({ id, name, locName: name })),
      )
      .on('GET', PtaTimesheetPath.workSummaries, answerOf(days))
      .on(
        'GET',
        PtaTimesheetPath.attestations,
        days.flatMap(({ timeAttestation }) => timeAttestation ?? []),
      );
