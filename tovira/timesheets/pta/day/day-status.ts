/*
 * Derives from a work day which status to show and which attestation steps to offer. Both follow
 * from the same attestation checks, but errors count only for the status: a rejected day with an
 * error still offers its steps.
 */
import { awaitsAttestation, canBeAuthorized, countStatuses, isAttested, type PtaWorkSummary } from '@tovira/time/pta';

export type DayStatus =
  | 'STATUS_ERROR'
  | 'STATUS_ERROR_PLURAL'
  | 'STATUS_REJECTED'
  | 'STATUS_APPROVED'
  | 'STATUS_RESOLVED'
  | 'STATUS_PENDING'
  | 'AUTH_ONLY';

/** Errors take precedence over the attestation. */
export function getStatus(day: PtaWorkSummary): DayStatus {
  const { errorCount } = countStatuses([day]);
  // One error gives the singular text, two or more the plural one.
  if (errorCount) return errorCount === 1 ? 'STATUS_ERROR' : 'STATUS_ERROR_PLURAL';
  if (isAttested(day, 'REJECT')) return 'STATUS_REJECTED';
  if (isAttested(day, 'APPROVE')) return 'STATUS_APPROVED';
  if (isAttested(day, 'RESOLVED')) return 'STATUS_RESOLVED';
  // What is left has neither errors nor an answer, so at most its authorization can be shown.
  return awaitsAttestation(day) ? 'STATUS_PENDING' : 'AUTH_ONLY';
}

export type AttestationKind = 'APPROVE' | 'REJECT' | 'RESOLVED' | 'REPLY';

export const authorizeLabelOf = ({ authorized }: PtaWorkSummary) =>
  authorized ? 'pta.timesheets.unauthorize' : 'pta.timesheets.authorize';

/** The steps of a day's attestation that the user can take, with their labels. */
export function attestationSteps(
  mayAttest: unknown,
  isTeamView: boolean,
  day: PtaWorkSummary,
  mayAuthorize: boolean,
): [step: AttestationKind | 'AUTHORIZE', label: string][] {
  if (isTeamView) {
    // A manager can only act on a rejected day here, and `REPLY` is then offered even without the
    // right to authorize.
    if (!isAttested(day, 'REJECT')) return [];
    const reply: ['REPLY', string] = ['REPLY', 'pta.mob_reply'];
    return mayAuthorize && canBeAuthorized(day) ? [['AUTHORIZE', authorizeLabelOf(day)], reply] : [reply];
  }
  // The setting may arrive as a boolean or as text, and anything else, such as undefined, counts
  // as no.
  if (mayAttest !== true && mayAttest !== 'true') return [];
  if (isAttested(day, 'REJECT')) return [['RESOLVED', 'pta.timesheets.resolve']];
  return awaitsAttestation(day)
    ? [
        ['REJECT', 'pta.mob_reject'],
        ['APPROVE', 'pta.mob_approve'],
      ]
    : [];
}
