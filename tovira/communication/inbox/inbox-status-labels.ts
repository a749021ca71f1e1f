import type { StatusTone } from '@tovira/ui';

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
  ACKNOWLEDGE: 'mobile.inbox.acknowledged',
  DISMISS: 'mobile.inbox.dismissed',
  SUBMIT_CANCELLATION: 'mobile.inbox.cancellationRequested',
  APPROVE_CANCELLATION: 'pellora.Approved',
  REJECT_CANCELLATION: 'pellora.Denied',
};

/** What has been done, for lists and histories; without a code nothing has. */
export function outcomeLabel(code: string | undefined): string {
  return code ? (InboxStatusLabels[code] ?? FURTHER_LABELS[code] ?? 'pellora.Completed') : 'pellora.Pending';
}

export function outcomeTone(code: string | undefined): StatusTone {
  if (!code) return 'info';
  if (['DENY', 'REJECT_CANCELLATION'].includes(code)) return 'danger';
  return ['CANCL', 'DISMISS'].includes(code) ? 'neutral' : 'success';
}
