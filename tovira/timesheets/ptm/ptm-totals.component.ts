import { Component, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import type { TotalBucket } from './ptm-timesheet-formats';

/** The regular and overtime hours of a period or a day. */
@Component({
  selector: 'ptm-totals',
  imports: [PlaSharedModule],
  template: `
    @for (bucket of buckets(); track $index) {
      <div>
        <h2 class="pla-number">{{ bucket.hours }}</h2>
        <p>{{ bucket.label | translate }}</p>
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: var(--zuv_ref_spacing_16);
      padding: var(--zuv_ref_spacing_16);
      text-align: center;
    }

    div {
      flex: 1 1 6rem;
    }

    h2 {
      margin: 0;
      font-size: 2rem;
      font-weight: 600;
    }

    p {
      margin: 0;
      color: var(--zuv_sys_color_text_lowEmphasis_onLight);
      font-size: 0.875rem;
    }
  `,
})
export class PtmTotalsComponent {
  readonly buckets = input.required<TotalBucket[]>();
}
