import { Directive, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { injectVaqSubmission, selectVaqShownTimesheet } from '@tovira/time/vaq';
import { selectOpenedEmployeeId } from '../core/vaq-timesheet.selectors';

/** Shared by the forms for the timesheet on the screen. */
@Directive()
export abstract class TimesheetForm {
  protected readonly store = inject(Store);
  protected readonly submission = injectVaqSubmission('ta');
  /** The id of the employee whose timesheet a manager opened. */
  protected readonly employeeId = this.store.selectSignal(selectOpenedEmployeeId);

  /** The one on screen when the form opened. */
  protected readonly timesheet = this.store.selectSignal(selectVaqShownTimesheet)()!;
}
