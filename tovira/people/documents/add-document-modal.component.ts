/*
 * A modal form that uploads a document to a person's record. Opening it asks the store for the
 * document categories, and the inner form appears once they are there. A file arrives from the
 * camera, the photo album or the file chooser, and each way ends in `onFileSelect`, which checks
 * the size and puts the file into the form. `onSubmit` then checks the form and has the upload
 * service send it, with `submission` holding the progress and any refusal.
 */
import { Component, Input, inject, signal, viewChild, type OnInit } from '@angular/core';
import { ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import type { CameraOptions } from '@plugins/phone-plugins';
import { MyselfDataService, type EmployeeId } from '@tovira/core/people';
import {
  AppBarActionService,
  FileSelectComponent,
  FormSubmission,
  PlaForms,
  PlaSharedModule,
  ToastService,
} from '@tovira/ui';
import { follow } from '../follow';
import { CameraService, FRONT_CAMERA, JPEG_DATA, PictureSourceType } from '../records/camera.service';
import { RecordChangesService } from '../records/record-changes.service';
import { DocumentUploadFormComponent, createDocumentUploadForm } from './document-upload-form.component';
import { DocumentUploadResult, DocumentUploadService } from './document-upload.service';
import {
  GetDocumentCategoryIfNotLoaded,
  selectDocumentCategoriesByEmployee,
  selectDocumentCategoriesError,
} from './document-upload.slice';
import { DocumentLimits } from './documents-api';

export const DocumentCameraOptions = {
  ...JPEG_DATA,
  quality: 80,
  sourceType: PictureSourceType.CAMERA,
  cameraDirection: FRONT_CAMERA,
};
export const DocumentLibraryOptions = { ...JPEG_DATA, sourceType: PictureSourceType.PHOTOLIBRARY };

@Component({
  selector: 'pla-add-document-modal',
  imports: [DocumentUploadFormComponent, PlaForms, PlaSharedModule],
  template: `
    <pla-form [title]="'mobile.people.document.add' | translate" [employeeId]="employeeId" [submission]="submission">
      <pell-document-upload-form
        *plaWhenLoaded="categories; let categories"
        [documentCategories]="categories"
        [form]="documentUploadForm"
        [fileName]="fileName()"
        [isMyself]="isMyself()"
        (chooseFile)="presentChooseFileOptions()"
        (addDocument)="onSubmit()" />
      <pell-file-select (fileSelected)="onFileSelect($event)" />
    </pla-form>
  `,
})
export class AddDocumentModalComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly documents = inject(DocumentUploadService);
  private readonly myself = inject(MyselfDataService);
  private readonly camera = inject(CameraService);
  private readonly translation = inject(TranslationService);
  private readonly sheets = inject(AppBarActionService);
  private readonly toasts = inject(ToastService);
  private readonly chooser = viewChild.required(FileSelectComponent);

  @Input() employeeId: EmployeeId = '';

  /**
   * Starts empty because inputs aren't set yet when the fields are created, while the `follow`
   * calls below already need a signal. `ngOnInit` copies the input into it once; a later change of
   * the input isn't picked up.
   */
  private readonly id = signal('');
  protected readonly isMyself = follow(this.id, id => this.myself.isMyself(id));
  /**
   * The template hands this object to `plaWhenLoaded`. Value and error both come from the store
   * under the employee's id, and `reload` dispatches the same action as the first load.
   */
  protected readonly categories = {
    value: follow(this.id, employeeId => this.store.select(selectDocumentCategoriesByEmployee({ employeeId }))),
    error: follow(this.id, employeeId => this.store.select(selectDocumentCategoriesError({ employeeId }))),
    reload: () => this.load(),
  };
  protected readonly fileName = signal('');
  protected readonly documentUploadForm = createDocumentUploadForm();
  protected readonly submission = new FormSubmission(inject(RecordChangesService).failureTextOf);

  ngOnInit(): void {
    this.id.set(this.employeeId);
    this.load();
  }

  /**
   * Also serves as the retry: the effect behind this action skips the request only when categories
   * are stored, so it loads again after a failure.
   */
  protected load(): void {
    this.store.dispatch(GetDocumentCategoryIfNotLoaded({ employeeId: this.employeeId }));
  }

  /**
   * Without a camera there is nothing to choose between, so the file chooser opens at once.
   */
  protected presentChooseFileOptions(): void {
    if (!this.camera.isAvailable) return this.chooser().open();
    // Returns a handler rather than a picture, so the camera or album starts when the entry is
    // tapped and not when the sheet is built. The result takes the same path as a chosen file,
    // size check included.
    const picture = (options: CameraOptions) => async () => this.onFileSelect(await this.camera.getPicture(options));
    void this.sheets.showActionSheet(
      [
        {
          label: { translationKey: 'mobile.people.photo.take' },
          icon: 'camera',
          handler: picture(DocumentCameraOptions),
        },
        {
          label: { translationKey: 'mobile.people.photo.fromAlbum' },
          icon: 'add-photo',
          handler: picture(DocumentLibraryOptions),
        },
        {
          label: { translationKey: 'mobile.people.document.chooseFile' },
          icon: 'attach',
          // Browsers open a file chooser only in response to the user's own gesture, so this must
          // not be put off until the tap no longer counts.
          handler: () => this.chooser().open(),
          needsTap: true,
        },
      ],
      this.translation.instant('mobile.people.document.add'),
    );
  }

  /**
   * Null changes nothing, so an earlier choice stays. A file that is too large also leaves the
   * earlier one in place. The limit itself is allowed: if it were 10 megabytes, 10,485,760 bytes
   * would pass and one more would be refused.
   */
  protected async onFileSelect(file: File | null): Promise<void> {
    if (!file) return;
    if (file.size > DocumentLimits.megabytes * 1024 * 1024) {
      return this.toasts.showToastLocalized({
        id: DocumentUploadResult.MaxSizeFileError,
        translationKey: 'mobile.people.document.tooLarge',
        type: ToastType.Danger,
      });
    }
    // The file goes into the form before it has been read, so the form has it and its name at
    // once. The copy replaces it afterwards.
    const { file: chosen } = this.documentUploadForm.controls;
    chosen.setValue(file);
    this.fileName.set(file.name);
    // Takes away an earlier refusal, such as the one for a missing file.
    this.submission.refusal.set(null);
    // Browsers don't send a file that has been saved again since it was chosen, but they send a copy.
    const content = await file.arrayBuffer().catch(() => file);
    // The user may have chosen another file during the read, and then this older copy must not
    // overwrite it. Passing `file` as the options carries over its type and modification time. If
    // the read failed, the content is the original file itself.
    if (chosen.value === file) chosen.setValue(new File([content], file.name, file));
  }

  /**
   * A missing file gets its own message first, because the file has no input bound to its control
   * in the form. Other invalid fields just stop the submission here. The category is reduced to
   * its code on the way out: `{ value: 'TAX', label: 'Tax' }` is sent as `TAX`.
   */
  protected onSubmit(): void {
    const { file, documentCategory, ...info } = this.documentUploadForm.getRawValue();
    if (!file)
      return this.submission.refusal.set({
        mode: 'error',
        messageTranslations: [{ id: 'mobile.people.document.noFile' }],
      });
    if (!documentCategory || this.documentUploadForm.invalid) return;
    this.submission.about = info.documentTitle;
    void this.submission.run(
      () => this.documents.upload(this.employeeId, file, { ...info, documentCategory: documentCategory.value }),
      { saved: null },
    );
  }
}
