import { STATUS_TONES, type StatusTone } from '@tovira/ui';
import { PARTLY_APPROVED_CODE, type CommunityBroadcast, type InboxAction } from './inbox-api';

/** The past tense of action and history codes. */
export const InboxStatusLabels: Record<string, string | undefined> = {
  APPROVE: 'pellora.Approved',
  APPRV: 'pellora.Approved',
  CANCL: 'pellora.Cancelled',
  COMNT: 'pellora.Commented',
  DENY: 'pellora.Denied',
  OWN: 'pellora.Owned',
  COMPLETE: 'pellora.Completed',
};

const FURTHER_LABELS: Record<string, string | undefined> = {
  [PARTLY_APPROVED_CODE]: 'mobile.inbox.partlyApproved',
  ACKNOWLEDGE: 'mobile.inbox.acknowledged',
  DISMISS: 'mobile.inbox.dismissed',
  SUBMIT_CANCELLATION: 'mobile.inbox.cancellationRequested',
  APPROVE_CANCELLATION: 'pellora.Approved',
  REJECT_CANCELLATION: 'pellora.Denied',
};

/** The status of a notice, or what the user has to do. Undefined for a notice that only has to be read. */
export function noticeLabel(notice: Partial<CommunityBroadcast>): string | undefined {
  if (notice.acknowledged) return 'mobile.inbox.acknowledged';
  if (notice.dismissed) return 'mobile.inbox.dismissed';
  return notice.acknowledgementRequested ? 'mobile.inbox.acknowledgementRequested' : undefined;
}

/** The past tense of an action, or the server's name for it if the app doesn't know the action. */
export const doneLabel = ({ code, name }: InboxAction): string =>
  InboxStatusLabels[code] ?? FURTHER_LABELS[code] ?? name;

/** The outcome of an action, for lists and histories. Without a code, the item is still pending. */
export function outcomeLabel(code: string | undefined): string {
  return code ? doneLabel({ code, name: 'pellora.Completed' }) : 'pellora.Pending';
}

export function outcomeTone(code: string | undefined): StatusTone {
  if (!code) return STATUS_TONES.pending;
  if (['DENY', 'REJECT_CANCELLATION'].includes(code)) return STATUS_TONES.denied;
  return ['CANCL', 'DISMISS'].includes(code) ? STATUS_TONES.cancelled : STATUS_TONES.done;
}
