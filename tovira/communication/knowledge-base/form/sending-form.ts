/*
 * Carries a form modal's writes and attachments to the store and reads the upload state back as
 * signals. A submission passes from `submit` through `send` to the writer, and the outcome decides
 * whether the enclosing modal closes and a success alert opens, or only an analytics event is
 * tracked. The uploaded files live in the store, not in the instance, so creating an instance
 * resets them. It must be constructed where `inject` works, such as in a component's field.
 */
import { ElementRef, computed, inject, signal } from '@angular/core';
import { Store, type Action } from '@ngrx/store';
import { AnalyticsNavPushPage } from '@tovira/core/state';
import type { BannerData } from '@tovira/ui';
import { HrsdNavigationService } from '../hrsd-navigation.service';
import type { Attachment, RequestBody, RequestForm } from '../knowledge-base-api';
import { RemoveUploadedFile, ResetUploadedFiles, SubmitRequest, UploadFile } from '../store/knowledge-base.actions';
import { getUploadFileLoading, getUploadedFiles } from '../store/knowledge-base.feature';
import { Writer } from '../store/writer';

export enum RequestFormEvent {
  SubmitError = 'Mobile HRSD - Request Form Submit Error',
  SaveDraft = 'Mobile HRSD - Request Form Save Draft',
  UpdateDraft = 'Mobile HRSD - Request Form Update Draft',
  DeleteDraft = 'Mobile HRSD - Request Form Delete Draft',
}

export const uploadIdsOf = (files: readonly Attachment[]) => files.map(({ id }) => ({ upload_id: id }));

/** What HR help's form modals share: their attachments, and closing only when the server has taken the write. */
export class SendingForm {
  private readonly store = inject(Store);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly navigation = inject(HrsdNavigationService);
  private readonly writer = new Writer();
  /**
   * What the last `maySend` found. It stays set when the upload ends, which is why `banner` checks
   * `isAnyUploading` as well.
   */
  private readonly wasRefusedForUpload = signal(false);

  readonly isSaving = this.writer.isSaving;
  readonly uploadedFiles = this.store.selectSignal(getUploadedFiles);
  readonly isUploading = this.store.selectSignal(getUploadFileLoading);
  /** Slugs of the file fields whose file is on its way. */
  readonly uploadingFields = signal<readonly string[]>([]);
  private readonly isAnyUploading = computed(() => this.isUploading() || this.uploadingFields().length > 0);
  readonly banner = computed<BannerData | null>(() =>
    this.wasRefusedForUpload() && this.isAnyUploading()
      ? { mode: 'warning', messageTranslations: [{ id: 'hrsd.upload.warning' }] }
      : null,
  );

  constructor() {
    this.store.dispatch(ResetUploadedFiles());
  }

  upload(file: File): void {
    this.store.dispatch(UploadFile({ file }));
  }

  remove({ id }: Attachment): void {
    this.store.dispatch(RemoveUploadedFile({ id }));
  }

  track(name: RequestFormEvent): void {
    this.store.dispatch(AnalyticsNavPushPage({ name }));
  }

  /** False while a write or an upload runs; of the second the banner tells. */
  maySend(): boolean {
    // Written on each attempt, so that trying again after the upload has ended takes the warning
    // back.
    this.wasRefusedForUpload.set(this.isAnyUploading());
    return !this.isAnyUploading() && !this.isSaving();
  }

  async send(write: Action): Promise<boolean> {
    const isTaken = await this.writer.send(write);
    // Outside an `ion-modal` there is nothing to dismiss, and the result is still true.
    if (isTaken) await this.host.closest('ion-modal')?.dismiss();
    return isTaken;
  }

  async submit(request: RequestBody, { success_message }: RequestForm): Promise<void> {
    // `send` has waited for the dismissal, so the alert opens once the form is gone. A refused
    // write leaves the form open with its input.
    if (!(await this.send(SubmitRequest({ request })))) return this.track(RequestFormEvent.SubmitError);
    const alertTitleKey = 'hrsd.form.submit.success';
    await this.navigation.openModal(
      import('./success-alert.component').then(file => file.HrsdSuccessAlertComponent),
      { alertTitleKey, successMessage: success_message, fallbackMessageKey: 'hrsd.form.submit.successMessage' },
      alertTitleKey,
      { backdropDismiss: true },
    );
  }
}
