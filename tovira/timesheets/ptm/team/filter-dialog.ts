import { inject } from '@angular/core';
import { FormOpener } from '@tovira/ui';

/** Returns the function that opens the filters of the team's timesheets. */
export function injectFilterDialog(): () => void {
  const forms = inject(FormOpener);
  const load = () =>
    import('./ptm-team-timesheets-filter.component').then(file => file.PtmTeamTimesheetsFilterComponent);
  return () => void forms.open(load);
}
