/*
 * Shows one labelled figure for each bucket it is given, in the given order. It adds nothing up
 * itself: the caller passes finished sums, and an empty list shows nothing.
 */
import { Component, input } from '@angular/core';
import { PtmHoursPipe } from '@tovira/time/ptm';
import { PlaSharedModule } from '@tovira/ui';
import type { TotalBucket } from './ptm-timesheet-formats';

/** The regular and overtime hours of a period or a day. */
@Component({
  selector: 'ptm-totals',
  imports: [PlaSharedModule, PtmHoursPipe],
  template: `
    @for (bucket of buckets(); track $index) {
      <pla-figure [label]="bucket.label | translate">{{ bucket.hours | ptmHours }}</pla-figure>
    }
  `,
  host: { class: 'pla-columns' },
  styles: ':host { --pla-figure-size: 1.75rem; }',
})
export class PtmTotalsComponent {
  readonly buckets = input.required<TotalBucket[]>();
}
