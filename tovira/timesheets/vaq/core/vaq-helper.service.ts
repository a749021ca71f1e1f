import { Injectable, inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { selectCurrentTaCompanyId, vaqApiLoadAllLaborMetrics, VaqTimeHelperService } from '@tovira/time/vaq';
import moment from 'moment-timezone';

@Injectable({ providedIn: 'root' })
export class VaqHelperService {
  private readonly store = inject(Store);
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);

  /** Null until a company is chosen for the timesheets. */
  getCurrentTaCoid() {
    return this.store.select(selectCurrentTaCompanyId);
  }

  /** @param personaId whose company; by default the current one */
  VaqApiLoadAllLaborMetrics(personaId?: string): void {
    this.store.dispatch(vaqApiLoadAllLaborMetrics({ personaId }));
  }

  /** Always in English, because the text is parsed again. @public */
  convert24HourTo12Hour(time: string): string {
    return moment.utc(time, 'HH:mm', 'en').format('hh:mm a');
  }

  /** Ignores the device's time zone. @public */
  formatISODateTime(dateTime: string, format: string): string {
    return moment.parseZone(dateTime).locale('en').format(format);
  }

  /** The translation key of a labor metric's name. @public */
  getTaLaborMetricTitle(code: string): string {
    return this.vaqTimeHelperService.getTaLaborMetricTitle(code);
  }
}

export { VaqHelperService as TimesheetsClockService };
