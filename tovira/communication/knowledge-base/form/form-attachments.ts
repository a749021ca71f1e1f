import { DestroyRef, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import type { AbstractControl } from '@angular/forms';
import { ToastType } from '@frame/contracts';
import { Store } from '@ngrx/store';
import { ToastService, type BannerData } from '@tovira/ui';
import { finalize, type Subscription } from 'rxjs';
import { HrsdFileUploadService, HrsdSharedService } from '../hrsd-api.services';
import type { Attachment, UploadResult } from '../knowledge-base-api';
import { RemoveUploadedFile, ResetUploadedFiles, UploadFile } from '../store/knowledge-base.actions';
import { getUploadFileLoading, getUploadedFiles } from '../store/knowledge-base.slice';

/** The files that the user attaches to one of HR help's forms. Make it in a field of the form's component. */
export class FormAttachments {
  private readonly store = inject(Store);
  private readonly service = inject(HrsdFileUploadService);
  private readonly shared = inject(HrsdSharedService);
  private readonly toasts = inject(ToastService);
  private readonly destroyRef = inject(DestroyRef);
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

  /** By the slug of the file field. */
  private readonly fieldUploads = new Map<string, Subscription>();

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

  /** Uploads a file field's file. Choosing another file cancels the earlier upload, which could finish last. */
  uploadTo(slug: string, file: File, done: (upload: UploadResult) => void): void {
    this.cancel(slug);
    this.uploadingFields.update(slugs => [...slugs, slug]);
    const upload = this.service
      .fileUpload(file)
      .pipe(
        takeUntilDestroyed(this.destroyRef),
        finalize(() => this.uploadingFields.update(slugs => slugs.filter(other => other !== slug))),
      )
      .subscribe({
        next: done,
        error: (error: unknown) => {
          const message = this.shared.getFailureAsString({ error }, 'hrsd.error.uploadFile');
          this.toasts.showToast({ message, type: ToastType.Danger });
        },
      });
    this.fieldUploads.set(slug, upload);
  }

  cancel(slug: string): void {
    this.fieldUploads.get(slug)?.unsubscribe();
  }

  /** False while a file is being uploaded; the banner then says so. */
  areComplete(): boolean {
    this.wasRefused.set(this.isAnyUploading());
    return !this.isAnyUploading();
  }
}
