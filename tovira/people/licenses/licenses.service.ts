/*
 * Reads and writes a person's licences through the gateway and judges their expiry. `getList`
 * brings the records into one form, and the writes use it to learn what the server holds. Adding,
 * updating and removing go through `RecordChangesService.submit`, with `changeOf` supplying what
 * they share. Each `send` combines its request with a read of the list, so that the change or its
 * outcome can be judged by the server's state.
 */
import { Injectable, inject } from '@angular/core';
import { GatewayClient } from '@frame/http';
import { DialogService } from '@frame/ui/dialog.service';
import { Store } from '@ngrx/store';
import { isSame } from '@tovira/core/http/is-same';
import { changeRecord, unlessDone } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import { normalizeCode, type Code, type EmployeeId } from '@tovira/core/people';
import { WorkflowJobCode, type WorkflowAnswer } from '@tovira/core/workflow';
import { withDays } from '@tovira/ui/formats/with-days';
import { dayAfter, isoDay } from '@tovira/ui/formats/local-days';
import { defer, map, type Observable } from 'rxjs';
import type { LicenseSummaryProvider } from '../hub/hub-links.service';
import { licenseRecords } from '../people.slice';
import { RecordChangesService, removalToasts } from '../records/record-changes.service';
import { addressOf } from '../records/record-page';
import { LicensePath, type License, type LicenseChange } from './licenses-api';

/**
 * Calendar days from today, the last one included: on 3 March 2025 a renewal on 2 May still
 * counts, one on 3 May doesn't.
 */
const EXPIRING_WITHIN_DAYS = 60;

/** Whether a licence has expired, or expires soon. It is valid until the end of its renewal date. */
export function expiryOf(
  { dateRenewal }: Pick<License, 'dateRenewal'>,
  today = new Date(),
): 'expired' | 'expiring' | null {
  // Days written as yyyy-mm-dd sort by date, so comparing strings is enough. The value must have
  // no time: `2025-05-02T00:00` sorts after `2025-05-02` and would miss the limit on its last day.
  if (!dateRenewal || dateRenewal > dayAfter(today, EXPIRING_WITHIN_DAYS)) return null;
  return dateRenewal < isoDay(today) ? 'expired' : 'expiring';
}

@Injectable({ providedIn: 'root' })
export class LicensesService implements LicenseSummaryProvider {
  private readonly gateway = inject(GatewayClient);
  private readonly store = inject(Store);
  private readonly changes = inject(RecordChangesService);
  private readonly dialogs = inject(DialogService);
  /**
   * The service is a single root instance, so additions from different pages go through the same
   * object.
   */
  private readonly tries = new SecondTries<License[]>();

  /**
   * Drops empty entries and turns record ids into strings, because they are compared with the one
   * from the route. A licence without a usable type gets an empty code and description, so readers
   * can use `type` without a check.
   */
  getList(id: EmployeeId): Observable<License[]> {
    return this.gateway.getList<License>(LicensePath.list, addressOf(id)).pipe(
      map(licenses =>
        licenses.filter(Boolean).map(license => ({
          ...withDays(license, 'dateReceived', 'dateRenewal'),
          recordId: String(license.recordId),
          type: normalizeCode(license.type) ?? { code: '', description: '' },
        })),
      ),
    );
  }

  getTypes(): Observable<Code[]> {
    return this.gateway.getList(LicensePath.types);
  }

  /**
   * `defer` ties the load to each subscription rather than to the call. The count is 0 as long as
   * the store has no list for the person, and licences that have already expired are not part of
   * it.
   */
  getLicenseSummary$(eeid: EmployeeId): Observable<{ expiringCount: number }> {
    return defer(() => {
      // Templates subscribe during change detection, when nothing may be dispatched.
      queueMicrotask(() => this.store.dispatch(licenseRecords.load({ eeid })));
      return this.store.select(licenseRecords.select(eeid));
    }).pipe(
      map(entry => ({ expiringCount: entry?.value?.filter(license => expiryOf(license) === 'expiring').length ?? 0 })),
    );
  }

