import { inject, Pipe, type PipeTransform } from '@angular/core';
import { TranslationService } from '@frame/language';
import { daysBetween, PlaDatePipe } from '@tovira/ui';

/** "Paid on December 31, 2026". Statements are there some days before, when only the date is true. */
@Pipe({ name: 'paidOn' })
export class PaidOnPipe implements PipeTransform {
  private readonly dates = inject(PlaDatePipe);
  private readonly translation = inject(TranslationService);

  transform(payDate: Date): string {
    const date = this.dates.transform(payDate, 'longDate');
    return daysBetween(new Date(), payDate) > 0 ? date : this.translation.instant('mobile.pay.paidOn', { date });
  }
}
