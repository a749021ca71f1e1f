import { computed, inject, signal } from '@angular/core';
import type { AbstractControl } from '@angular/forms';
import { Store } from '@ngrx/store';
import type { BannerData } from '@tovira/ui';
import type { Attachment } from '../knowledge-base-api';
import { RemoveUploadedFile, ResetUploadedFiles, UploadFile } from '../store/knowledge-base.actions';
import { getUploadFileLoading, getUploadedFiles } from '../store/knowledge-base.slice';

export const uploadIdsOf = (files: readonly Attachment[]) => files.map(({ id }) => ({ upload_id: id }));

/** The files that the user attaches to one of HR help's forms. Make it in a field of the form's component. */
export class FormAttachments {
  private readonly store = inject(Store);
  private readonly wasRefused = signal(false);

  readonly uploadedFiles = this.store.selectSignal(getUploadedFiles);
  readonly isUploading = this.store.selectSignal(getUploadFileLoading);
  /** Slugs of the file fields whose file is being uploaded. */
  readonly uploadingFields = signal<readonly string[]>([]);
  private readonly isAnyUploading = computed(() => this.isUploading() || this.uploadingFields().length > 0);
  readonly banner = computed<BannerData | null>(() =>
    this.wasRefused() && this.isAnyUploading()
      ? { mode: 'warning', messageTranslations: [{ id: 'hrsd.upload.warning' }] }
      : null,
  );

  /** @param form is marked as changed when files are added, so that the user is asked before they are lost */
  constructor(private readonly form: AbstractControl) {
    this.store.dispatch(ResetUploadedFiles());
  }

  upload(file: File): void {
    this.form.markAsDirty();
    this.store.dispatch(UploadFile({ file }));
  }

  remove({ id }: Attachment): void {
    this.form.markAsDirty();
    this.store.dispatch(RemoveUploadedFile({ id }));
  }

  /** False while a file is being uploaded; the banner then says so. */
  areComplete(): boolean {
    this.wasRefused.set(this.isAnyUploading());
    return !this.isAnyUploading();
  }
}