  /** @param name the description of its type */
  add(id: EmployeeId, data: LicenseChange, name?: string): Promise<void> {
    // Finds licences on the server that equal the one being sent and presents them as applied
    // answers, which can stand in for a lost response. If a POST for number 7 ends with a 504 but
    // the list then has such a licence, the addition counts as done.
    const alikeIn = (licenses: License[]) =>
      licenses
        .filter(license => isSame(data, requestValuesOf(license)))
        .map(({ recordId }) => ({ id: recordId, workflowStatus: 'applied' as const }));
    return this.changes.submit({
      ...changeOf(id),
      name,
      data,
      send: approvers => {
        const add$ = this.gateway.post<WorkflowAnswer>(LicensePath.list, { data, approvers }, addressOf(id));
        return this.tries.make({ id, data }, add$, alikeIn, this.getList(id));
      },
      saved: { translationKey: 'mobile.license.addLicense.Success' },
    });
  }

  /** @param shown the values with which the form opened */
  update(id: EmployeeId, license: License, data: LicenseChange, shown: LicenseChange): Promise<void> {
    const { recordId, type } = license;
    return this.changes.submit({
      ...changeOf(id),
      name: type.description,
      data: { recordId, ...data },
      send: approvers => {
        // Read when the change is sent, not when the form opened, because another change may have
        // been saved in between. If the form showed number 7 and the server now has 8, a change of
        // the provider alone goes out with number 8.
        const latest$ = this.getList(id).pipe(map(licenses => licenses.find(other => other.recordId === recordId)));
        // A record that has left the list gives undefined here, which is passed on as it is
        // instead of being read for its fields.
        return changeRecord(latest$.pipe(map(latest => latest && requestValuesOf(latest))), shown, data, change =>
          this.gateway.put<WorkflowAnswer>(LicensePath.one, { data: change, approvers }, addressOf(id, { recordId })),
        );
      },
      saved: { translationKey: 'mobile.license.updateLicense.Success' },
      pending: { translationKey: 'mobile.license.updateLicense.Pending' },
    });
  }

  /** Asks the user to confirm, and calls `begun` if they do. Resolves to whether the gateway accepted the removal. */
  async remove(id: EmployeeId, { recordId, type }: License, begun?: () => void): Promise<boolean> {
    const question = { header: 'mobile.licenses.remove', confirm: 'pellora.RemoveButton' };
    // A declined question ends here, without a request and without a call of `begun`.
    if (!(await this.dialogs.confirm(question, { name: type.description }))) return false;
    begun?.();
    const removal = this.changes.submit({
      ...changeOf(id),
      data: { recordId },
      // The list without this record id is the sign that the removal took place, even if the
      // response to it was lost.
      send: approvers =>
        unlessDone(
          this.gateway.delete<WorkflowAnswer>(LicensePath.one, {
            ...addressOf(id, { recordId }),
            body: { data: {}, approvers },
          }),
          this.getList(id).pipe(map(licenses => !licenses.some(other => other.recordId === recordId))),
        ),
      ...removalToasts(type.description),
    });
    // A failure is told to the user and becomes false, so callers can await the result without a
    // catch. Only the removal itself is covered, not the question before it.
    return removal.then(
      () => true,
      (error: unknown) => {
        this.changes.tellFailure(id, error, type.description);
        return false;
      },
    );
  }
}

/** What a request says about a licence. */
const requestValuesOf = (license: License | LicenseChange): LicenseChange => ({
  typeCode: 'type' in license ? license.type.code : license.typeCode,
  number: license.number,
  provider: license.provider,
  dateReceived: license.dateReceived,
  dateRenewal: license.dateRenewal,
});

/**
 * Common to all three writes. None of them edits the store, so the list on screen catches up
 * through the load action that `reload` returns.
 */
const changeOf = (id: EmployeeId) => ({
  id,
  jobCode: WorkflowJobCode.License,
  reload: () => [licenseRecords.load({ eeid: id })],
});
