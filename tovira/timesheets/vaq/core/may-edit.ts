import { computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { Store } from '@ngrx/store';
import { selectIsManager } from './vaq-timesheet.selectors';

/** Whether users can change this timesheet in the app at all. The server says on which days. */
export function injectMayEdit() {
  const isManager = inject(Store).selectSignal(selectIsManager);
  const editsTeam = toSignal(inject(FeatureFlagsService).isOn('VAQ_TEAM_EMPLOYEE_TIMESHEET_EDIT'));
  return computed(() => !isManager() || !!editsTeam());
}
