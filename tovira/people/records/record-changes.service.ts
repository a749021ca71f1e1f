import { Injectable, inject } from '@angular/core';
import { AuthActions, ShowToastLocalized, ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { Actions, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { LoadPendingInboxItemsById } from '@tovira/communication';
import { extractIds, selectEmployeeById, selectMyEeid, type EmployeeId } from '@tovira/core/people';
import { WorkflowCancelled, WorkflowService, type WorkflowJobCode, type WorkflowSender } from '@tovira/core/workflow';
import { ToastService, changeFailureKey, refusalOf, titleLine } from '@tovira/ui';
import { firstValueFrom, take, type Observable } from 'rxjs';

interface RecordChange {
  id: EmployeeId;
  jobCode: WorkflowJobCode;
  /** Names the record, for the header of the toasts. */
  name?: string;
  /** Identifies the change, so that it is recognised when it is sent again. */
  data: unknown;
  send: WorkflowSender;
  /** For a change that can't be made twice: whether the server has it (`unlessDone`). */
  isApplied$?: Observable<boolean>;
  /** The actions that reload the record once the change has been applied. */
  reload?: () => Action[];
  /** The toasts of an applied change and of one that waits for approval. */
  saved?: RecordToast;
  pending?: RecordToast;
}

interface RecordToast {
  id?: string;
  translationKey?: string;
  translationParams?: Record<string, string>;
}

/** The toasts of a removal. They name what was removed, since the user may have opened another record by then. */
export const removalToasts = (name: string) => ({
  saved: { translationKey: 'mobile.people.removed', translationParams: { name } },
  pending: { translationKey: 'mobile.people.removalRequested', translationParams: { name } },
});

/** Sends changes to an employee's records through the approval workflow and shows the toasts that follow. */
@Injectable({ providedIn: 'root' })
export class RecordChangesService {
  private readonly store = inject(Store);
  private readonly workflow = inject(WorkflowService);
  private readonly toasts = inject(ToastService);
  private readonly translation = inject(TranslationService);
  private readonly signedOut$ = inject(Actions).pipe(ofType(AuthActions.Logout));
  /** Settles once the change sent last has been answered. */
  private last: Promise<unknown> = Promise.resolve();

  /**
   * The header of toasts: the employee's name, unless it is the user, and that of the record. The user may have gone on to
   * another employee or record by then.
   */
  headerOf(id: EmployeeId, record?: string): string | undefined {
    const isMyself = extractIds(id).eeid === this.store.selectSignal(selectMyEeid)();
    const employee = isMyself ? null : this.store.selectSignal(selectEmployeeById(id))();
    const name = employee && [employee.preferredName || employee.firstName, employee.lastName].join(' ');
    return titleLine(name, record) || undefined;
  }

  /**
   * Sends changes one after another, so that none overtakes an earlier one. Those that are still waiting at sign-out are
   * dropped: they would be sent with the next user's token.
   */
  inTurn<Answer>(send: () => Promise<Answer>): Promise<Answer> {
    let isSignedOut = false;
    const signOut = this.signedOut$.pipe(take(1)).subscribe(() => (isSignedOut = true));
    const answer = this.last.then(() => {
      signOut.unsubscribe();
      if (isSignedOut) throw new WorkflowCancelled();
      return send();
    });
    this.last = answer.catch(() => undefined);
    return answer;
  }

  /**
   * Rejects if the change was refused; the caller tells the user. If `send` sends a whole record, it must use
   * `changeRecord`.
   */
  submit(change: RecordChange): Promise<void> {
    return this.inTurn(() => this.send(change));
  }

  private async send({
    id,
    name,
    jobCode,
    data,
    send,
    isApplied$,
    reload,
    saved,
    pending,
  }: RecordChange): Promise<void> {
    const signedOut = { status: 'failed', error: new WorkflowCancelled() } as const;
    const change = { employeeId: id, jobCode, data, isApplied$ };
    const outcome = await firstValueFrom(this.workflow.run(send, change), { defaultValue: signedOut });
    const toast = (more: object) =>
      ShowToastLocalized({
        id: `${jobCode} ${outcome.status}`,
        header: this.headerOf(id, name),
        translationKey: 'mobile.people.changeSaved',
        type: ToastType.Success,
        ...more,
      });
    const reloadRecord = () => reload?.().forEach(action => this.store.dispatch(action));
    const reloadPending = () => this.store.dispatch(LoadPendingInboxItemsById({ employeeId: id, jobCode }));
    switch (outcome.status) {
      case 'applied':
        this.store.dispatch(toast({ ...saved }));
        return reloadRecord();
      case 'pending':
      case 'accepted':
        this.store.dispatch(toast({ translationKey: 'mobile.core.successfullySubmittedRequest', ...pending }));
        reloadPending();
        return outcome.status === 'accepted' ? reloadRecord() : undefined;
      case 'failed':
        throw outcome.error;
    }
  }

  /** Shows why a change was refused, for changes that have no form. `name` is that of the record. */
  tellFailure(id: EmployeeId, error: unknown, name?: string): void {
    const message = this.failureTextOf(error);
    if (message) this.toasts.showToast({ header: this.headerOf(id, name), message, type: ToastType.Danger });
  }

  /** For a `FormSubmission`: why a change was refused, or nothing if the user cancelled it. */
  readonly failureTextOf = (error: unknown): string => {
    if (error instanceof WorkflowCancelled) return '';
    const text = this.translation.instant(changeFailureKey(error, 'mobile.people.changeNotSaved'));
    const reason = refusalOf(error);
    return reason ? `${text} ${reason}` : text;
  };
}
