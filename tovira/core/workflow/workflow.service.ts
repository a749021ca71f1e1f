import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { AuthActions, LoggerService, ShowToastLocalized, ToastType } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { CancelledError } from '@frame/http/not-sent';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';
import { Actions, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { catchError, defer, last, map, mergeMap, of, switchMap, takeUntil, throwError, type Observable } from 'rxjs';
import { isSame } from '../http/is-same';
import type { FindableChange } from '../http/record-writes';
import { SecondTries } from '../http/second-tries';
import { selectMyEeid } from '../people/employee-data.selectors';
import { extractIds, type EmployeeId } from '../people/employee-id';
import { WriteQueue } from '../state/write-queue';
import {
  INBOX_PENDING_PATH,
  type Approver,
  type PendingRequest,
  type WorkflowAnswer,
  type WorkflowJobCode,
} from './workflow-api';

/** The error if the user cancels when asked to choose an approver. */
export class WorkflowCancelled extends CancelledError {
  constructor() {
    super('The user chose no approver.');
  }
}

type WorkflowOutcome<Result = unknown> =
  | { status: 'applied'; result: Result | undefined }
  | { status: 'pending' }
  /** The gateway has taken the change, but didn't say whether it is applied or waits for approval. */
  | { status: 'accepted' }
  | { status: 'failed'; error: unknown };

interface WorkflowHandlers<Result = unknown> {
  onSuccess(result: Result | undefined): Action | Action[];
  onPending(): Action | Action[];
  /** Reloads the record after `onPending` if the gateway didn't say whether the change is applied already. */
  reload?(): Action[];
  onFail(error: unknown): Action | Action[];
}

/**
 * Sends the change with these approvers. Emits undefined if the response was lost, but the record has the change. Wrap the
 * request in `findable` if the record can't tell.
 */
export type WorkflowSender<Result = unknown> = (
  approvers: Approver[],
) => FindableChange<WorkflowAnswer<Result> | undefined>;

/** Identifies a change, so that it is recognised when it is sent again. */
interface WorkflowChange {
  /** Whose record it changes. */
  employeeId: EmployeeId;
  jobCode: WorkflowJobCode;
  /** What it changes. */
  data: unknown;
}

interface PendingRequests {
  about: EmployeeId;
  jobCode: WorkflowJobCode;
  requests: PendingRequest[];
}

const hasNoList = (error: unknown) => error instanceof HttpErrorResponse && [403, 404].includes(error.status);

/** @param header what it is about: whose record, if it isn't the user's own, or which of several */
export const workflowPendingToast = (id: string, header?: string) =>
  ShowToastLocalized({
    id,
    header,
    translationKey: 'mobile.core.successfullySubmittedRequest',
    type: ToastType.Success,
  });

/** Submits changes that may need approval. The server decides whether they do, and who can approve them. */
@Injectable({ providedIn: 'root' })
export class WorkflowService {
  private readonly alerts = inject(AlertController);
  private readonly translation = inject(TranslationService);
  private readonly logger = inject(LoggerService);
  private readonly gateway = inject(GatewayClient);
  private readonly myEeid = inject(Store).selectSignal(selectMyEeid);
  private readonly signedOut$ = inject(Actions).pipe(ofType(AuthActions.Logout));
  private readonly queue = inject(WriteQueue);
  private readonly tries = new SecondTries<PendingRequests>();

  /** For effects: emits the actions of exactly one handler. */
  submit<Result>(
    send: WorkflowSender<Result>,
    handlers: WorkflowHandlers<Result>,
    change: WorkflowChange,
  ): Observable<Action> {
    return this.run(send, change).pipe(
      map(outcome => {
        if (outcome.status === 'applied') return handlers.onSuccess(outcome.result);
        if (outcome.status === 'failed') return handlers.onFail(outcome.error);
        const reload = outcome.status === 'accepted' ? handlers.reload?.() : undefined;
        return [handlers.onPending(), reload ?? []].flat();
      }),
      mergeMap(actions => [actions].flat()),
    );
  }

  /** Emits one outcome and never errors. The user chooses an approver each time the gateway asks for one. */
  run<Result>(send: WorkflowSender<Result>, change: WorkflowChange): Observable<WorkflowOutcome<Result>> {
    const attempt = (approvers: Approver[]): Observable<WorkflowOutcome<Result>> =>
      defer(() => this.unlessPending(send, approvers, change)).pipe(
        last(),
        switchMap(answer => {
          // The response was lost, but the record has the change.
          if (answer === undefined) return of({ status: 'applied', result: undefined } as const);
          if (answer?.workflowStatus === 'applied') return of({ status: 'applied', result: answer.result } as const);
          if (answer?.workflowStatus !== 'approverRequired')
            return of({ status: answer?.workflowStatus ?? 'accepted' } as const);
          // One question at a time.
          return this.queue
            .inTurn(
              'choice of an approver',
              defer(() => this.chooseApprover(answer.candidates, approvers)),
            )
            .pipe(switchMap(approver => attempt([...approvers, approver])));
        }),
      );
    return attempt([]).pipe(
      catchError((error: unknown) => {
        if (!(error instanceof WorkflowCancelled)) this.logger.warn('WorkflowService: a request failed.', { error });
        // Headers are parsed at first use, which fails once the store has frozen the action that carries the error.
        if (error instanceof HttpErrorResponse) error.headers.keys();
        return of({ status: 'failed', error } as const);
      }),
      takeUntil(this.signedOut$),
    );
  }

  /** After a lost response, the change may already be waiting for its approver. */
  private unlessPending<Result>(
    send: WorkflowSender<Result>,
    approvers: Approver[],
    { employeeId, jobCode, data }: WorkflowChange,
  ): Observable<WorkflowAnswer<Result> | undefined> {
    const query = { eeid: extractIds(employeeId).eeid, jobCode };
    return this.tries.make(
      // Without the approvers: whoever tries again could choose another one, and there would be two requests.
      { employeeId, jobCode, data },
      send(approvers),
      // The list doesn't tell what a request changes.
      ({ about, jobCode: kind, requests }) =>
        requests
          .filter(() => about === employeeId && kind === jobCode)
          .filter(({ byEmployeeId }) => isSame(this.myEeid(), byEmployeeId))
          .map(({ _links }) => ({ id: _links.self.href, workflowStatus: 'pending' as const })),
      this.gateway.getList<PendingRequest>(INBOX_PENDING_PATH, { query, retry: false }).pipe(
        // Without the list, users must check themselves whether to send a change again.
        catchError((error: unknown) => (hasNoList(error) ? of([]) : throwError(() => error))),
        map(requests => ({ about: employeeId, jobCode, requests })),
      ),
    );
  }

  /** @param chosen approvers whom the user has chosen before: some changes need several */
  private async chooseApprover(offered: Approver[], chosen: Approver[]): Promise<Approver> {
    const candidates = offered.filter(({ id }) => !chosen.some(approver => approver.id === id));
    if (!candidates.length) throw new Error('The gateway names nobody who could approve the request.');
    if (candidates.length === 1) return candidates[0];
    const alert = await this.alerts.create({
      header: this.translation.instant(
        chosen.length ? 'mobile.workflow.chooseNextApprover' : 'mobile.workflow.chooseApprover',
      ),
      message: this.translation.instant('mobile.workflow.needsApproval'),
      inputs: candidates.map(({ id, fullName }, index) => ({
        type: 'radio',
        label: fullName,
        value: id,
        checked: index === 0,
      })),
      buttons: [
        { text: this.translation.instant('pellora.Cancel'), role: 'cancel' },
        { text: this.translation.instant('mobile.workflow.sendRequest'), role: 'confirm' },
      ],
    });
    await alert.present();
    const { data, role } = await alert.onWillDismiss<{ values: string }>();
    const choice = role === 'confirm' && candidates.find(({ id }) => id === data?.values);
    if (!choice) throw new WorkflowCancelled();
    return choice;
  }
}
