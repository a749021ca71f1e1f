import { Component, inject, input } from '@angular/core';
import { ZuvCarousel, ZuvSlide } from '@bindings/generated/elements';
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
  imports: [PlaSharedModule, ZuvCarousel, ZuvSlide],
  template: `
    @if (getBucketItems().length) {
      <zuv-carousel [options]="sliderOptions">
        @for (item of getBucketItems(); track $index) {
          <zuv-slide
            ><pla-figure [label]="item.label | translate">{{ getValue(item) }}</pla-figure></zuv-slide
          >
        }
      </zuv-carousel>
    } @else {
      <p class="pla-note">{{ 'vaq.ta.page.employee.timesheet.summary.noDataAvailable' | translate }}</p>
    }
  `,
  styles: ':host { --pla-figure-size: 1.125rem; display: block; }',
})
export class VaqBucketSlidesComponent {
  private readonly texts = inject(VaqEntryTextsService);

  readonly items = input<readonly VaqBucketItem[] | null>();

  protected readonly sliderOptions = { slidesPerView: 2.6, breakpoints: { 640: { slidesPerView: 4 } } };

  protected getBucketItems(): readonly VaqBucketItem[] {
    return this.items() ?? [];
  }

  protected getValue({ value }: VaqBucketItem): string {
    return this.texts.duration(value);
  }
}
