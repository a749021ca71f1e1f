import { Injectable, Pipe, inject, type PipeTransform } from '@angular/core';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import { PTM_HOURS_PRECISION } from './ptm-constants';

/** Formats hours, days and amounts for the user's language: "7.50". An empty value is 0. Can also be injected. */
@Pipe({ name: 'ptmHours', pure: false })
@Injectable({ providedIn: 'root' })
export class PtmHoursPipe implements PipeTransform {
  private readonly numbers = inject(PlaNumberPipe);

  transform(hours: number | null | undefined): string {
    const rounded = roundDecimal(hours ?? 0, PTM_HOURS_PRECISION);
    return this.numbers.transform(rounded, `1.${PTM_HOURS_PRECISION}-${PTM_HOURS_PRECISION}`);
  }
}
