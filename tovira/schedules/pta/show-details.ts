import { inject } from '@angular/core';
import type { PtaScheduleShift } from '@tovira/time/pta';
import { FormOpener } from '@tovira/ui';

/** Opens the work details of an entry. One without details, such as an absence, opens nothing. */
export function injectShowDetails() {
  const forms = inject(FormOpener);
  const load = () =>
    import('./pta-schedule-details-dialog.component').then(file => file.PtaScheduleDetailsDialogComponent);
  return (schedule: PtaScheduleShift): void => {
    if (schedule.details?.length) void forms.open(load, { schedule });
  };
}
