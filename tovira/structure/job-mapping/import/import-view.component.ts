/*
 * Lets the user import job relationships from a CSV file and shows how the latest import went,
 * based on the summaries that the parent passes in. The upload element calls for `validateFile`
 * before it sends a file and `uploadFileResponse` afterwards. Both use `isUnconfirmed`: when a
 * response was lost, the next try first asks the server for the earlier upload, so that the same
 * file is not imported twice. The downloads of the template and of the instructions share one
 * error flag, which each of them resets at its start.
 */
import { Component, ElementRef, computed, effect, inject, input, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ZuvBanner, ZuvUpload } from '@bindings/generated/elements';
import { isUnansweredStatus } from '@frame/http/request-timeout.interceptor';
import { TranslationService } from '@frame/language';
import { PlaDatePipe, PlaSharedModule, PlaTimePipe } from '@tovira/ui';
import { EMPTY, catchError, concatMap, finalize } from 'rxjs';
import {
  IMPORT_COLUMNS,
  JobErrorBannerComponent,
  JobImportStatus,
  MAX_IMPORT_SIZE,
  injectJobMappingNavigation,
  type ConfigurationState,
  type JobImportSummary,
} from '../core';
import { injectJobFiles } from './job-files';
import { JobRelationshipImportService } from './job-relationship-import.service';

type AddError = Parameters<HTMLZuvUploadElement['check']>[1];

/** The translation key of the message for an invalid file. */
export async function faultOf(file: File): Promise<string | null> {
  if (!/\.csv$/i.test(file.name)) return 'cxhr.job.import.fileTypeError';
  // The limit itself is already too large: a file of 2,097,152 bytes is refused, one of 2,097,151
  // bytes passes.
  if (file.size >= MAX_IMPORT_SIZE) return 'cxhr.job.import.fileSizeError';
  // The titles are expected within the first 1024 bytes, so the rest of the file is not read here.
  // Splitting at either character handles Windows and Unix line ends.
  const [firstLine] = (await file.slice(0, 1024).text()).split(/[\r\n]/);
  const columns = firstLine.split(',').map(name => name.replaceAll('"', '').trim());
  // Compares by position and case. `"Tov Job", "Velquist Job",Note` passes, because quotes and
  // outer spaces are gone and further columns are ignored; the same titles in reverse order fail.
  return IMPORT_COLUMNS.every((name, index) => columns[index] === name) ? null : 'cxhr.job.import.templateErrorsInFile';
}

@Component({
  selector: 'bss-import-view',
  imports: [JobErrorBannerComponent, PlaSharedModule, ZuvBanner, ZuvUpload],
  templateUrl: './import-view.component.html',
  styleUrls: ['../../shared/page.css', '../job-mapping.css'],
  styles: 'zuv-upload { margin-block-end: var(--zuv_ref_spacing_16); }',
})
export class ImportViewComponent {
  private readonly importJobService = inject(JobRelationshipImportService);
  private readonly translation = inject(TranslationService);
  private readonly dates = inject(PlaDatePipe);
  private readonly times = inject(PlaTimePipe);
  private readonly navigation = injectJobMappingNavigation();
  private readonly files = injectJobFiles();

  readonly configuration = input.required<ConfigurationState>();
  readonly latestImportSummary = input<JobImportSummary | null>(null);
  readonly importSummaryHistory = input<JobImportSummary[]>([]);

  private readonly importFileUpload = viewChild.required<ZuvUpload, ElementRef<HTMLZuvUploadElement>>(ZuvUpload, {
    read: ElementRef,
  });
  /**
   * Files that the server took with a successful response. Being weak, the set does not keep a
   * file in memory once the upload element has dropped it.
   */
  private readonly acceptedFiles = new WeakSet<File>();
  protected readonly statuses = JobImportStatus;
  protected readonly uploadUrl = toSignal(this.importJobService.uploadMappingssUrl(), { initialValue: '' });
  protected readonly isDownloadingTemplate = signal(false);
  protected readonly downloadTemplateError = signal(false);

  protected readonly status = computed(() => this.latestImportSummary()?.importStatus);
  private readonly failedCount = computed(() => this.latestImportSummary()?.mappings.failed ?? 0);
  protected readonly showLastFileInfo = computed(() => this.status() === JobImportStatus.COMPLETED);
  /**
   * Also true without any import, since the count then falls back to 0. It means a completed
   * import only together with `showLastFileInfo`.
   */
  protected readonly showCompletedLabel = computed(() => this.failedCount() === 0);
  protected readonly failedImportsBannerMessage = computed(() =>
    this.translation.instant('cxhr.common.importFailureBannerHadErrors', { errorCounter: this.failedCount() }),
  );
  protected readonly lastImportMetadata = computed(() => {
    const summary = this.latestImportSummary();
    // Date and time both use UTC so that they belong together. With a local date, an import at
    // 23:30 UTC could appear under the next day.
    return (
      summary && {
        importDate: this.dates.transform(summary.importedOn, null, 'UTC'),
        importTime: this.times.transform(summary.importedOn, 'UTC'),
        importAuthor: summary.author,
      }
    );
  });

