import { DestroyRef, Injectable, inject } from '@angular/core';
import { ToastType, accessToken$ } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { ToastService } from '@tovira/ui';
import { catchError, firstValueFrom, map, of, tap, type Observable } from 'rxjs';
import { StructureClient } from '../../core/clients/structure-client';
import { poll } from '../../core/store/poll';
import { JobImportStatus, JobMappingPath, Remote, type JobImportSummary } from '../core';
import { JobMappingJobsService } from '../relationships/jobs.service';

/** How often a running import is polled, in ms. */
export const pollInterval = 5000;

const isRunning = (imports: JobImportSummary[] | null) => imports?.[0]?.importStatus === JobImportStatus.IN_PROGRESS;

@Injectable()
export class JobRelationshipImportService extends StructureClient {
  private readonly client = inject(GatewayClient);
  private readonly accessToken$ = inject(accessToken$);
  private readonly jobService = inject(JobMappingJobsService);
  private readonly toasts = inject(ToastService);
  /** The newest first. */
  private readonly imports = new Remote<JobImportSummary[]>();
  private isWatched = false;

  readonly latestImportSummary$ = this.imports.value$.pipe(map(imports => imports?.[0] ?? null));
  readonly importSummaryHistory$ = this.imports.value$.pipe(map(imports => imports?.slice(1) ?? []));
  readonly settled$ = this.imports.settled$;
  readonly failed$ = this.imports.failed$;

  /** Returns a function that loads the imports and polls while one is running, but no longer than the page exists. */
  injectWatch(): () => void {
    inject(DestroyRef).onDestroy(() => {
      this.isWatched = false;
      this.imports.cancel();
    });
    return () => {
      this.isWatched = true;
      this.refresh();
    };
  }

  refresh(): void {
    if (!this.isWatched) return;
    this.imports.load(
      poll(this.getImports(), imports => !isRunning(imports), pollInterval).pipe(tap(now => this.compare(now))),
    );
  }

  /** An import that has arrived although the response to its upload was lost. */
  findArrived(): Promise<JobImportSummary | undefined> {
    const shown = this.imports.value?.[0]?.id;
    const latest$ = this.getImports().pipe(
      map(imports => (imports[0]?.id === shown ? undefined : imports[0])),
      catchError(() => of(undefined)),
    );
    return firstValueFrom(latest$);
  }

  /** Call this with the gateway's response to an upload. */
  followUpload(summary: JobImportSummary): void {
    this.jobService.invalidateMappedJobsCache();
    this.imports.set([summary, ...(this.imports.value ?? []).filter(({ id }) => id !== summary.id)]);
    this.refresh();
  }

  /** Hides the banner of the latest import immediately, and shows it again if the request fails. */
  acknowledgeLatest(): void {
    const id = this.imports.value?.[0]?.id;
    if (!id) return;
    const mark = (acknowledged: boolean) => {
      this.imports.set(
        this.imports.value!.map(summary => (summary.id === id ? { ...summary, acknowledged } : summary)),
      );
      if (isRunning(this.imports.value)) this.refresh();
    };
    mark(true);
    this.post('JobRelationshipImportService.acknowledge', JobMappingPath.acknowledgeImport, {
      params: { id },
      body: {},
    }).subscribe({
      error: () => {
        mark(false);
        this.toasts.showToastLocalized({
          translationKey: 'mobile.common.error.somethingWentWrong',
          type: ToastType.Danger,
        });
      },
    });
  }

  uploadMappingssUrl(): Observable<string> {
    return this.client.url(JobMappingPath.imports);
  }

  /**
   * The upload element bypasses the HTTP interceptors, so it needs the token. The token is only sent to the gateway.
   */
  async uploadHeaders(url: string): Promise<Record<string, string>> {
    if (url !== (await firstValueFrom(this.uploadMappingssUrl()))) return {};
    const token = await firstValueFrom(this.accessToken$);
    return token?.value ? { Authorization: `Bearer ${token.value}` } : {};
  }

  downloadTemplate(): Observable<Blob> {
    return this.getFile('JobRelationshipImportService.downloadTemplate', JobMappingPath.importTemplate);
  }

  downloadImportResults(id: string): Observable<Blob> {
    return this.getFile('JobRelationshipImportService.downloadImportResults', JobMappingPath.importResults, {
      params: { id },
    });
  }

  private getImports(): Observable<JobImportSummary[]> {
    return this.getList('JobRelationshipImportService.getImports', JobMappingPath.imports);
  }

  private compare(now: JobImportSummary[]): void {
    const before = this.imports.value;
    const hasEnded = before && !isRunning(now) && (isRunning(before) || before[0]?.id !== now[0]?.id);
    if (hasEnded) this.jobService.reportChange();
  }
}
