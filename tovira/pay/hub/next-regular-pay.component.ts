/*
 * Shows the next announced pay date with its distance from today, and nothing at all if there is
 * no such date or it has passed. The date comes from the store, and this component doesn't load
 * it. Today is read again every minute, and both the filter and the label depend on it, so they
 * move on at midnight without a reload.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { LanguageService } from '@frame/language';
import { Store } from '@ngrx/store';
import { daysBetween, isoDay, PlaSharedModule } from '@tovira/ui';
import { interval, map } from 'rxjs';
import { getNextPayDate } from '../statements/pay-statements.slice';

@Component({
  selector: 'pla-next-regular-pay',
  imports: [PlaSharedModule],
  template: `
    @if (nextPayDate(); as date) {
      <pla-section>
        <pla-section-heading
          data-automation="next-regular-pay-header"
          [label]="'mobile.pay.summary.nextRegularPay' | translate" />
        <div class="pla-surface pla-padded">
          <zuv-icon name="calendar-outline" />
          <strong data-automation="next-pay-date">{{ date | plaDate }}</strong>
          <pla-status tone="success">{{ fromToday(date) }}</pla-status>
        </div>
      </pla-section>
    }
  `,
  styles: `
    .pla-surface {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      gap: 12px;
    }
    strong {
      flex: auto;
      font-size: 1.125rem;
      font-weight: 600;
    }
  `,
})
export class NextRegularPayComponent {
  private readonly languages = inject(LanguageService);
  /** The page may stay open overnight. */
  private readonly today = toSignal(interval(60_000).pipe(map(() => isoDay())), { initialValue: isoDay() });
  private readonly announcedPayDate = inject(Store).selectSignal(getNextPayDate);
  /** The server may still announce a past one. */
  protected readonly nextPayDate = computed(() => {
    // A pay date of today gives 0 and stays; yesterday's gives -1 and becomes null, which removes
    // the whole section.
    const date = this.announcedPayDate();
    return date && daysBetween(this.today(), date) >= 0 ? date : null;
  });

  /**
   * With numeric set to auto, English gives "today" for 0 and "tomorrow" for 1, but "in 5 days"
   * for 5. The language is normalized first, so the wording follows a supported one.
   */
  protected fromToday(date: Date): string {
    const language = this.languages.normalizeToSupportedLanguage(this.languages.getCurrentLanguage());
    return new Intl.RelativeTimeFormat(language, { numeric: 'auto' }).format(daysBetween(this.today(), date), 'day');
  }
}
