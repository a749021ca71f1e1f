/*
 * Puts the job mapping pages under one parent route whose component is just a router outlet with a
 * set of providers. Pages opened in that outlet take their services from its injector, so moving
 * between them keeps the same instances, including the table query and the cached job pages. The
 * alias for FeatureFlagsDataService makes code that asks for the general flags service get the job
 * mapping instance, not a second one.
 */
import { Component } from '@angular/core';
import { RouterOutlet, type Routes } from '@angular/router';
import { FeatureFlagsDataService } from '@frame/feature-flags';
import {
  JobMappingFeatureFlagsDataService,
  JobMappingRoute,
  JobMappingSecurityRightsService,
  JobMappingStatusService,
} from './core';
import { JobRelationshipImportPage } from './import/job-relationship-import.page';
import { JobRelationshipImportService } from './import/job-relationship-import.service';
import { JobMappingHomePage } from './job-mapping-home.page';
import { JobMappingCandidatesPage } from './relationships/job-mapping-candidates.page';
import { JobRelationshipsPage } from './relationships/job-relationships.page';
import { JobMappingJobsService, JobRelationshipService } from './relationships/jobs.service';
import { JobMappingApiSettingsPage } from './settings/job-mapping-api-settings.page';
import { JobMappingConfigurationPage } from './settings/job-mapping-configuration.page';
import { JobMappingConfigurationService } from './settings/settings.service';

/** Provides the services that the pages share, so that they are destroyed when the user leaves job mapping. */
@Component({
  selector: 'bss-job-mapping-hub',
  imports: [RouterOutlet],
  template: '<router-outlet class="outlet" />',
  providers: [
    JobMappingConfigurationService,
    JobMappingFeatureFlagsDataService,
    JobMappingJobsService,
    JobMappingSecurityRightsService,
    JobMappingStatusService,
    JobRelationshipImportService,
    JobRelationshipService,
    { provide: FeatureFlagsDataService, useExisting: JobMappingFeatureFlagsDataService },
  ],
})
export class JobMappingHubComponent {}

/**
 * The empty path adds nothing to the URL; it is there to put the hub around the pages. A page that
 * injects JobMappingJobsService or JobRelationshipService has to stay among these children,
 * because neither is provided in root. JobMappingCandidatesService isn't in the hub's list, since
 * the candidates page provides its own.
 */
export const jobMappingRoutes: Routes = [
  {
    path: '',
    component: JobMappingHubComponent,
    children: [
      { path: JobMappingRoute.home, pathMatch: 'full', component: JobMappingHomePage },
      { path: JobMappingRoute.relationships, component: JobRelationshipsPage },
      { path: JobMappingRoute.candidates, component: JobMappingCandidatesPage },
      { path: JobMappingRoute.import, component: JobRelationshipImportPage },
      { path: JobMappingRoute.configuration, component: JobMappingConfigurationPage },
      { path: JobMappingRoute.apiSettings, component: JobMappingApiSettingsPage },
    ],
  },
];
