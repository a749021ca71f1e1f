/*
 * Maps each timesheet status to the translation key of its label and the tone it is shown in.
 */
import type { VaqTimesheetStatus } from '@tovira/time/vaq';
import { STATUS_TONES, type StatusTone } from '@tovira/ui/display/status.component';

/**
 * The type demands an entry for every status, but lookups may still be undefined, so callers have
 * to handle that.
 */
export const STATUS_TEXTS: Record<VaqTimesheetStatus, { key: string; tone: StatusTone } | undefined> = {
  NOT_SUBMITTED: { key: 'vaq.ta.domain.timesheet.status.notSubmitted', tone: STATUS_TONES.draft },
  SUBMITTED: { key: 'vaq.ta.domain.timesheet.status.submitted', tone: STATUS_TONES.submitted },
  REJECTED: { key: 'vaq.ta.domain.timesheet.status.rejected', tone: STATUS_TONES.denied },
  APPROVED: { key: 'vaq.ta.domain.timesheet.status.approved', tone: STATUS_TONES.approved },
};
