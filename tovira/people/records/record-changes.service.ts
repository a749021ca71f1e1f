import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { Store, type Action } from '@ngrx/store';
import { LoadPendingInboxItemsById } from '@tovira/communication';
import { MYSELF, extractIds, selectEmployeeById, selectMyEeid, type EmployeeId } from '@tovira/core/people';
import { WriteQueue } from '@tovira/core/state/write-queue';
import { WorkflowCancelled, WorkflowJobCode, WorkflowService, type WorkflowSender } from '@tovira/core/workflow';
import { ToastService, changeFailureKey, refusalOf, titleLine } from '@tovira/ui';
import { defer, firstValueFrom } from 'rxjs';

interface RecordChange {
  id: EmployeeId;
  jobCode: WorkflowJobCode;
  /** Names the record, for the header of the toasts. */
  name?: string;
  /** Identifies the change, so that it is recognised when it is sent again. */
  data: unknown;
  send: WorkflowSender;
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
  private readonly queue = inject(WriteQueue);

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

  /** The name of an employee's record for the write queue. "myself" and the user's own id are the same employee. */
  recordOf(id: EmployeeId): string {
    const { eeid } = extractIds(id);
    return `employee ${eeid === MYSELF ? this.store.selectSignal(selectMyEeid)() : eeid}`;
  }

  /**
   * Rejects if the change was refused; the caller tells the user. If `send` sends a whole record, it must use
   * `changeRecord`.
   */
  submit(change: RecordChange): Promise<void> {
    const { id, jobCode } = change;
    // Nothing else should wait for files, whose upload may take long.
    const isUpload = [WorkflowJobCode.Document, WorkflowJobCode.Picture].includes(jobCode);
    const record = isUpload ? `${jobCode} of ${this.recordOf(id)}` : this.recordOf(id);
    return firstValueFrom(
      this.queue.inTurn(
        record,
        defer(() => this.send(change)),
      ),
    );
  }

  private async send({ id, name, jobCode, data, send, reload, saved, pending }: RecordChange): Promise<void> {
    const signedOut = { status: 'failed', error: new WorkflowCancelled() } as const;
    const change = { employeeId: id, jobCode, data };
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
