/*
 * Gives the direct deposit screens one injectable that reads the store as signals, starts the load
 * and opens the related pages. Data runs in a circle: reload() dispatches the load action, the
 * reducer updates the slice, and the signals here follow. Changes to accounts don't pass through
 * here, since the forms send those actions through their own submission.
 */
import { computed, inject, Injectable } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PendingInboxItemsFacade } from '@tovira/core/inbox/pending-inbox-items.facade';
import { MYSELF } from '@tovira/core/people';
import { WorkflowJobCode } from '@tovira/core/workflow';
import { LoadDirectDeposits } from './direct-deposit.actions';
import * as Select from './direct-deposit.slice';
import type { DirectDepositId } from './direct-deposit.slice';

/** The data and the navigation of the direct deposit screens. */
@Injectable({ providedIn: 'root' })
export class DirectDepositFacade {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);
  /**
   * Must stay below the store field, because field initializers run from top to bottom. The loaded
   * and error signals are derived from this one.
   */
  readonly load = this.store.selectSignal(Select.getDirectDepositsLoad);

  readonly loaded = computed(() => this.load().loaded);
  readonly error = computed(() => this.load().error);
  readonly companies = this.store.selectSignal(Select.getDirectDepositCompanies);
  readonly accountTypes = this.store.selectSignal(Select.getAccountTypes);
  readonly activeDirectDepositsByCompany = this.store.selectSignal(Select.getActiveDirectDepositsByCompany);
  readonly inactiveDirectDepositsByCompany = this.store.selectSignal(Select.getInactiveDirectDepositsByCompany);
  readonly hasDirectDepositAccounts = this.store.selectSignal(Select.getHasAccounts);
  readonly hasActiveDirectDepositAccounts = this.store.selectSignal(Select.getHasActiveAccounts);
  readonly hasInactiveDirectDepositAccounts = this.store.selectSignal(Select.getHasInactiveAccounts);
  readonly pendingChanges$ = inject(PendingInboxItemsFacade).getPendingInboxItemsById(
    MYSELF,
    WorkflowJobCode.DirectDeposit,
  );

  /**
   * Runs the selector's projector directly on the companies() signal, so a computed() that calls
   * this method reruns when the companies change. The result is undefined if no company or no
   * sequence matches.
   */
  account({ companyId, sequence }: DirectDepositId) {
    return Select.getDirectDepositForEmployee({ employeeId: 'myself', companyId, sequence }).projector(
      this.companies(),
    );
  }

  /** The active accounts of a company. */
  getDirectDepositsForCompany(companyId: string) {
    // A company that isn't in the list gives an empty array, not undefined, so callers can pass
    // the result straight on to lists and sums.
    return this.activeDirectDepositsByCompany().find(group => group.companyId === companyId)?.directDeposits ?? [];
  }

  reload(): void {
    this.store.dispatch(LoadDirectDeposits());
  }

  viewAll(): void {
    this.navigation.forward('DirectDepositListPage');
  }

  viewDirectDepositDetail({ companyId, sequence }: DirectDepositId): void {
    this.navigation.forward('DirectDepositDetailPage', { params: { companyId, sequence } });
  }

  viewPendingChanges(): void {
    this.navigation.forward('PendingWorkflowRequestsPage', {
      queryParams: { employeeId: MYSELF, jobCode: WorkflowJobCode.DirectDeposit },
    });
  }
}
