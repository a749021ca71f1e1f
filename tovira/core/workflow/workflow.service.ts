import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { AuthActions, LoggerService, ShowToastLocalized, ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';
import { Actions, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import { catchError, defer, from, last, map, mergeMap, of, switchMap, takeUntil, type Observable } from 'rxjs';
import type { Approver, WorkflowAnswer } from './workflow-api';

/** The error of a request that the user has withdrawn when asked for an approver. They need not be told of it. */
export class WorkflowCancelled extends Error {
  constructor() {
    super('The user chose no approver.');
  }
}

export type WorkflowOutcome<Result = unknown> =
  | { status: 'applied'; result: Result | undefined }
  | { status: 'pending'; approvers: Approver[] }
  | { status: 'failed'; error: unknown };

export interface WorkflowHandlers<Result = unknown> {
  onSuccess(result: Result | undefined): Action | Action[];
  onPending(): Action | Action[];
  onFail(error: unknown): Action | Action[];
}

/** Sends the change with these approvers. */
export type WorkflowSender<Result = unknown> = (approvers: Approver[]) => Observable<WorkflowAnswer<Result>>;

export const workflowPendingToast = (id: string) =>
  ShowToastLocalized({ id, translationKey: 'mobile.core.successfullySubmittedRequest', type: ToastType.Success });

/** Submits changes that may need somebody's approval. */
@Injectable({ providedIn: 'root' })
export class WorkflowService {
  private readonly alerts = inject(AlertController);
  private readonly translation = inject(TranslationService);
  private readonly logger = inject(LoggerService);
  private readonly signedOut$ = inject(Actions).pipe(ofType(AuthActions.Logout));

  /** For effects: the actions of exactly one handler. */
  submit<Result>(send: WorkflowSender<Result>, handlers: WorkflowHandlers<Result>): Observable<Action> {
    return this.run(send).pipe(
      map(outcome => {
        if (outcome.status === 'applied') return handlers.onSuccess(outcome.result);
        return outcome.status === 'pending' ? handlers.onPending() : handlers.onFail(outcome.error);
      }),
      mergeMap(actions => [actions].flat()),
    );
  }

  /** Gives one outcome and never fails. Where the gateway offers several approvers, the user chooses in between. */
  run<Result>(send: WorkflowSender<Result>): Observable<WorkflowOutcome<Result>> {
    const attempt = (approvers: Approver[]) => defer(() => send(approvers)).pipe(last());
    return attempt([]).pipe(
      switchMap(answer =>
        answer?.workflowStatus === 'approverRequired'
          ? from(this.chooseApprover(answer.candidates)).pipe(switchMap(approver => attempt([approver])))
          : of(answer),
      ),
      map((answer): WorkflowOutcome<Result> => {
        if (answer?.workflowStatus === 'applied') return { status: 'applied', result: answer.result };
        if (answer?.workflowStatus === 'pending') return { status: 'pending', approvers: answer.approvers };
        throw new Error('The gateway did not say what has become of the request.');
      }),
      catchError((error: unknown) => {
        if (!(error instanceof WorkflowCancelled)) this.logger.warn('WorkflowService: a request failed.', { error });
        // Headers are parsed at first use, which fails once the store has frozen the action that carries the error.
        if (error instanceof HttpErrorResponse) error.headers.keys();
        return of({ status: 'failed', error } as const);
      }),
      takeUntil(this.signedOut$),
    );
  }

  private async chooseApprover(candidates: Approver[]): Promise<Approver> {
    if (!candidates.length) throw new Error('The gateway names nobody who could approve the request.');
    if (candidates.length === 1) return candidates[0];
    const alert = await this.alerts.create({
      header: this.translation.instant('mobile.workflow.chooseApprover'),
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
    const chosen = role === 'confirm' && candidates.find(({ id }) => id === data?.values);
    if (!chosen) throw new WorkflowCancelled();
    return chosen;
  }
}
