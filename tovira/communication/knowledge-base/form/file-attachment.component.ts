/*
 * Offers a button that opens the file chooser, and lists the given files with a remove button
 * where removal is allowed. It uploads and deletes nothing itself: the parent passes the files in
 * and learns of a choice or a removal through the outputs. A chosen file first goes through the
 * size check, which leads to either `uploadFile` or `fileRefused`. The list changes when the
 * parent passes another one.
 */
import { Component, EventEmitter, Output, inject, input } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { Store } from '@ngrx/store';
import { AnalyticsNavPushPage } from '@tovira/core/state';
import { FileSelectComponent, PlaSharedModule } from '@tovira/ui';
import type { Attachment } from '../knowledge-base-api';

const MEGABYTE = 1048576;
/**
 * Shared by all instances and only counted up, so that two lists on one page don't give their
 * elements the same ids.
 */
let pickerCount = 0;

/** Lists attached files and lets the user choose another. */
@Component({
  selector: 'hrsd-file-attachment',
  imports: [FileSelectComponent, PlaSharedModule],
  template: `
    @for (file of files(); track file.id) {
      <div class="file">
        <span [id]="idPrefix + $index">{{ file.name }}</span>
        @if (allowFileDeletion() || newFiles().includes(file)) {
          <zuv-button
            iconOnly
            emphasis="low"
            [attr.aria-label]="'hrsd.file.removeFileAttachment' | translate"
            [attr.aria-describedby]="idPrefix + $index"
            (zuvMenuTrigger)="deleteFile.emit(file)">
            <zuv-icon slot="icon-only" name="close" />
          </zuv-button>
        }
      </div>
    }
    @if (isUploading()) {
      <p class="pla-note" role="status">{{ 'hrsd.file.uploading' | translate }}</p>
    }
    <zuv-button emphasis="mid" (zuvMenuTrigger)="chooser.open()">{{ label() | translate }}</zuv-button>
    <pla-file-select #chooser (fileSelected)="handleFileSelected($event)" />
  `,
  styles: `
    :host {
      display: block;
      margin-bottom: var(--zuv_ref_spacing_16);
    }

    .file {
      display: flex;
      align-items: center;
      justify-content: space-between;
      min-height: var(--zuv_sys_size_touch);
      overflow-wrap: anywhere;
    }
  `,
})
export class HrsdFileAttachmentComponent {
  private readonly store = inject(Store);
  /**
   * The first instance gets `hrsd-file-0-`, so its second file name has the id `hrsd-file-0-1`.
   * The remove button refers to that id, so that a screen reader can tell which file it removes.
   */
  protected readonly idPrefix = `hrsd-file-${pickerCount++}-`;

  /** A text key. */
  readonly label = input('hrsd.file.attachPhotoOrFile');
  readonly maxSizeInMB = input(30);
  readonly allowFileDeletion = input(true);
  readonly files = input<readonly Attachment[]>([]);
  /** Can be removed even if the others can't. */
  readonly newFiles = input<readonly Attachment[]>([]);
  readonly isUploading = input(false);
  @Output() readonly uploadFile = new EventEmitter<File>();
  /** The chosen file is too large. */
  @Output() readonly fileRefused = new EventEmitter<void>();
  @Output() readonly deleteFile = new EventEmitter<Attachment>();

  handleFileSelected(file: File): void {
    if (this.isValidFile(file)) this.uploadFile.emit(file);
    else this.fileRefused.emit();
  }

  /**
   * More than a test: for a file that is too large it also dispatches an analytics event and a
   * toast, so call it once per choice. The limit itself is allowed: with 2 MB, 2097152 bytes pass
   * and 2097153 don't.
   */
  isValidFile({ size }: File): boolean {
    if (size <= Math.floor(MEGABYTE * this.maxSizeInMB())) return true;
    this.store.dispatch(AnalyticsNavPushPage({ name: 'Mobile HRSD - File Too Large' }));
    this.store.dispatch(
      ShowToastLocalized({
        id: 'HRSD_FILE_TOO_LARGE',
        translationKey: 'mobile.people.maxFileSizeError',
        translationParams: { max: this.maxSizeInMB() },
        type: ToastType.Danger,
      }),
    );
    return false;
  }
}