  /** Whether the response to the upload was lost: the server may have the file. */
  private readonly isUnconfirmed = signal(false);

  /**
   * A new id in the latest summary while an upload is unconfirmed is taken as a sign that the file
   * arrived, so it is removed from the upload element. `latest` remembers the previous id; while
   * the id stays the same, setting `isUnconfirmed` clears nothing. That signal starts as false, so
   * the first run does not touch the upload element before the view exists.
   */
  constructor() {
    let latest: string | undefined;
    effect(() => {
      const { id } = this.latestImportSummary() ?? {};
      if (id !== latest && this.isUnconfirmed()) this.forgetFile();
      latest = id;
    });
  }

  /** Runs before each upload, so that the token is valid. */
  protected readonly validateFile = async (file: File, addError: AddError): Promise<boolean> => {
    const arrived = this.isUnconfirmed() && (await this.importJobService.findArrived());
    if (arrived) {
      // The earlier upload did reach the server, so the service follows that import. False is
      // returned without `addError`, because nothing is wrong with the file.
      this.importJobService.followUpload(arrived);
      return false;
    }
    const fault = await faultOf(file);
    if (fault) {
      addError('file', { message: this.translation.instant(fault), allowRetry: false });
      return false;
    }
    const upload = this.importFileUpload().nativeElement;
    upload.fetchOptions = { method: 'POST', headers: await this.importJobService.uploadHeaders(upload.url) };
    return true;
  };

  protected readonly uploadFileResponse = async (
    file: File,
    response: Response | undefined,
    _error: unknown,
    addError: AddError,
  ): Promise<boolean> => {
    const isLost = !response || isUnansweredStatus(response.status);
    // A lost response leaves the result open, so the server is asked for the import. A refusal
    // gives false, and a successful response with an unreadable body gives null; both lead to a
    // refresh below, as there is no id to follow.
    const summary = isLost
      ? await this.importJobService.findArrived()
      : response.ok && ((await response.json().catch(() => null)) as JobImportSummary | null);
    if (summary && summary.id) this.importJobService.followUpload(summary);
    else this.importJobService.refresh();
    if (response?.ok) this.acceptedFiles.add(file);
    else if (isLost && summary) this.forgetFile();
    else {
      // A refusal, unlike a lost response, is a definite answer and resets the flag, so the next
      // try skips the search for an earlier import.
      this.isUnconfirmed.set(isLost);
      const reason = isLost ? 'mobile.common.changeUnconfirmed' : 'cxhr.job.import.errorBanner';
      addError('upload', { message: this.translation.instant(reason) });
    }
    return !!response?.ok;
  };

  private forgetFile(): void {
    this.isUnconfirmed.set(false);
    void this.importFileUpload().nativeElement.clearFiles();
  }

  /** Clears the uploaded file. Its delete button would not undo the import. */
  protected clearAccepted(file: File): void {
    // `delete` returns true only if the file was in the set, so a refused file or a repeated call
    // leaves the upload element as it is.
    if (this.acceptedFiles.delete(file)) void this.importFileUpload().nativeElement.clearFiles();
  }

  protected downloadTemplate(): void {
    this.downloadTemplateError.set(false);
    this.isDownloadingTemplate.set(true);
    // Saving is part of the stream, so the download counts as running until the archive is saved,
    // and a failure to save also sets the error. `finalize` ends the running state after success
    // and failure alike.
    this.importJobService
      .downloadTemplate()
      .pipe(
        concatMap(archive => this.files.saveZip(archive)),
        finalize(() => this.isDownloadingTemplate.set(false)),
      )
      .subscribe({ error: () => this.downloadTemplateError.set(true) });
  }

  /**
   * Needs a latest import, because its id is read without a check for null.
   */
  protected downloadLatestImportResults(): void {
    this.importJobService
      .downloadImportResults(this.latestImportSummary()!.id)
      // The API service has logged the error.
      .pipe(
        concatMap(results => this.files.saveCsv(results)),
        catchError(() => EMPTY),
      )
      .subscribe();
  }

  /**
   * Needs a saved configuration: the instructions depend on the chosen relationship type.
   */
  protected downloadInstructions(): void {
    this.downloadTemplateError.set(false);
    this.files
      .saveInstructions(this.configuration().configuration!.jobRelationshipValue)
      .catch(() => this.downloadTemplateError.set(true));
  }

  /**
   * Only dismissing acknowledges the import. Leaving for another page does not.
   */
  protected bannerOptions(action: 'dismiss' | 'navigateToOtherPage'): void {
    if (action === 'dismiss') this.importJobService.acknowledgeLatest();
    else this.navigation.back('relationships');
  }
}
