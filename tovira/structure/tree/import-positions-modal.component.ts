import {
  Component,
  Input,
  computed,
  effect,
  inject,
  linkedSignal,
  signal,
  untracked,
  viewChild,
  type OnInit,
  type Signal,
} from '@angular/core';
import { FormGroup } from '@angular/forms';
import { ZuvBanner, ZuvDropzone } from '@bindings/generated/elements';
import { UnconfirmedError } from '@frame/http/explained-error';
import { TranslationService } from '@frame/language';
import { FileSaverService } from '@frame/storage';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { concatMap, finalize, firstValueFrom, type Observable } from 'rxjs';
import {
  AllPositionsApiService,
  BusinessStructureListService,
  DEFAULT_SORT_FIELD,
  IMPORT_FINISHED,
  IMPORT_IN_PROGRESS,
  ImportPositionsApiService,
  SortOrder,
  StructureProblem,
  type ImportProgress,
} from '../core';
import { ErrorBannerComponent, Refusal, makeSubmission } from '../shared';

const OUTCOMES = {
  success: { type: 'success', message: 'cxhr.positionStructure.importPage.defaultSuccessMessage' },
  warning: { type: 'warning', message: 'cxhr.positionStructure.importPage.warningMessage' },
  error: { type: 'important', message: 'cxhr.positionStructure.importPage.errorMessage' },
};

/**
 * Imports positions from a file. If the structure is deactivated or the user may not import, it only offers the
 * download.
 * Open it with `FormOpener`.
 */
@Component({
  selector: 'bs-pa-import-positions-modal',
  imports: [ErrorBannerComponent, PlaForms, PlaSharedModule, ZuvBanner, ZuvDropzone],
  templateUrl: './import-positions-modal.component.html',
  styleUrl: '../shared/page.css',
})
export class ImportPositionsModalComponent implements OnInit {
  private readonly api = inject(ImportPositionsApiService);
  private readonly allPositionsApi = inject(AllPositionsApiService);
  private readonly businessStructureListService = inject(BusinessStructureListService);
  private readonly translate = inject(TranslationService);
  private readonly files = inject(FileSaverService);

  @Input({ required: true }) structureId!: string;
  @Input() isStructureDeactivated = false;
  @Input() canAddEditViewAccess = false;
  @Input() progress: Signal<ImportProgress | undefined> = signal(undefined);

  private readonly dropzone = viewChild(ZuvDropzone);
  protected readonly form = new FormGroup({});
  protected readonly submission = makeSubmission(({ type }) =>
    type === StructureProblem.importRunning
      ? 'cxhr.positionStructure.importPageError.uploadAlreadyInProgress'
      : undefined,
  );
  protected readonly file = signal<File | undefined>(undefined);
  protected readonly hasUploaded = signal(false);
  /** The key of the text for the download that is being prepared. */
  protected readonly preparing = signal('');
  protected readonly downloadHasFailed = signal(false);
  protected failedDownload?: () => void;
  protected heading = '';
  protected canImport = false;
  /** The import that was the last one when the user started theirs. */
  private importedBefore?: string;

  protected readonly isRunning = computed(() => this.progress()?.status === IMPORT_IN_PROGRESS);
  protected readonly showsNotice = linkedSignal(this.isRunning);
  protected readonly lastImport = computed(() => {
    const last = this.progress()?.lastImport;
    return last && { ...last, ...OUTCOMES[last.addedCount ? (last.failedCount ? 'warning' : 'success') : 'error'] };
  });
  /** The server may say that an import has ended, but nothing else about it. */
  protected readonly hasResult = computed(() => !!this.lastImport() || this.progress()?.status === IMPORT_FINISHED);

  constructor() {
    // Without a response, the form ends as soon as the progress shows that the file has arrived.
    effect(() => {
      const progress = this.progress();
      if (progress && this.submission.isUnconfirmed() && this.isNewer(progress))
        untracked(() => this.submission.tryAgain());
    });
  }

  ngOnInit(): void {
    this.canImport = !this.isStructureDeactivated && this.canAddEditViewAccess;
    this.heading = this.isStructureDeactivated
      ? 'cxhr.positionStructure.downloadPosition.heading'
      : 'cxhr.positionStructure.importPage.heading';
  }

  protected upload(): void {
    const { structureId } = this;
    const file = this.file();
    this.importedBefore = this.progress()?.lastImport?.importedOn;
    let isRetry = false;
    const upload = async () => {
      if (!file) throw new Refusal('cxhr.positionStructure.importPage.chooseFile');
      if (!file.size) throw new Refusal('mobile.form.file.empty');
      try {
        // After the first try, the phone may have been offline, so that nobody could tell whether the file had arrived.
        if (!isRetry || !(await this.hasNewImport())) {
          await this.checkReadable(file);
          await firstValueFrom(this.api.uploadPositions(structureId, file), { defaultValue: null });
        }
      } catch (error) {
        isRetry = true;
        if (!(error instanceof UnconfirmedError) || !(await this.hasNewImport().catch(() => false))) throw error;
      } finally {
        this.businessStructureListService.followUpload(structureId);
      }
      this.hasUploaded.set(true);
      this.removeFile();
    };
    // The form then shows the progress of the import and the rows that failed.
    void this.submission.run(upload, { staysOpen: true });
  }

  /**
   * After a lost response: whether the server has an import since the last one that the user saw. It is most likely the
   * user's own, and a second one would add the same positions again.
   */
  private async hasNewImport(): Promise<boolean> {
    return this.isNewer(await firstValueFrom(this.api.getUploadProgress(this.structureId)));
  }

  private isNewer({ status, lastImport }: ImportProgress): boolean {
    return status === IMPORT_IN_PROGRESS || lastImport?.importedOn !== this.importedBefore;
  }

  /** After a refusal, users correct the file and save it again. Browsers then don't send it until it is chosen again. */
  private async checkReadable(file: File): Promise<void> {
    try {
      await file.slice(0, 1).arrayBuffer();
    } catch {
      this.removeFile();
      throw new Refusal('cxhr.positionStructure.importPage.chooseFile');
    }
  }

  private removeFile(): void {
    this.file.set(undefined);
    void this.dropzone()?.clearFiles();
  }

  protected downloadTemplate(): void {
    this.download(
      this.api.downloadTemplate(this.structureId),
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
      this.api.downloadResult(this.structureId),
      this.csvName('cxhr.positionStructure.importPage.resultFilename'),
    );
  }

  protected downloadPositions(): void {
    const query = {
      structureId: this.structureId,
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
    this.downloadHasFailed.set(false);
    this.preparing.set(preparing);
    const saved$ = file$.pipe(
      concatMap(file => this.files.save(name, file)),
      finalize(() => this.preparing.set('')),
    );
    saved$.subscribe({
      error: () => {
        this.downloadHasFailed.set(true);
        this.failedDownload = () => this.download(file$, name, preparing);
      },
    });
  }
}
