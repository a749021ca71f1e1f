import type { VaqTimesheetStatus } from '@tovira/time';
import type { StatusTone } from '@tovira/ui/display/status.component';

export const STATUS_TEXTS: Record<VaqTimesheetStatus, { key: string; tone: StatusTone } | undefined> = {
  NOT_SUBMITTED: { key: 'vaq.ta.domain.timesheet.status.notSubmitted', tone: 'neutral' },
  SUBMITTED: { key: 'vaq.ta.domain.timesheet.status.submitted', tone: 'info' },
  REJECTED: { key: 'vaq.ta.domain.timesheet.status.rejected', tone: 'danger' },
  APPROVED: { key: 'vaq.ta.domain.timesheet.status.approved', tone: 'success' },
};
