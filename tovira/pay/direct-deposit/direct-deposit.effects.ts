/*
 * Turns direct deposit actions into requests, and their results into outcome actions and toasts.
 * Entering a page or the hub dispatches a load, which also fetches the requests waiting for
 * approval. Changes pass through a write queue to `workflow.submit`, which ends in success,
 * pending or failure; each outcome carries its `write`, so the sender can recognise it. A change
 * success stops a running load, and starts a new one if it brings no accounts.
 */
import { inject, Injectable } from '@angular/core';
import { type GatewayPath } from '@frame/http';
import { ChangedMeanwhileError } from '@frame/http/not-sent';
import { navigatedToPage } from '@frame/navigation';
import { injectLoadOn } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { LoadPendingInboxItemsById } from '@tovira/communication';
import { MYSELF } from '@tovira/core/people';
import { changeFields, unlessDone } from '@tovira/core/http/record-writes';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { WorkflowJobCode, workflowPendingToast, WorkflowService } from '@tovira/core/workflow';
import { titleLine } from '@tovira/ui/app-bar/title-line';
import { filter, map, merge, switchMap, takeUntil } from 'rxjs';
import { refusalNotices, savedNotice } from '../shared/change-notices';
import { injectHubLoads } from '../store/hub-loads';
import { DirectDepositPath, type DirectDeposit, type NewDirectDeposit } from './direct-deposit-api';
import { BANK_FIELDS, nameOf } from './direct-deposit-rules';
import * as Deposits from './direct-deposit.actions';
import { DirectDepositService } from './direct-deposit.service';

interface ChangeRequest {
  path: GatewayPath;
  /**
   * The translation key of the toast shown once the change is applied, not while it waits for
   * approval.
   */
  notice: string;
  /** Whether the account is active afterwards. Undefined after a removal, and for changes that can be made twice. */
  active?: boolean;
}

/**
 * Typed as a record over the action types, so a new change without an entry here doesn't compile.
 */
const REQUESTS: Record<Deposits.DirectDepositChange['type'], ChangeRequest> = {
  [Deposits.AddDirectDeposit.type]: { path: DirectDepositPath.add, notice: 'mobile.pay.directDeposit.accountAdded' },
  [Deposits.EditDirectDepositAccountDetails.type]: {
    path: DirectDepositPath.details,
    notice: 'mobile.pay.directDeposit.accountChanged',
  },
  [Deposits.EditDirectDepositAmount.type]: {
    path: DirectDepositPath.allocation,
    notice: 'mobile.pay.directDeposit.accountChanged',
  },
  [Deposits.ActivateDirectDeposit.type]: {
    path: DirectDepositPath.activate,
    notice: 'mobile.pay.directDeposit.accountActivated',
    active: true,
  },
  [Deposits.InactivateDirectDeposit.type]: {
    path: DirectDepositPath.inactivate,
    notice: 'mobile.pay.directDeposit.accountInactivated',
    active: false,
  },
  [Deposits.DeleteDirectDeposit.type]: {
    path: DirectDepositPath.delete,
    notice: 'mobile.pay.directDeposit.accountDeleted',
  },
};

/**
 * Treated as one value when details are edited: correcting the account number also sends the bank
 * and routing number. The text tells the user what is stored now, with the account number masked,
 * such as `***6789`.
 */
const BANK = {
  fields: BANK_FIELDS,
  textOf: ({ bankName, routingNumber, accountNumber }: DirectDeposit) =>
    titleLine(bankName, routingNumber, `***${accountNumber.slice(-4)}`),
};

/**
 * For an addition, `sequence` is undefined.
 */
const idOf = ({ companyId, sequence }: { companyId: string; sequence?: number }) => ({ companyId, sequence });

/** What a change says about the account. */
function dataOf({ type, payload }: Deposits.DirectDepositChange): Partial<NewDirectDeposit> {
  if (type === Deposits.AddDirectDeposit.type) return payload;
  // For an edit these are all entered values, not just the differing ones; the other changes say
  // nothing beyond their type and the account's key.
  return 'entered' in payload ? payload.entered : {};
}

@Injectable()
export class DirectDepositEffects {
  private readonly actions = inject(Actions);
  private readonly service = inject(DirectDepositService);
  private readonly workflow = inject(WorkflowService);
  private readonly loadOn = injectLoadOn();
  private readonly queueWrites = injectWriteQueue();
  private readonly hubLoads$ = injectHubLoads('CORE_MYSELF_PAY_DIRECT_DEPOSIT_VIEW');

