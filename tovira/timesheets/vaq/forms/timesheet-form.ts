import { Directive, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { injectVaqSubmission } from '@tovira/time/vaq';
import { selectOpenedEmployeeId, selectVaqEmployeeTimesheetsCurrentFilters } from '../core/vaq-timesheet.selectors';
import { VaqTimesheetService } from '../core/vaq-timesheet.services';

/** What the forms over the timesheet on screen share. */
@Directive()
export abstract class TimesheetForm {
  protected readonly store = inject(Store);
  private readonly timesheets = inject(VaqTimesheetService);
  protected readonly submission = injectVaqSubmission('ta');
  /** Of the employee whose timesheet a manager has opened. */
  protected readonly employeeId = this.store.selectSignal(selectOpenedEmployeeId);

  /** For a form that adds something, when it opens. */
  protected beginAdding(): void {
    const { personaId, startDate } = this.store.selectSignal(selectVaqEmployeeTimesheetsCurrentFilters)();
    if (personaId && startDate) this.timesheets.beginAdding(startDate, personaId);
  }
}
