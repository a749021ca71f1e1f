/*
 * Writes hours as a translated phrase: `isSingular` picks the key, then the formatted number is
 * filled in. The pipe is impure so that templates ask again at each check and follow a change of
 * language.
 */
import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import { TranslationService } from '@frame/language';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';

/** "80 hours" in the user's language. Can be injected. */
@Pipe({ name: 'payHours', pure: false })
@Injectable({ providedIn: 'root' })
export class PayHoursPipe implements PipeTransform {
  private readonly translation = inject(TranslationService);
  private readonly numbers = inject(PlaNumberPipe);

  transform(hours: number | null | undefined): string {
    // Zero passes and gets a phrase.
    if (hours == null) return '';
    const key = this.numbers.isSingular(hours) ? 'mobile.pay.totalHour' : 'mobile.pay.totalHours';
    return this.translation.instant(key, { hours: this.numbers.transform(hours) });
  }
}
