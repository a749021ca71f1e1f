/*
 * Shows durations side by side in a row that scrolls sideways, or a note when there are none. The
 * number in `sliderOptions` reaches the styles as a CSS variable and sets the starting width of a
 * figure. In a row of 390px it is 390 / 2.6 = 150px; in one of 520px that would be 200px, so the
 * limit of 9.5rem applies, 152px at a root size of 16px.
 */
import { Component, inject, input } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';
import { VaqEntryTextsService } from '../core/vaq-entry-texts.service';

/** Minutes, under a translation key. */
export interface VaqBucketItem {
  label: string;
  value: number;
}

/** A row of totals that is swiped where it does not fit. */
@Component({
  selector: 'vaq-bucket-slides',
  imports: [PlaSharedModule],
  template: `
    @if (getBucketItems().length) {
      <div
        class="slides"
        role="group"
        tabindex="0"
        [attr.aria-label]="'vaq.ta.page.employee.timesheet.summary' | translate"
        [style.--slides-per-view]="sliderOptions.slidesPerView">
        @for (item of getBucketItems(); track $index) {
          <pla-figure [label]="item.label | translate">{{ getValue(item) }}</pla-figure>
        }
      </div>
    } @else {
      <p class="pla-note">{{ 'vaq.ta.page.employee.timesheet.summary.noDataAvailable' | translate }}</p>
    }
  `,
  styles: `
    :host {
      --pla-figure-size: 1.125rem;
      display: block;
    }

    .slides {
      display: flex;
      overflow-x: auto;
      overscroll-behavior-x: contain;
      scroll-snap-type: x proximity;
      scrollbar-width: none;
      outline-offset: -2px;
    }

    /* On a wide screen more of them fit. */
    pla-figure {
      flex: 1 0 min(100% / var(--slides-per-view), 9.5rem);
      scroll-snap-align: start;
    }
  `,
})
export class VaqBucketSlidesComponent {
  private readonly texts = inject(VaqEntryTextsService);

  /**
   * Null and undefined are treated as an empty list, which shows the note.
   */
  readonly items = input<readonly VaqBucketItem[] | null>();

  /** Part of a total shows at the edge, as a sign that there are more. */
  protected readonly sliderOptions = { slidesPerView: 2.6 };

  protected getBucketItems(): readonly VaqBucketItem[] {
    return this.items() ?? [];
  }

  /**
   * Passes no display option, so the service's own choice of format applies.
   */
  protected getValue({ value }: VaqBucketItem): string {
    return this.texts.duration(value);
  }
}
