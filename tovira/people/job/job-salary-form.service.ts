/*
 * Opens the job and salary form as a modal for one employee, after the session's check for
 * high-risk tasks.
 */
import { Injectable, inject } from '@angular/core';
import { AuthManagementService } from '@session/auth/auth-management.service';
import { PendoService } from '@tovira/core/analytics/pendo.service';
import type { EmployeeId } from '@tovira/core/people';
import { FormOpener } from '@tovira/ui/forms/form-opener.service';
import type { JobSalaryFormState } from './salary-change';

@Injectable({ providedIn: 'root' })
export class JobSalaryFormService {
  private readonly auth = inject(AuthManagementService);
  private readonly pendoService = inject(PendoService);
  private readonly forms = inject(FormOpener);

  open(id: EmployeeId, initialState: JobSalaryFormState): void {
    // Tracking and opening both happen in the callback, so an opening that isn't let through isn't
    // counted.
    this.auth.performHighRiskTask(() => {
      this.pendoService.track({ eventName: 'Job and salary form opened', initialState });
      // The dynamic import loads the form's code only when someone opens it.
      const form = async () => (await import('./job-salary-form.component')).JobSalaryFormComponent;
      void this.forms.open(form, () => ({ id, initialState }));
    });
  }
}
