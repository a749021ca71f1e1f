/*
 * Makes the requests for time off: balances, team time off, policies, time codes, requests,
 * approvals and balance transactions. Reads pass straight through to the base class with the path,
 * its parameters and the query. Writes do more, because a response can get lost after the server
 * has done the work: they also pass on a way to read the current records, by which the shared
 * write helpers can tell what has already happened. Manual changes have two shapes, an amount with
 * a record type in forms and request bodies, and a number with a sign in the list of transactions,
 * and are converted between them.
 */
import { Injectable } from '@angular/core';
import { isSame } from '@tovira/core/http/is-same';
import { changeRecord, unlessDone } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import { injectPageSize } from '@tovira/core/page-size';
import { isoDay, type DateValue } from '@tovira/ui/formats/local-days';
import { map } from 'rxjs';
import { VaqApiServiceBase } from '../../vaq/vaq-api-service-base';
import type * as Api from './vaq-toa-api';
import { VaqToaPath } from './vaq-toa-api';

/** More manual changes than any employee has. */
const MOST_MANUAL_CHANGES = 100;

/** The value with its sign, as the list of transactions has it. */
const signed = ({ recordType, value, ...change }: Api.VaqManualChange) => ({
  ...change,
  value: recordType === 'SUBTRACTION' ? -value : value,
});

/**
 * The reverse of `signed`: -2.5 becomes a SUBTRACTION of 2.5, and 0 counts as an ADDITION. Absent
 * notes become an empty text, as a form has them.
 */
const unsigned = ({
  policyId,
  effectiveDate,
  value,
  notes = '',
}: Pick<Api.VaqBalanceTransaction, 'effectiveDate' | 'value' | 'notes'> & {
  /**
   * Given separately because a transaction has its policy as an object, not as an id.
   */
  policyId: string;
}): Api.VaqManualChange => ({
  policyId,
  effectiveDate,
  recordType: value < 0 ? 'SUBTRACTION' : 'ADDITION',
  value: Math.abs(value),
  notes,
});

/** Records without an id are told apart by their place among those that are alike. */
const withKeys = <Row extends { id?: string }>(alike: Row[]) =>
  alike.map((row, index) => ({ ...row, id: row.id ?? index }));

@Injectable({ providedIn: 'root' })
export class VaqPersonaBalanceService extends VaqApiServiceBase {
  /**
   * Without a date, the balances are those of today. Null is turned into undefined for the policy.
   */
  getPersonaBalance(personaId: string, policyId?: string | null, asOfDate?: string | null) {
    return this.getList<Api.VaqPersonaBalance>('toa', VaqToaPath.balances, {
      params: { personaId },
      query: { asOfDate: asOfDate ?? isoDay(), policyId: policyId ?? undefined },
    });
  }
}

@Injectable({ providedIn: 'root' })
export class VaqTeamTimeOffService extends VaqApiServiceBase {
  private readonly pageSize = injectPageSize();

  getTeamTimeOff(personaId: string, startDate: string, endDate: string, page = 1, per_page = this.pageSize) {
    return this.getList<Api.VaqTeamTimeOff>('toa', VaqToaPath.teamTimeOff, {
      params: { personaId },
      query: { startDate, endDate, page, per_page },
    });
  }
}

@Injectable({ providedIn: 'root' })
export class VaqRequestPolicyService extends VaqApiServiceBase {
  getPolicies(personaId: string) {
    return this.getList<Api.VaqPolicy>('toa', VaqToaPath.policies, { params: { personaId } });
  }

  /**
   * Sends no persona, unlike `getEmployeeTimeCodes`, which names the employee.
   */
  getTimeCodes(startDate: DateValue, endDate: DateValue) {
    return this.getList<Api.VaqPolicyTimeCodes>('toa', VaqToaPath.myTimeCodes, {
      query: { startDate: isoDay(startDate), endDate: isoDay(endDate) },
    });
  }

  getEmployeeTimeCodes(startDate: DateValue, endDate: DateValue, personaId: string) {
    return this.getList<Api.VaqPolicyTimeCodes>('toa', VaqToaPath.employeeTimeCodes, {
      query: { startDate: isoDay(startDate), endDate: isoDay(endDate), personaId },
    });
  }
}

@Injectable({ providedIn: 'root' })
export class VaqTimeOffRequestService extends VaqApiServiceBase {
  /**
   * Belongs to the service, which lives as long as the app, so a try is still known when the form
   * is opened again.
   */
  private readonly tries = new SecondTries<Api.VaqRequest[]>();

  getRequests(personaId: string, page: number, per_page: number) {
    return this.getList<Api.VaqRequest>('toa', VaqToaPath.requests, {
      params: { personaId },
      query: { page, per_page },
    });
  }

