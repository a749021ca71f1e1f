/*
 * Shows the import screen of job mapping once the configuration and the list of imports have
 * settled, with banners for failures and for reasons why importing is closed. Streams from two
 * services are reduced to a loaded flag, a failure flag and two message keys, which the template
 * reads. The import view appears when a configuration state exists and both keys are empty. The
 * constructor starts both loads, and a retry repeats them.
 */
import { Component, inject } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { combineLatest, map } from 'rxjs';
import {
  FeatureEnabledContainerComponent,
  JobErrorBannerComponent,
  JobWarningBannerComponent,
  injectJobMappingNavigation,
} from '../core';
import { JobMappingConfigurationService } from '../settings/settings.service';
import { ImportViewComponent } from './import-view.component';
import { JobRelationshipImportService } from './job-relationship-import.service';

@Component({
  selector: 'bss-job-relationship-import-page',
  imports: [
    FeatureEnabledContainerComponent,
    ImportViewComponent,
    JobErrorBannerComponent,
    JobWarningBannerComponent,
    PlaSharedModule,
  ],
  template: `
    <wr2-page
      pageTitle="cxhr.job.import.header"
      contentPadding
      overrideBackButton
      (backButtonClicked)="navigation.back('relationships')">
      <bss-feature-enabled-container class="page narrow">
        <wr2-content-area
          [isLoading]="loadingImportConfiguration$ | async"
          [contentLoaded]="contentLoadedImportConfiguration$ | async">
          @let configuration = configurationService.configuration$ | async;
          @let errorMessage = errorMessage$ | async;
          @let warningMessage = warningMessage$ | async;
          @if (hasFailed$ | async) {
            <bss-error-banner (retry)="load()">{{ 'cxhr.job.couldNotCheckForConfig' | translate }}</bss-error-banner>
          }
          @if (errorMessage) {
            <bss-error-banner>{{ errorMessage | translate }}</bss-error-banner>
          }
          @if (warningMessage) {
            <bss-warning-banner>{{ warningMessage | translate }}</bss-warning-banner>
          }
          @if (configuration && !errorMessage && !warningMessage) {
            <bss-import-view
              [configuration]="configuration"
              [latestImportSummary]="importService.latestImportSummary$ | async"
              [importSummaryHistory]="(importService.importSummaryHistory$ | async) ?? []" />
          }
        </wr2-content-area>
      </bss-feature-enabled-container>
    </wr2-page>
  `,
  styleUrl: '../../shared/page.css',
})
export class JobRelationshipImportPage {
  protected readonly configurationService = inject(JobMappingConfigurationService);
  protected readonly importService = inject(JobRelationshipImportService);
  protected readonly navigation = injectJobMappingNavigation();
  /**
   * injectWatch calls inject(DestroyRef), so it has to run here, in a field initializer; calling
   * it from load() on a retry would throw. The function it returns can be called repeatedly, and
   * polling stops when the page is destroyed.
   */
  private readonly watchImports = this.importService.injectWatch();

  protected readonly loadingImportConfiguration$ = this.configurationService.loadingConfiguration$;
  protected readonly contentLoadedImportConfiguration$ = combineLatest([
    this.configurationService.contentLoadedConfiguration$,
    this.importService.settled$,
  ]).pipe(map(parts => parts.every(Boolean)));
  /**
   * One failed source is enough for the banner. Its retry requests both again, including the one
   * that succeeded.
   */
  protected readonly hasFailed$ = combineLatest([
    this.configurationService.errorConfiguration$,
    this.importService.failed$,
  ]).pipe(map(failures => failures.some(Boolean)));
  /**
   * An empty string is falsy, so the template shows no banner for it and lets the import view
   * through.
   */
  protected readonly errorMessage$ = this.configurationService.canEditConfiguration$.pipe(
    map(canEdit => (canEdit ? '' : 'cxhr.job.noEditCapabilitiesForThisScreen')),
  );
  protected readonly warningMessage$ = combineLatest([
    this.configurationService.configuration$,
    this.configurationService.automappingValue$,
  ]).pipe(
    map(([state, isAutoSynced]) => {
      // Auto-sync is tested first, so it wins when the configuration is missing as well. A null
      // state gives no warning, whereas a state of { configuration: null } does.
      if (isAutoSynced) return 'cxhr.job.import.autoSyncOn';
      return state && !state.configuration ? 'cxhr.job.jobRelationshipConfigNotSetup' : '';
    }),
  );

  constructor() {
    this.load();
  }

  protected load(): void {
    this.configurationService.load();
    this.watchImports();
  }
}
