import type { HttpErrorResponse } from '@angular/common/http';
import { DestroyRef, ElementRef, Injectable, inject, signal, type Type } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { isUnanswered, mayShowAfterReload, toProblemDetail } from '@frame/http';
import { TranslationService } from '@frame/language';
import { AlertController, ModalController } from '@frame/ui/overlays';
import { Store, type Action } from '@ngrx/store';
import { LoadPendingInboxItemsById } from '@tovira/communication';
import type { EmployeeId } from '@tovira/core/people';
import { WorkflowCancelled, WorkflowService, type WorkflowJobCode, type WorkflowSender } from '@tovira/core/workflow';
import { ToastService, type BannerData } from '@tovira/ui';
import { firstValueFrom } from 'rxjs';

export type ChangeOutcome = { status: 'applied' | 'pending' } | { status: 'failed'; error: unknown };

export interface RecordChange {
  id: EmployeeId;
  jobCode: WorkflowJobCode;
  /** What `send` sends. */
  data: unknown;
  send: WorkflowSender;
  /** What loads the record anew once the change is applied. */
  reload?: () => Action[];
  /** The toasts of an applied change and of one that waits for approval. */
  saved?: { id?: string; translationKey?: string };
  pending?: { id?: string; translationKey?: string };
}

/** One of the first two says whose record the form changes. */
interface FormInputs {
  employeeId?: EmployeeId;
  profile?: { id: EmployeeId } | null;
  [name: string]: unknown;
}

/** What the forms of an employee's records have in common: the modal, the way through the workflow, the notices. */
@Injectable({ providedIn: 'root' })
export class RecordChangesService {
  private readonly store = inject(Store);
  private readonly workflow = inject(WorkflowService);
  private readonly modals = inject(ModalController);
  private readonly alerts = inject(AlertController);
  private readonly toasts = inject(ToastService);
  private readonly translation = inject(TranslationService);
  private modalOpen = false;

  /** One form at a time. */
  async openForm(
    id: string,
    titleKey: string,
    load: () => Promise<Type<unknown>>,
    componentProps: FormInputs,
  ): Promise<void> {
    if (this.modalOpen) return;
    this.modalOpen = true;
    const employeeId = componentProps.employeeId ?? componentProps.profile?.id;
    if (employeeId) this.workflow.begin(employeeId);
    try {
      const modal = await this.modals.create({
        id,
        component: await load(),
        componentProps,
        cssClass: 'tmb-form',
        backdropDismiss: false,
        htmlAttributes: { 'aria-label': this.translation.instant(titleKey) },
      });
      await modal.present();
      await modal.onDidDismiss();
    } catch {
      this.toasts.showToastLocalized({ translationKey: 'mobile.core.error', type: ToastType.Danger });
    } finally {
      this.modalOpen = false;
    }
  }

  /** A failure is left to the caller to tell. */
  async submit({ id, jobCode, data, send, reload, saved, pending }: RecordChange): Promise<ChangeOutcome> {
    const signedOut: ChangeOutcome = { status: 'failed', error: new WorkflowCancelled() };
    const change = { employeeId: id, jobCode, data };
    const outcome = await firstValueFrom(this.workflow.run(send, change), { defaultValue: signedOut });
    const toast = (more: object) =>
      ShowToastLocalized({
        id: `${jobCode} ${outcome.status}`,
        translationKey: 'mobile.people.changeSaved',
        type: ToastType.Success,
        ...more,
      });
    if (outcome.status === 'applied') {
      for (const action of [toast({ ...saved }), ...(reload?.() ?? [])]) this.store.dispatch(action);
    } else if (outcome.status === 'pending') {
      this.store.dispatch(toast({ translationKey: 'mobile.core.successfullySubmittedRequest', ...pending }));
      this.store.dispatch(LoadPendingInboxItemsById({ employeeId: id, jobCode }));
    } else if (mayShowAfterReload(outcome.error)) {
      const loads = [LoadPendingInboxItemsById({ employeeId: id, jobCode }), ...(reload?.() ?? [])];
      for (const action of loads) this.store.dispatch(action);
    }
    return outcome;
  }

  /** For a change that has no form in which to say so. */
  tellFailure(outcome: ChangeOutcome, id?: string): void {
    if (outcome.status !== 'failed' || outcome.error instanceof WorkflowCancelled) return;
    const message = [this.translation.instant(failureKey(outcome.error)), ...reasonsOf(outcome.error)].join(' ');
    this.toasts.showToast({ id, message, type: ToastType.Danger });
  }

  /** Takes ready texts. */
  async confirmRemoval(header: string, message?: string, onConfirmed?: () => void): Promise<boolean> {
    const alert = await this.alerts.create({
      header,
      message,
      buttons: [
        { text: this.translation.instant('mobile.common.cancel'), role: 'cancel' },
        { text: this.translation.instant('pellora.RemoveButton'), role: 'destructive', handler: onConfirmed },
      ],
    });
    await alert.present();
    return (await alert.onWillDismiss()).role === 'destructive';
  }
}

const failureKey = (error: unknown) =>
  isUnanswered(error) ? 'mobile.common.changeUnconfirmed' : 'mobile.people.changeNotSaved';

/** What the gateway says about a refusal, where that is meant for the user. */
function reasonsOf(error: unknown): string[] {
  const problem = toProblemDetail(error as HttpErrorResponse);
  return problem && problem.status < 500 ? [problem.title] : [];
}

/** Says in a form why its change was not taken; nothing when the user has withdrawn it. */
export const failureBanner = (error: unknown): BannerData | null =>
  error instanceof WorkflowCancelled
    ? null
    : { mode: 'error', messages: reasonsOf(error), messageTranslations: [{ id: failureKey(error) }] };

/** A form's state while it is sent: one submit at a time. It closes its modal, or stays as typed and says why. */
export class FormSubmission {
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly lifetime = inject(DestroyRef);
  private readonly changes = inject(RecordChangesService);

  readonly submitting = signal(false);
  readonly submitError = signal<BannerData | null>(null);

  /** @param failureId of the toast that tells of a failure after the form was closed */
  constructor(private readonly failureId?: string) {}

  /** Tells whether the change was taken. */
  async run(submit: () => Promise<ChangeOutcome>): Promise<boolean> {
    if (this.submitting()) return false;
    this.submitting.set(true);
    this.submitError.set(null);
    const outcome = await submit();
    if (outcome.status !== 'failed') await this.host.closest('ion-modal')?.dismiss();
    else if (this.lifetime.destroyed) this.changes.tellFailure(outcome, this.failureId);
    else this.submitError.set(failureBanner(outcome.error));
    this.submitting.set(false);
    return outcome.status !== 'failed';
  }
}
