import { Injectable, inject } from '@angular/core';
import { withPayload } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { DialogService } from '@frame/ui/dialog.service';
import { createAction } from '@ngrx/store';
import { AuthManagementService } from '@session/auth/auth-management.service';
import {
  EmployeeApiLoadEmployee,
  PLEmployeeService,
  type Code,
  type EmployeeId,
  type EmployeeProfile,
  type PhoneNumber,
} from '@tovira/core/people';
import { WorkflowJobCode, type WorkflowAnswer } from '@tovira/core/workflow';
import { switchMap, type Observable } from 'rxjs';
import { EmployeeRightsService } from '../employee-rights.service';
import { formatPhoneNumber } from '../format-phone-number';
import { changeLatest } from '@tovira/core/http/record-writes';
import { RecordChangesService, removalToasts } from '../records/record-changes.service';
import { addressOf } from '../records/record-page';
import { HIGH_RISK_HEADERS, RecordPath, type AlternatePhoneChange } from '../records/records-api';

export const TappedEditAlternatePhoneNumbers = createAction(
  '[Alternate Phone Number] Tapped Edit Alternate Phone Numbers',
  withPayload<{ employeeId: EmployeeId; phone: PhoneNumber }>(),
);
/** For code that closes the form from outside. */
export const HideAlternatePhoneNumberModal = createAction(
  '[Alternate Phone Number] Hide alternate phone number add/edit modal',
);

export const getAltNumbers = (profile: Pick<EmployeeProfile, 'phoneNumbers'> | null | undefined) =>
  profile?.phoneNumbers?.filter(({ primary }) => !primary) ?? [];

@Injectable({ providedIn: 'root' })
export class AlternatePhoneNumbersService {
  private readonly gateway = inject(GatewayClient);
  private readonly employees = inject(PLEmployeeService);
  private readonly rights = inject(EmployeeRightsService);
  private readonly auth = inject(AuthManagementService);
  private readonly changes = inject(RecordChangesService);
  private readonly dialogs = inject(DialogService);

  canChange(id: EmployeeId): Observable<boolean> {
    return this.rights.may(id, { own: ['CORE_MYSELF_PROFILE_EDIT', 'CORE_MYSELF_PROFILE_CHILD_EDIT'], team: [] });
  }

  getPhoneTypes(): Observable<Code[]> {
    return this.gateway.getList(RecordPath.phoneTypes);
  }

  addAlternatePhoneNumber(employeeId: EmployeeId): void {
    this.openForm(employeeId);
  }

  openForm(employeeId: EmployeeId, previous?: PhoneNumber): void {
    const form = async () => (await import('./alternate-phone-form.component')).AlternatePhoneFormComponent;
    this.auth.performHighRiskTask(() => void this.changes.openForm(employeeId, form, { employeeId, previous }));
  }

  remove(id: EmployeeId, previous: PhoneNumber): void {
    const number = formatPhoneNumber(previous.number, previous.countryCode);
    const question = { header: 'mobile.people.phone.remove', confirm: 'pellora.RemoveButton' };
    this.auth.performHighRiskTask(async () => {
      if (await this.dialogs.confirm(question, { number }))
        await this.submit(id, { previous }).catch((error: unknown) => this.changes.tellFailure(id, error, number));
    });
  }

  /** @param shown the values with which the form opened */
  submit(id: EmployeeId, data: AlternatePhoneChange, shown?: PhoneNumber): Promise<void> {
    const phone = data.phone ?? data.previous;
    const number = phone ? formatPhoneNumber(phone.number, phone.countryCode) : '';
    const options = { ...addressOf(id), headers: HIGH_RISK_HEADERS };
    return this.changes.submit({
      id,
      jobCode: WorkflowJobCode.EEOtherPhone,
      data,
      send: approvers => {
        const { previous, phone } = data;
        if (!phone) return this.gateway.delete(RecordPath.alternatePhones, { ...options, body: { data, approvers } });
        if (!previous) return this.gateway.post(RecordPath.alternatePhones, { data, approvers }, options);
        return this.employees.getEmployeeProfile(id).pipe(
          switchMap(profile => {
            const latest = getAltNumbers(profile).find(
              ({ type, number }) => type === previous.type && number === previous.number,
            );
            const change = { previous, phone: changeLatest(latest, shown, phone) };
            return this.gateway.put<WorkflowAnswer>(RecordPath.alternatePhones, { data: change, approvers }, options);
          }),
        );
      },
      reload: () => [EmployeeApiLoadEmployee({ id })],
      ...(data.phone ? { name: number } : removalToasts(number)),
    });
  }
}