  readonly loadOnEntry$ = createEffect(() =>
    merge(
      this.hubLoads$,
      this.actions.pipe(navigatedToPage(['DirectDepositListPage', 'DirectDepositDetailPage'])),
    ).pipe(map(() => Deposits.LoadDirectDeposits())),
  );

  readonly load$ = this.loadOn(
    Deposits.LoadDirectDeposits,
    // The response to a change is newer.
    () => this.service.load().pipe(takeUntil(this.actions.pipe(ofType(Deposits.DirectDepositChangeSuccess)))),
    Deposits.LoadDirectDepositsSuccess,
    error => Deposits.LoadDirectDepositsFail({ error }),
  );

  /**
   * A change waiting for approval brings no companies, and its success has just stopped any
   * running load. An empty list counts as an answer and causes no load.
   */
  readonly loadWhatTheChangeDidNotTell$ = createEffect(() =>
    this.actions.pipe(
      ofType(Deposits.DirectDepositChangeSuccess),
      switchMap(({ companies }) => (companies ? [] : [Deposits.LoadDirectDeposits()])),
    ),
  );

  /** The form shows the account number that stays. */
  readonly loadWhatOthersHaveChanged$ = createEffect(() =>
    this.actions.pipe(
      ofType(Deposits.DirectDepositChangeFail),
      filter(({ payload }) => payload.error instanceof ChangedMeanwhileError),
      map(() => Deposits.LoadDirectDeposits()),
    ),
  );

  readonly loadPendingChanges$ = createEffect(() =>
    this.actions.pipe(
      ofType(Deposits.LoadDirectDeposits),
      map(() => LoadPendingInboxItemsById({ employeeId: MYSELF, jobCode: WorkflowJobCode.DirectDeposit })),
    ),
  );

  readonly change$ = createEffect(() =>
    this.actions.pipe(
      ofType(...Deposits.CHANGES),
      this.queueWrites((write: Deposits.DirectDepositChange) => {
        const { type, payload } = write;
        const name = nameOf(payload);
        return this.workflow.submit(
          approvers => {
            // Must come first: an addition has no account to look up yet, and the type check
            // narrows `payload` for the code below.
            if (type === Deposits.AddDirectDeposit.type) return this.service.add(payload, approvers);
            const send = (data: Partial<NewDirectDeposit>) =>
              this.service.change(REQUESTS[type].path, idOf(payload), data, approvers);
            if (!('entered' in payload)) {
              // Compares the stored state with the one wanted. After a deletion the account is
              // missing, so undefined equals the undefined `active` of its entry: done. If it
              // still exists, true or false doesn't match. For an inactivation, a missing account
              // is not done, as undefined isn't false.
              const isDone = (account?: DirectDeposit) => account?.active === REQUESTS[type].active;
              return unlessDone(send({}), this.service.getAccount(payload).pipe(map(isDone)));
            }
            // Edits are compared with the account as it is stored now, not only with what the form
            // showed. Only the details edit has `stored`, so only there are the bank fields kept
            // together; an edited amount has no such group.
            return changeFields(
              this.service.getAccount(payload),
              payload.shown,
              payload.entered,
              send,
              'stored' in payload ? { stored: payload.stored, values: [BANK] } : undefined,
            );
          },
          {
            onSuccess: companies => [
              Deposits.DirectDepositChangeSuccess({ write, companies }),
              savedNotice(REQUESTS[type].notice, { name }),
            ],
            // Leaves out `companies`, which makes `loadWhatTheChangeDidNotTell$` fetch the
            // accounts.
            onPending: () => [
              Deposits.DirectDepositChangeSuccess({ write }),
              workflowPendingToast('direct-deposit-pending', name),
            ],
            onFail: error => [
              Deposits.DirectDepositChangeFail({ write, error }),
              ...(Deposits.FORM_CHANGES.includes(type) ? [] : refusalNotices(error, name)),
            ],
          },
          {
            employeeId: MYSELF,
            jobCode: WorkflowJobCode.DirectDeposit,
            data: { type, ...idOf(payload), ...dataOf(write) },
          },
        );
      }),
    ),
  );
}
