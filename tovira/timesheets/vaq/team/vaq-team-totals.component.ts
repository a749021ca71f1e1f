/*
 * Renders a list of labelled durations as a grid of figures: the label goes through the translate
 * pipe and the minutes through the texts service. The parent supplies the list, and without
 * entries a note takes its place.
 */
import { Component, inject, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { VaqEntryTextsService } from '../core/vaq-entry-texts.service';

/** Minutes, under a translation key. */
interface VaqBucketItem {
  label: string;
  value: number;
}

/** The team's totals; on a phone, two per row. */
@Component({
  selector: 'vaq-team-totals',
  imports: [PlaSharedModule],
  template: `
    @for (item of items(); track $index) {
      <pla-figure [label]="item.label | translate">{{ texts.duration(item.value) }}</pla-figure>
    } @empty {
      <p class="pla-note">{{ 'vaq.ta.page.employee.timesheet.summary.noDataAvailable' | translate }}</p>
    }
  `,
  styles: `
    :host {
      --pla-figure-size: 1.125rem;
      display: grid;
      grid-template-columns: repeat(auto-fit, minmax(min(9rem, 100%), 1fr));
    }
  `,
})
export class VaqTeamTotalsComponent {
  protected readonly texts = inject(VaqEntryTextsService);

  readonly items = input<readonly VaqBucketItem[] | null>();
}
