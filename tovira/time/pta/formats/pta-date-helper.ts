import { Injectable } from '@angular/core';
import moment, { type Moment, type MomentInput } from 'moment';

/** Patterns of moment. */
export const PtaDateFormats = {
  MILITARY_TIME: 'H:mm',
  INPUT_MILITARY_TIME: 'HH:mm',
  AM_PM: 'h:mm a',
  STD_DATE_FMT: 'MM/DD/YYYY',
  ISO_DATE: 'YYYY-MM-DD',
  INPUT_DATE: 'YYYY-MM-DD HH:mm',
} as const;

/** Always in English: other locales write digits that the server can't read. */
const forServer = (date: Moment, pattern: string) => date.locale('en').format(pattern);

/** Dates as the product's server writes and reads them. A text without a zone ("2031-03-05") is a local date. */
@Injectable({ providedIn: 'root' })
export class PtaDateHelperApi {
  /** The local calendar day, "YYYY-MM-DD". */
  toApiDateFormat(date: MomentInput): string {
    return this.toIsoDateString(date);
  }

  /** The local calendar day, "MM/DD/YYYY". */
  toDateParamFormat(date: MomentInput): string {
    return forServer(moment(date), PtaDateFormats.STD_DATE_FMT);
  }

  /** "YYYY-MM-DD", of the device's calendar or of UTC's. */
  toIsoDateString(date: MomentInput, utc = false): string {
    return forServer(utc ? moment.utc(date) : moment(date), PtaDateFormats.ISO_DATE);
  }

  /** The local date and time without a zone: "2031-03-05T14:30". */
  toIsoDateTimeString(date: MomentInput, precision: 'minutes' | 'seconds' = 'seconds'): string {
    return forServer(moment(date), precision === 'minutes' ? 'YYYY-MM-DDTHH:mm' : 'YYYY-MM-DDTHH:mm:ss');
  }

  /**
   * The server sends the employee's local time as if it were UTC: a shift at eight starts at "08:00Z". Returns a value
   * that shows the same day and time on the device, in any time zone. `local(true)` would be an hour off for some hours
   * after the clocks have changed.
   */
  toLocalZoneFromUtc(date: MomentInput): Moment {
    return moment(forServer(moment.utc(date), 'YYYY-MM-DDTHH:mm:ss.SSS'), moment.ISO_8601);
  }
}

export { PtaDateHelperApi as DateHelper };
