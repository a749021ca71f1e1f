import { Injectable } from '@angular/core';
import type { PayRates, PayStep } from '@tovira/core/people';
import { BehaviorSubject, type Observable } from 'rxjs';
import type { PayScale } from './job-api';
import { ratesFrom } from './pay-rates';

/** The rates of the change that is being entered. Each form has its own. */
@Injectable()
export class JobAndSalaryService {
  private readonly scheduledHours$ = new BehaviorSubject(-1);
  private payPeriod = '';
  private initialRates: PayRates = { hourly: 0, weekly: 0, period: 0, annual: 0 };
  private updatedRates: PayRates | null = null;

  setInitialRates(rates: PayRates): void {
    this.initialRates = rates;
  }

  setPayroll(scheduledHours: number | null, payPeriod: string): void {
    this.payPeriod = payPeriod;
    this.scheduledHours$.next(scheduledHours ?? -1);
  }

  /** Negative while there are none. Also emits when the pay period changes. */
  getScheduledHours$(): Observable<number> {
    return this.scheduledHours$;
  }

  getPayPeriod(): string {
    return this.payPeriod;
  }

  getInitialRates(): PayRates {
    return this.initialRates;
  }

  getUpdatedRates(): PayRates | null {
    return this.updatedRates;
  }

  updateRates(rate: number, frequency: keyof PayRates, scheduledHours: number, payPeriod: string): void {
    this.updatedRates = ratesFrom(rate, frequency, scheduledHours, payPeriod);
  }

  /** Null while the hours that the conversion needs are missing. */
  calculatePayScalesPayRate(payScale: PayScale, { stepAmount }: PayStep, frequency: keyof PayRates): number | null {
    const { frequency: given = frequency } = payScale;
    if (frequency === given) return stepAmount;
    const hours = this.scheduledHours$.value;
    return hours < 0 ? null : (ratesFrom(stepAmount, given, hours, this.payPeriod)?.[frequency] ?? null);
  }
}
