/*
 * Shows one competency as a row that opens its detail page when clicked.
 */
import { Component, inject, input } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { PlaSharedModule } from '@tovira/ui';
import type { Competency } from '../talent-api';

@Component({
  selector: 'pla-competency-list-item',
  imports: [PlaSharedModule],
  template: `
    <zuv-list-item (zuvListItemClicked)="gotoCompetency(competency().id)">
      <p class="zuv-line-primary">{{ competency().title }}</p>
      <zuv-icon slot="right" name="menu-caret-right" flipRtl />
    </zuv-list-item>
  `,
  styles: ':host { display: block; }',
})
export class CompetencyListItemComponent {
  private readonly nav = inject(NavigationDataService);

  readonly competency = input.required<Competency>();

  /**
   * The employee's id comes from the competency itself rather than from the route, where it may be
   * missing on the user's own pages. Both ids are needed, as the detail page selects by the pair.
   */
  gotoCompetency(competencyId: string): void {
    this.nav.forward('CompetencyDetailPage', { params: { employeeId: this.competency().employeeId, competencyId } });
  }
}