  /**
   * A stored request counts as this one if policy, both dates and comments are the same. It is
   * looked for among the first 30 requests of the persona.
   */
  submit(body: Api.VaqTimeOffRequest) {
    const personaId = body.persona.id;
    return this.tries.make(
      body,
      this.send('toa', 'POST', VaqToaPath.requests, { params: { personaId }, body }),
      requests =>
        withKeys(
          requests.filter(({ policy, startDate, endDate, comments }) =>
            isSame(
              [body.policy.id, body.startDate, body.endDate, body.comments],
              [policy.id, startDate, endDate, comments],
            ),
          ),
        ),
      this.getRequests(personaId, 1, 30),
    );
  }

  /**
   * An absent list becomes an empty one, while an absent count stays undefined.
   */
  getApprovals(page: number, per_page: number, sort: string, teamIds?: string[]) {
    return this.get<Partial<Api.VaqApprovalsPage>>('toa', VaqToaPath.approvals, {
      query: { page, per_page, sort, teamIds },
    }).pipe(map(({ requests = [], pendingCount }): Api.VaqApprovalsPage => ({ requests, pendingCount })));
  }
}

@Injectable({ providedIn: 'root' })
export class VaqBalanceTransactionService extends VaqApiServiceBase {
  private readonly tries = new SecondTries<Api.VaqBalanceTransaction[]>();

  /**
   * A filter that was cleared has null as its year, which is turned into undefined for the query.
   */
  getBalanceTransactions(personaId: string, page: number, per_page: number, filter: Api.VaqTransactionsFilter) {
    return this.getList<Api.VaqBalanceTransaction>('toa', VaqToaPath.transactions, {
      params: { personaId },
      query: { ...filter, year: filter.year ?? undefined, page, per_page },
    });
  }

  /**
   * Reads a single page, which is enough as long as a persona has at most `MOST_MANUAL_CHANGES` of
   * them.
   */
  private getManualChanges(personaId: string) {
    return this.getBalanceTransactions(personaId, 1, MOST_MANUAL_CHANGES, { transactionTypes: ['MANUAL'] });
  }

  /**
   * The body goes out with its record type, but stored changes are compared by signed value: a
   * SUBTRACTION of 2.5 matches a stored -2.5. The tolerance of 0.01 lets values differ by
   * rounding.
   */
  add(personaId: string, body: Api.VaqManualChange) {
    const { policyId, effectiveDate, value, notes } = signed(body);
    const add$ = this.send('toa', 'POST', VaqToaPath.transactions, { params: { personaId }, body });
    return this.tries.make(
      { personaId, body },
      add$,
      changes =>
        withKeys(
          changes.filter(
            one =>
              isSame([policyId, effectiveDate, notes], [one.policy.id, one.effectiveDate, one.notes]) &&
              Math.abs(one.value - value) < 0.01,
          ),
        ),
      this.getManualChanges(personaId),
    );
  }

  /** @param shown the change as the form opened with it */
  change(personaId: string, id: string, body: Api.VaqManualChange, shown: Api.VaqManualChange) {
    // Undefined if the change is no longer in the list. Otherwise it is brought into the shape of
    // `shown`, so that the two can be compared.
    const latest$ = this.getManualChanges(personaId).pipe(
      map(changes => changes.find(change => change.id === id)),
      map(latest => latest && unsigned({ ...latest, policyId: latest.policy.id })),
    );
    // Gets signed values and turns them back into the shape that the server takes.
    const send = (values: ReturnType<typeof signed>) =>
      this.send('toa', 'PUT', VaqToaPath.transaction, { params: { personaId, id }, body: unsigned(values) });
    // Compared with the sign in the value, so that direction and amount stay together. If the form
    // opened with +8 and the server now has -4, an untouched amount stays -4. Merged as separate
    // fields, the type of one could meet the amount of the other.
    return changeRecord(latest$, shown, signed(body), send, signed);
  }

  /** Has a body because the area's headers include a content type. */
  delete(personaId: string, id: string) {
    // The second argument gives true once no manual change has this id, which shows that a delete
    // without a response was carried out.
    return unlessDone(
      this.send('toa', 'DELETE', VaqToaPath.transaction, { params: { personaId, id }, body: {} }),
      this.getManualChanges(personaId).pipe(map(changes => !changes.some(change => change.id === id))),
    );
  }
}

@Injectable({ providedIn: 'root' })
export class VaqToaDisplayPreferencesService extends VaqApiServiceBase {
  getCompanyDisplayPreferences(companyKey: string) {
    return this.get<Api.VaqDisplayPreferences>('toa', VaqToaPath.displayPreferences, { params: { companyKey } });
  }
}
