/*
 * Lists the job mapping pages open to the user, with a hint on whether the configuration and the
 * API settings are complete. Rights and status arrive as observables, become signals and feed one
 * computed list that the template renders; an empty list shows the no-access placeholder instead.
 * The constructor requests the status, and a click on a row passes its route to the navigation.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PlaSharedModule } from '@tovira/ui';
import { BS_HOME } from '../core/route-names';
import { StructureNavigation } from '../core/structure-navigation';
import {
  FeatureEnabledContainerComponent,
  JobMappingRight,
  JobMappingSecurityRightsService,
  JobMappingStatusService,
  injectJobMappingNavigation,
} from './core';

/**
 * Undefined means that the status isn't known yet, which must not read as "not set up". The empty
 * text makes the template print a non-breaking space, so the hint line keeps its height.
 */
const setupText = (isComplete?: boolean) =>
  isComplete === undefined ? '' : isComplete ? 'cxhr.job.setUp' : 'cxhr.job.notSetUp';

/** Links to the pages that the user may view. */
@Component({
  selector: 'bss-job-mapping-home-page',
  imports: [FeatureEnabledContainerComponent, PlaSharedModule],
  template: `
    <wr2-page
      pageTitle="cxhr.job.jobMapping"
      contentPadding
      surfaceStyle="light-darker"
      overrideBackButton
      (backButtonClicked)="goBack()">
      <bss-feature-enabled-container class="page narrow">
        @if (links().length) {
          <p class="quiet">{{ 'cxhr.job.jobMappingHint' | translate }}</p>
          <div class="pla-surface pla-divided" role="list">
            @for (link of links(); track link.route) {
              <zuv-list-item (zuvListItemClicked)="navigation.go(link.route)">
                <p class="zuv-line-primary">{{ link.title | translate }}</p>
                <p class="zuv-line-tertiary">{{ link.hint ? (link.hint | translate) : '&nbsp;' }}</p>
                <zuv-icon slot="right" name="menu-caret-right" flipRtl />
              </zuv-list-item>
            }
          </div>
        } @else {
          <pla-list-placeholder icon="lock">{{ 'cxhr.job.noAccess' | translate }}</pla-list-placeholder>
        }
      </bss-feature-enabled-container>
    </wr2-page>
  `,
  styleUrls: ['../shared/page.css', './job-mapping.css'],
})
export class JobMappingHomePage {
  private readonly securityRightsService = inject(JobMappingSecurityRightsService);
  private readonly statusService = inject(JobMappingStatusService);
  private readonly structureNavigation = inject(StructureNavigation);
  protected readonly navigation = injectJobMappingNavigation();

  private readonly status = toSignal(this.statusService.status.value$);
  /**
   * Without an initial value, a signal from toSignal is undefined until its stream emits, so a
   * link stays out until its right is known to be on.
   */
  private readonly canViewMapping = toSignal(this.securityRightsService.isOn(JobMappingRight.canViewMapping));
  private readonly canViewApi = toSignal(this.securityRightsService.isOn(JobMappingRight.canViewApi));
  private readonly canViewConfiguration = toSignal(
    this.securityRightsService.isOn(JobMappingRight.canViewConfiguration),
  );

  /**
   * A right that is off or unknown leaves false or undefined in the array, which the filter drops.
   * With canViewApi off, for example, the other two links can remain. The routes must stay unique,
   * because the template tracks the rows by them.
   */
  protected readonly links = computed(() =>
    [
      this.canViewMapping() && {
        route: 'relationships' as const,
        title: 'cxhr.job.jobRelationships',
        hint: 'cxhr.job.relationshipsHint',
      },
      this.canViewConfiguration() && {
        route: 'configuration' as const,
        title: 'cxhr.job.configuration',
        hint: setupText(this.status()?.jobConfigComplete),
      },
      this.canViewApi() && {
        route: 'apiSettings' as const,
        title: 'cxhr.businessStructure.apiSettings.title',
        hint: setupText(this.status()?.apiConfigComplete),
      },
    ].filter(link => !!link),
  );

  constructor() {
    this.statusService.load();
  }

  protected goBack(): void {
    this.structureNavigation.back(BS_HOME);
  }
}
