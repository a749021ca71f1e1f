/*
 * Reads and changes direct deposits through the gateway, and brings the answers into one shape
 * before the rest of the code sees them. Loading, looking up an account and checking for an added
 * account share one company stream, so they work on the same normalized ids and values. Adding is
 * a change without a sequence, wrapped so that the new account can be found again in the list.
 */
import { inject, Injectable } from '@angular/core';
import { GatewayClient, type GatewayPath } from '@frame/http';
import { isSame } from '@tovira/core/http/is-same';
import { isRefusal, type FindableChange } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import type { Approver, WorkflowAnswer } from '@tovira/core/workflow';
import { catchError, forkJoin, map, of, throwError, type Observable } from 'rxjs';
import {
  DirectDepositAllocationType,
  DirectDepositPath,
  type AccountTypeOption,
  type DirectDeposit,
  type DirectDepositCompany,
  type NewDirectDeposit,
} from './direct-deposit-api';

/** Companies without accounts may have no list, and ids may be numbers. Fields that mean nothing may be missing. */
const readCompanies = (companies: DirectDepositCompany[]): DirectDepositCompany[] =>
  companies.map(company => ({
    ...company,
    id: String(company.id),
    directDeposits: (company.directDeposits ?? []).map(account => ({
      ...account,
      companyId: String(account.companyId),
      accountNumber: String(account.accountNumber ?? ''),
      active: !!account.active,
      allocation:
        account.allocation.type === DirectDepositAllocationType.AvailableAmount
          ? { ...account.allocation, value: 0 }
          : account.allocation,
    })),
  }));

/** The answer to a change may contain the accounts as they are now. */
const readAnswer = (answer: WorkflowAnswer<DirectDepositCompany[]>): WorkflowAnswer<DirectDepositCompany[]> =>
  answer?.workflowStatus === 'applied'
    ? { ...answer, result: Array.isArray(answer.result) ? readCompanies(answer.result) : undefined }
    : answer;

@Injectable({ providedIn: 'root' })
export class DirectDepositService {
  private readonly gateway = inject(GatewayClient);
  /**
   * Kept on the root service, so it outlives the form that sends an account.
   */
  private readonly tries = new SecondTries<DirectDepositCompany[]>();
  /**
   * Reads through readCompanies, so ids are text and an account that takes the available amount
   * has the value 0. The comparisons of ids with === below rely on that.
   */
  private readonly companies$ = this.gateway
    .getList<DirectDepositCompany>(DirectDepositPath.all)
    .pipe(map(readCompanies));

  /**
   * forkJoin answers once both requests have completed, and fails if one of them fails. A refusal
   * of the account types is turned into an empty list; any other error of that request still fails
   * the whole load.
   */
  load(): Observable<{ companies: DirectDepositCompany[]; accountTypes: AccountTypeOption[] }> {
    return forkJoin({
      companies: this.companies$,
      // Without the types, the accounts can still be shown and changed.
      accountTypes: this.gateway
        .getList<AccountTypeOption>(DirectDepositPath.accountTypes)
        .pipe(catchError((error: unknown) => (isRefusal(error) ? of([]) : throwError(() => error)))),
    });
  }

  add(
    account: NewDirectDeposit & { companyId: string },
    approvers: Approver[],
  ): FindableChange<WorkflowAnswer<DirectDepositCompany[]>> {
    // The account is passed to change() twice: first for the company in the query parameters, then
    // as the data to store. The callback searches a company list for accounts that are the same as
    // the one sent, and presents each as an applied answer with its sequence as the id. companies$
    // is handed over as the source of that list.
    return this.tries.make(
      account,
      this.change(DirectDepositPath.add, account, account, approvers),
      companies =>
        companies
          .flatMap(({ directDeposits }) => directDeposits)
          .filter(known => isSame(account, known))
          .map(({ sequence }) => ({ id: sequence, workflowStatus: 'applied' as const })),
      this.companies$,
    );
  }

  /**
   * Looks in the gateway's list, not in the store, and gives undefined if the company or the
   * account isn't there. The sequence is compared with ===, so it must be a number here; text from
   * a route would not match.
   */
  getAccount({ companyId, sequence }: Pick<DirectDeposit, 'companyId' | 'sequence'>) {
    return this.companies$.pipe(
      map(companies => companies.find(({ id }) => id === companyId)?.directDeposits ?? []),
      map(accounts => accounts.find(account => account.sequence === sequence)),
    );
  }

  /** @param data only what changes: the request may be approved after other changes of the account */
  change(
    path: GatewayPath,
    { companyId, sequence }: { companyId: string; sequence?: number },
    data: Partial<NewDirectDeposit>,
    approvers: Approver[],
  ): Observable<WorkflowAnswer<DirectDepositCompany[]>> {
    // The sequence is compared with undefined instead of being tested for truth, so that a
    // sequence of 0 would still be sent. Spreading false adds nothing, which leaves the parameter
    // out for a new account. An applied answer that holds a company list is normalized like a
    // loaded one, so it can replace the loaded list.
    return this.gateway
      .post<WorkflowAnswer<DirectDepositCompany[]>>(
        path,
        { data, approvers },
        { params: { companyId, ...(sequence !== undefined && { sequence }) } },
      )
      .pipe(map(readAnswer));
  }
}
