/*
 * Renders one list row that opens the home page of job mapping when it is clicked. The component
 * holds no state and consults no rights, so whoever renders it decides when the link appears.
 */
import { Component } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { injectJobMappingNavigation } from './core/routes';

/** The link from the business structure hub to job mapping. */
@Component({
  selector: 'bss-job-mapping-link',
  imports: [PlaSharedModule],
  template: `
    <div class="pla-surface">
      <zuv-list-item (zuvListItemClicked)="navigation.go('home')">
        <p class="zuv-line-primary">{{ 'cxhr.job.jobMapping' | translate }}</p>
        <p class="zuv-line-tertiary">{{ 'cxhr.job.jobMappingHint' | translate }}</p>
        <zuv-icon slot="right" name="menu-caret-right" flipRtl />
      </zuv-list-item>
    </div>
  `,
  styles: `
    .pla-surface {
      max-width: 52rem;
      margin: var(--zuv_ref_spacing_24) auto;
    }
  `,
})
export class JobMappingLinkComponent {
  /**
   * Created in a field initializer, where inject() is permitted.
   */
  protected readonly navigation = injectJobMappingNavigation();
}
