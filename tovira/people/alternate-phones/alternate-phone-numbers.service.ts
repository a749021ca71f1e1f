import { Injectable, inject } from '@angular/core';
import { withPayload } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { DialogService } from '@frame/ui/dialog.service';
import { Store, createAction } from '@ngrx/store';
import { AuthManagementService } from '@session/auth/auth-management.service';
import { contentsOf } from '@tovira/core/http/contents-of';
import { mergeChanges } from '@tovira/core/http/merge-changes';
import { changeRecord, unlessDone } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import {
  EmployeeApiLoadEmployee,
  PLEmployeeService,
  selectProfileById,
  type Code,
  type EmployeeId,
  type EmployeeProfile,
  type PhoneNumber,
} from '@tovira/core/people';
import { WorkflowJobCode, type WorkflowAnswer } from '@tovira/core/workflow';
import { map, type Observable } from 'rxjs';
import { EmployeeRightsService } from '../employee-rights.service';
import { formatPhoneNumber } from '@tovira/ui/formats/phone-number';
import { RecordChangesService, removalToasts } from '../records/record-changes.service';
import { digitsOnly } from '../records/phone-numbers';
import { addressOf } from '../records/record-page';
import { HIGH_RISK_HEADERS, RecordPath, type AlternatePhoneChange } from '../records/records-api';

export const TappedEditAlternatePhoneNumbers = createAction(
  '[Alternate Phone Number] Tapped Edit Alternate Phone Numbers',
  withPayload<{ employeeId: EmployeeId; phone: PhoneNumber }>(),
);
/** Closes the form. @public */
export const HideAlternatePhoneNumberModal = createAction(
  '[Alternate Phone Number] Hide alternate phone number add/edit modal',
);

export const getAltNumbers = (profile: Pick<EmployeeProfile, 'phoneNumbers'> | null | undefined) =>
  profile?.phoneNumbers?.filter(({ primary }) => !primary) ?? [];

/** An alternate number has no id: its type and number identify it. */
const isOnFileAs = (phone: PhoneNumber) => (other: PhoneNumber) =>
  other.type === phone.type && digitsOnly(other.number) === digitsOnly(phone.number);

const alikeIn = (phone: PhoneNumber) => (phones: PhoneNumber[]) =>
  phones.filter(isOnFileAs(phone)).map(known => ({ id: contentsOf(known), workflowStatus: 'applied' as const }));

/** Whether the server already has this change of a number. */
function isChanged(phones: PhoneNumber[], previous: PhoneNumber, phone: PhoneNumber, shown?: PhoneNumber): boolean {
  const known = phones.find(isOnFileAs(phone));
  const isPreviousGone = !phones.some(other => other !== known && isOnFileAs(previous)(other));
  return isPreviousGone && !!known && contentsOf(mergeChanges(known, shown, phone)) === contentsOf(known);
}

/**
 * Whether the server has already removed a number. If it has one that the user hasn't `seen`, that may be this one, which
 * somebody else has changed.
 */
const isRemoved = (phones: PhoneNumber[], previous: PhoneNumber, seen: PhoneNumber[]): boolean =>
  phones.every(phone => seen.some(isOnFileAs(phone)) && !isOnFileAs(previous)(phone));

@Injectable({ providedIn: 'root' })
export class AlternatePhoneNumbersService {
  private readonly gateway = inject(GatewayClient);
  private readonly employees = inject(PLEmployeeService);
  private readonly rights = inject(EmployeeRightsService);
  private readonly auth = inject(AuthManagementService);
  private readonly changes = inject(RecordChangesService);
  private readonly dialogs = inject(DialogService);
  private readonly store = inject(Store);
  private readonly tries = new SecondTries<PhoneNumber[]>();
  /** By a number that the user has changed, and may still see until the profile has loaded again: the new one. */
  private readonly changed = new WeakMap<PhoneNumber, PhoneNumber>();

  canChange(id: EmployeeId): Observable<boolean> {
    return this.rights.may(id, { own: ['CORE_MYSELF_PROFILE_EDIT', 'CORE_MYSELF_PROFILE_CHILD_EDIT'], team: [] });
  }

  getPhoneTypes(): Observable<Code[]> {
    return this.gateway.getList(RecordPath.phoneTypes);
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
    const { previous, phone } = data;
    const about = phone ?? previous;
    const number = about ? formatPhoneNumber(about.number, about.countryCode) : '';
    const options = { ...addressOf(id), headers: HIGH_RISK_HEADERS };
    const phones$ = this.employees.getEmployeeProfile(id).pipe(map(getAltNumbers));
    const seen = getAltNumbers(this.store.selectSignal(selectProfileById(id))());
    return this.changes.submit({
      id,
      jobCode: WorkflowJobCode.EEOtherPhone,
      data,
      send: approvers => {
        if (!previous) {
          const add$ = this.gateway.post<WorkflowAnswer>(RecordPath.alternatePhones, { data, approvers }, options);
          return this.tries.make({ id, phone }, add$, alikeIn(phone!), phones$);
        }
        const latest = this.changed.get(previous) ?? previous;
        if (!phone) {
          const body = { data: { previous: latest }, approvers };
          return unlessDone(
            this.gateway.delete<WorkflowAnswer>(RecordPath.alternatePhones, { ...options, body }),
            phones$.pipe(map(phones => isRemoved(phones, previous, seen))),
          );
        }
        const latest$ = phones$.pipe(map(phones => phones.find(isOnFileAs(latest)) ?? phones.find(isOnFileAs(phone))));
        const change$ = changeRecord(latest$, shown, phone, changed =>
          this.gateway.put<WorkflowAnswer>(
            RecordPath.alternatePhones,
            { data: { previous: latest, phone: changed }, approvers },
            options,
          ),
        );
        return unlessDone(change$, phones$.pipe(map(phones => isChanged(phones, previous, phone, shown))));
      },
      reload: () => {
        if (previous && phone) this.changed.set(previous, phone);
        return [EmployeeApiLoadEmployee({ id })];
      },
      ...(phone ? { name: number } : removalToasts(number)),
    });
  }
}
