/*
 * Lets employees who have left and their managers read a termination, and managers change it. A
 * person without a stored record gets a default one, built from the day on which they left. A
 * change is validated, compared with the current record and handed over for submission together
 * with callbacks that read and write the record. Writing updates the stored record and the leaving
 * date of the person, which must agree.
 */
import { hasLeft, type Person } from '@stand-ins/records';
import { WorkflowJobCode } from '@tovira/core/workflow/workflow-api';
import {
  datesFromBeForPresentation,
  type Termination,
  type TerminationAnswer,
  type TerminationChange,
  TerminationPath,
  type TerminationTypes,
  utcDayOf,
} from '@tovira/people/termination/termination-api';
import type { FastifyRequest } from 'fastify';
import { forbidden, notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { submitChange } from '../workflow';
import { changesBetween, check, codes, describe, ownOrManaged, workflowBody } from './record-rules';

/**
 * Adds to each reason the type it belongs to, so JOB becomes a reason of type V.
 */
const ofType = (terminationReasonType: string, list: Record<string, string>) =>
  codes(list).map(reason => ({ ...reason, terminationReasonType }));
const TYPES: TerminationTypes = {
  terminationTypes: codes({ V: 'Voluntary', I: 'Involuntary' }),
  terminationReasons: [
    ...ofType('V', { JOB: 'Another job', MOVE: 'Relocation', RET: 'Retirement' }),
    ...ofType('I', { END: 'End of contract', LAY: 'Layoff', PERF: 'Performance' }),
  ],
};
const COBRA_REASONS = codes({ TERM: 'End of employment', HOURS: 'Reduction of hours' });
const ROE_REASONS = codes({ A: 'Shortage of work', E: 'Quit', G: 'Retirement', M: 'Dismissal', K: '' });

/**
 * The descriptions come last so that they replace any that the client sent. They are undefined for
 * unknown codes, which the validation of a change relies on.
 */
const described = (change: TerminationChange): Termination => ({
  ...change,
  reasonDescription: describe(TYPES.terminationReasons, change.terminationReasonCode),
  typeDescription: describe(TYPES.terminationTypes, change.terminationTypeCode),
});

/**
 * The keys are the labels that the approver sees. Fields left out here, such as the COBRA ones, do
 * not appear among the listed changes.
 */
function readable(termination: Termination) {
  const day = (instant: number | null) => (instant ? utcDayOf(instant) : null);
  return {
    'Termination date': day(termination.terminationDate),
    'Last day worked': day(termination.lastDayWorked),
    'Paid through': day(termination.paidThroughDate),
    Reason: termination.reasonDescription,
    Severance: termination.eligibleForSeverance ? 'Yes' : 'No',
    Notes: termination.notes,
  };
}

export const terminationArea: MakeGatewayArea = ({ inbox }) => {
  const terminations = new Map<Person, Termination>();

  function terminationOf(request: FastifyRequest): Termination {
    const { person } = ownOrManaged(request);
    // The date on the person is needed even if a record is stored. If both dates exist,
    // terminatedOn wins.
    const day = datesFromBeForPresentation(person.terminatedOn ?? person.leftBefore);
    if (!day) throw notFound('This employee has not left.');
    return (
      terminations.get(person) ??
      described({
        terminationDate: day,
        lastDayWorked: day,
        paidThroughDate: day,
        terminationReasonCode: 'MOVE',
        terminationTypeCode: 'V',
        issueRoeReason: false,
        roeIssueReason: '',
        deactivateAutopay: true,
        eligibleForSeverance: false,
        isDirectDepositInactive: false,
        isCobraQualifyingEvent: false,
        cobraReason: '',
        cobraDate: null,
        notes: 'Moved to be nearer to family.',
      })
    );
  }

  return {
    // Managers find their former employees with the search.
    flags: (user, { people }) => ({
      ENABLE_TERMINATION_FILER:
        user.account.role === 'administrator' ||
        people.some(person => hasLeft(person) && person.managerEeid === user.eeid),
    }),
    routes(gateway) {
      gateway.get(TerminationPath.types, () => TYPES);
      gateway.get(TerminationPath.cobraReasons, () => COBRA_REASONS);
      gateway.get(TerminationPath.roeReasons, () => ROE_REASONS);
      // The record holds instants, so its four dates are converted for the answer, and the spread
      // has to come first.
      gateway.get(TerminationPath.record, (request): TerminationAnswer => {
        const termination = terminationOf(request);
        return {
          ...termination,
          terminationDate: utcDayOf(termination.terminationDate),
          lastDayWorked: utcDayOf(termination.lastDayWorked),
          paidThroughDate: utcDayOf(termination.paidThroughDate),
          cobraDate: utcDayOf(termination.cobraDate),
        };
      });
      gateway.put(TerminationPath.record, request => {
        const { person, isSelf } = ownOrManaged(request);
        // Reading one's own termination is allowed by ownOrManaged, so changing it has to be
        // refused separately.
        if (isSelf) throw forbidden('Nobody may change their own termination.');
        // This throws for somebody who has not left, so the route can only change a termination,
        // not start one.
        const before = terminationOf(request);
        const { data, approvers } = workflowBody<TerminationChange>(request);
        const after = described(data);
        check(after.reasonDescription && after.typeDescription, 'A termination needs a reason and its type.');
        const dates = [after.terminationDate, after.lastDayWorked, after.paidThroughDate, after.cobraDate];
        // The answer of the GET route has converted dates; a client that sends those back as texts
        // is stopped here.
        check(!dates.some(date => typeof date === 'string'), 'Dates must be instants.');
        // Without terminatedOn the person left an earlier employment, which may well have ended
        // before the current day of hire. The value is kept for the write callback, which must
        // update the same field.
        const isEarlier = !person.terminatedOn;
        check(
          isEarlier || after.terminationDate >= Date.parse(person.hiredOn),
          'The termination date lies before the day of hire.',
        );
        check(!after.issueRoeReason || after.roeIssueReason, 'A record of employment needs a reason.');
        // Only a different termination date asks for the manager's approval. The instants are
        // compared exactly, so another time on the same day counts as different.
        return submitChange(inbox, request, {
          jobCode: WorkflowJobCode.Termination,
          approvers,
          approval: after.terminationDate === before.terminationDate ? 'none' : 'manager',
          about: person,
          description: 'Termination of {name}',
          changeGroups: [{ name: 'Termination', changes: changesBetween(readable(before), readable(after)) }],
          record: {
            // Reads the record anew instead of returning the one from above, so changes written in
            // the meantime are seen.
            read: () => terminationOf(request),
            write(termination) {
              terminations.set(person, termination!);
              person[isEarlier ? 'leftBefore' : 'terminatedOn'] = utcDayOf(termination!.terminationDate)!;
            },
          },
          after,
        });
      });
    },
  };
};
