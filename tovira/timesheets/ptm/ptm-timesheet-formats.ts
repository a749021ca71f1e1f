import { inject } from '@angular/core';
import { PtmTimesheetStatus } from '@tovira/time/ptm';
import { STATUS_TONES, TitleCasePipe, type StatusTone } from '@tovira/ui';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';

const titleCase = new TitleCasePipe();

/** One figure of the totals. */
export interface TotalBucket {
  label: string;
  hours: number;
}

export const sumOf = (...hours: (number | undefined)[]): number =>
  hours.reduce<number>((sum, value) => sum + (value ?? 0), 0);

/** Returns a function for the translation key of an amount with its unit, which takes `hours`. */
export function injectHoursTranslationKey() {
  const numbers = inject(PlaNumberPipe);
  return (hours: number | undefined): string =>
    numbers.isSingular(hours) ? 'mobile.ptm.timesheets.oneHour' : 'mobile.ptm.timesheets.hours';
}

/** "PIECEWORK" becomes "Piecework". Returns the code if it has no description. */
export const nameOfCode = (code: string | number, description?: string | null): string =>
  description ? titleCase.transform(description) : String(code);

export const formatCurrencySymbol = (symbol: string | null | undefined): string => symbol?.trim() ?? '';

export const STATUS_LOOKS: Record<number, { label: string; tone: StatusTone } | undefined> = {
  [PtmTimesheetStatus.OPEN]: { label: 'mobile.ptm.timesheets.status.open', tone: STATUS_TONES.draft },
  [PtmTimesheetStatus.SUBMITTED]: { label: 'mobile.ptm.timesheets.status.submitted', tone: STATUS_TONES.submitted },
  [PtmTimesheetStatus.APPROVED]: { label: 'mobile.ptm.timesheets.status.approved', tone: STATUS_TONES.approved },
};
