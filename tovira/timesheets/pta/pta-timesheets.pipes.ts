import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import type { PtaCurrencyFormat } from '@tovira/time/pta';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import { PlaDurationPipe } from '@tovira/ui/formats/time.pipes';

const split = (minutes: number) => [Math.floor(minutes / 60), minutes % 60];

/** "2 hr 15 min", or only the hours if there are no minutes. Can also be injected. */
@Pipe({ name: 'ptaMinToHours', pure: false })
@Injectable({ providedIn: 'root' })
export class PtaMinToHoursPipe implements PipeTransform {
  private readonly durations = inject(PlaDurationPipe);

  transform(total: number): string {
    const [hour, minute] = split(total);
    return this.durations.transform(minute ? { hour, minute } : { hour }, 'short');
  }
}

/** "1:05"; whole hours are "2", or with `forceMinutes` "2:00". */
@Pipe({ name: 'ptaTimesheetsMinutes' })
export class PtaTimesheetsMinutesPipe implements PipeTransform {
  transform(record: { minutes: number }, forceMinutes = false): string {
    const [hours, minutes] = split(record.minutes);
    return minutes || forceMinutes ? `${hours}:${String(minutes).padStart(2, '0')}` : `${hours}`;
  }
}

/** "$1,234.50", with the separators of the user's locale in the product. Can also be injected. */
@Pipe({ name: 'ptaTimesheetsRate' })
@Injectable({ providedIn: 'root' })
export class PtaTimesheetsRatePipe implements PipeTransform {
  transform({ rate }: { rate?: number | null }, format: PtaCurrencyFormat | null | undefined): string {
    if (rate == null) return '';
    const rounded = roundDecimal(rate, 2);
    const [whole, decimals] = Math.abs(rounded).toFixed(2).split('.');
    const grouped = whole.split(/(?=(?:\d{3})+$)/).join(format?.currencyThousandsSeparator ?? ',');
    return `${format?.currencySymbol ?? ''}${rounded < 0 ? '-' : ''}${grouped}${format?.currencyDecimalsSeparator ?? '.'}${decimals}`;
  }
}
