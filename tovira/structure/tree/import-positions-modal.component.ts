import { Component, DestroyRef, computed, inject, input, signal, viewChild } from '@angular/core';
import { ZuvBanner, ZuvDropzone, ZuvModal, ZuvNavHeader } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { PlaSharedModule } from '@tovira/ui';
import type { Observable } from 'rxjs';
import {
  AllPositionsApiService,
  BusinessStructureListService,
  DEFAULT_SORT_FIELD,
  IMPORT_IN_PROGRESS,
  ImportPositionsApiService,
  SortOrder,
  StructureProblem,
  toRequestError,
  type ImportProgress,
} from '../core';
import { EndsWithPageDirective, ErrorBannerComponent, injectSaveFile } from '../shared';

const OUTCOMES = {
  success: { type: 'success', message: 'cxhr.positionStructure.importPage.defaultSuccessMessage' },
  warning: { type: 'warning', message: 'cxhr.positionStructure.importPage.warningMessage' },
  error: { type: 'important', message: 'cxhr.positionStructure.importPage.errorMessage' },
};

/** Imports positions from a file; for a deactivated structure or a user who may not import, it only downloads. */
@Component({
  selector: 'bs-pa-import-positions-modal',
  imports: [
    EndsWithPageDirective,
    ErrorBannerComponent,
    PlaSharedModule,
    ZuvBanner,
    ZuvDropzone,
    ZuvModal,
    ZuvNavHeader,
  ],
  templateUrl: './import-positions-modal.component.html',
  styleUrl: '../shared/page.css',
  styles: `
    .content {
      width: min(38rem, 100vw - 2rem);
      padding: var(--zuv_ref_spacing_16);
    }

    .content > .bar {
      margin-block-start: var(--zuv_ref_spacing_16);
    }
  `,
})
export class ImportPositionsModalComponent {
  private readonly api = inject(ImportPositionsApiService);
  private readonly allPositionsApi = inject(AllPositionsApiService);
  private readonly businessStructureListService = inject(BusinessStructureListService);
  private readonly translate = inject(TranslationService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly saveFile = injectSaveFile();

  readonly structureId = input.required<string>();
  readonly isStructureDeactivated = input(false);
  readonly canAddEditViewAccess = input(false);
  readonly progress = input<ImportProgress>();

  private readonly modal = viewChild.required(ZuvModal);
  private readonly dropzone = viewChild(ZuvDropzone);
  protected readonly isOpen = signal(false);
  protected readonly failure = signal<'failed' | 'alreadyRunning' | null>(null);
  protected readonly file = signal<File | undefined>(undefined);
  protected readonly isUploading = signal(false);
  /** The key of the text for the download that is being prepared. */
  protected readonly preparing = signal('');
  private readonly hasUploaded = signal(false);
  private readonly isNoticeDismissed = signal(false);
  private failedDownload?: () => void;

  protected readonly heading = computed(() =>
    this.isStructureDeactivated()
      ? 'cxhr.positionStructure.downloadPosition.heading'
      : 'cxhr.positionStructure.importPage.heading',
  );
  protected readonly canImport = computed(() => !this.isStructureDeactivated() && this.canAddEditViewAccess());
  protected readonly isRunning = computed(() => this.progress()?.status === IMPORT_IN_PROGRESS);
  protected readonly showsAlreadyRunning = computed(
    () => this.isRunning() && (this.failure() === 'alreadyRunning' || (this.canImport() && !this.hasUploaded())),
  );
  protected readonly showsInProgress = computed(
    () => this.isRunning() && !this.showsAlreadyRunning() && !this.isNoticeDismissed(),
  );
  protected readonly lastImport = computed(() => {
    const last = this.progress()?.lastImport;
    return last && { ...last, ...OUTCOMES[last.addedCount ? (last.failedCount ? 'warning' : 'success') : 'error'] };
  });

  present(): void {
    this.failure.set(null);
    this.file.set(undefined);
    this.isNoticeDismissed.set(false);
    this.isOpen.set(true);
    void this.modal().present();
  }

  dismissModal(): void {
    void this.modal().dismiss();
  }

  protected dismissBanner(): void {
    this.isNoticeDismissed.set(true);
  }

  protected upload(): void {
    const [file, structureId] = [this.file(), this.structureId()];
    if (!file || this.isUploading()) return;
    this.failure.set(null);
    this.failedDownload = undefined;
    this.isUploading.set(true);
    const end = (hasUploaded: boolean) => {
      if (this.destroyRef.destroyed) return;
      this.isUploading.set(false);
      this.hasUploaded.set(hasUploaded);
      // Also after a failure: a file whose answer was lost may have arrived.
      this.businessStructureListService.followUpload(structureId);
    };
    this.api.uploadPositions(structureId, file).subscribe({
      next: () => {
        this.file.set(undefined);
        this.isNoticeDismissed.set(false);
        if (!this.destroyRef.destroyed) void this.dropzone()?.clearFiles();
        end(true);
      },
      error: (error: unknown) => {
        this.failure.set(toRequestError(error).type === StructureProblem.importRunning ? 'alreadyRunning' : 'failed');
        end(false);
      },
    });
  }

  /** Repeats a download, never an upload. */
  protected handleRefresh(): void {
    this.failure.set(null);
    if (this.failedDownload) this.failedDownload();
    else this.businessStructureListService.followUpload(this.structureId());
  }

  protected downloadTemplate(): void {
    this.download(
      this.api.downloadTemplate(this.structureId()),
      this.csvName('cxhr.positionStructure.importPage.downloadTemplateFilename'),
      'cxhr.positionStructure.importPage.downloadTemplateProcessing',
    );
  }

  protected downloadInstructions(): void {
    this.download(
      this.api.downloadInstructions(),
      this.translate.instant('cxhr.positionStructure.importPage.instructionsFilename'),
    );
  }

  protected downloadResult(): void {
    this.download(
      this.api.downloadResult(this.structureId()),
      this.csvName('cxhr.positionStructure.importPage.resultFilename'),
    );
  }

  protected downloadPositions(): void {
    const query = {
      structureId: this.structureId(),
      searchValue: '',
      statusFilter: '',
      pageNumber: 1,
      perPageCount: 0,
      sortField: DEFAULT_SORT_FIELD,
      sortOrder: SortOrder.asc,
    };
    this.download(
      this.allPositionsApi.downloadAndExportAllPositionsData(query, false),
      this.csvName('cxhr.positionStructure.allPositions.downloadPositions'),
    );
  }

  private csvName(key: string): string {
    return `${this.translate.instant(key)}.csv`;
  }

  private download(
    file$: Observable<Blob>,
    name: string,
    preparing = 'cxhr.positionStructure.downloadPosition.downloadPositionsProcessing',
  ): void {
    this.failure.set(null);
    this.preparing.set(preparing);
    file$.subscribe({
      next: file => {
        this.preparing.set('');
        this.saveFile(file, name);
      },
      error: () => {
        this.preparing.set('');
        this.failure.set('failed');
        this.failedDownload = () => this.download(file$, name, preparing);
      },
    });
  }
}
