import { Directive, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { injectVaqSubmission, selectVaqShownTimesheet } from '@tovira/time/vaq';
import { selectOpenedEmployeeId } from '../core/vaq-timesheet.selectors';
import { VaqTimesheetService } from '../core/vaq-timesheet.services';

/** Shared by the forms for the timesheet on the screen. */
@Directive()
export abstract class TimesheetForm {
  protected readonly store = inject(Store);
  private readonly timesheets = inject(VaqTimesheetService);
  protected readonly submission = injectVaqSubmission('ta');
  /** The id of the employee whose timesheet a manager opened. */
  protected readonly employeeId = this.store.selectSignal(selectOpenedEmployeeId);

  /** The one on screen when the form opened. */
  protected readonly timesheet = this.store.selectSignal(selectVaqShownTimesheet)()!;

  /** Call this when a form for a new entry opens. */
  protected beginAdding(): void {
    this.timesheets.beginAdding(this.timesheet.startDate, this.timesheet.personaId);
  }
}
