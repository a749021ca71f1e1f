import { Injectable, inject } from '@angular/core';
import { AuthManagementService } from '@session/auth/auth-management.service';
import type { EmployeeId, PhoneNumber } from '@tovira/core/people';
import { FormOpener } from '@tovira/ui/forms/form-opener.service';

@Injectable({ providedIn: 'root' })
export class AlternatePhoneFormService {
  private readonly auth = inject(AuthManagementService);
  private readonly forms = inject(FormOpener);

  /** @param previous the number to change; without it, the form adds one */
  open(employeeId: EmployeeId, previous?: PhoneNumber): void {
    const form = async () => (await import('./alternate-phone-form.component')).AlternatePhoneFormComponent;
    this.auth.performHighRiskTask(() => void this.forms.open(form, { employeeId, previous }));
  }
}
