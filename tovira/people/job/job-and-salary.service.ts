import { Injectable } from '@angular/core';
import type { PayRates, PayStep } from '@tovira/core/people';
import { BehaviorSubject, type Observable } from 'rxjs';
import type { PayScale } from './job-api';
import { payOfStep, ratesFrom, type KnownPay, type KnownRates, type PaySchedule } from './pay-rates';

/** The rates of the change that is being entered. Each form has its own. */
@Injectable()
export class JobAndSalaryService {
  private readonly scheduledHours$ = new BehaviorSubject(-1);
  private payPeriodCode: string | null = null;
  private initial: KnownPay = { rates: {}, scheduledHours: null, payPeriodCode: null };
  private updatedRates: KnownRates | null = null;

  /** The pay before the change. */
  setInitialPay(pay: KnownPay): void {
    this.initial = pay;
  }

  setPayroll({ scheduledHours, payPeriodCode }: PaySchedule): void {
    this.payPeriodCode = payPeriodCode;
    this.scheduledHours$.next(scheduledHours ?? -1);
  }

  /** Negative while there are none. Also emits when the pay period changes. */
  getScheduledHours$(): Observable<number> {
    return this.scheduledHours$;
  }

  getInitialRates(): KnownRates {
    return this.initial.rates;
  }

  getUpdatedRates(): KnownRates | null {
    return this.updatedRates;
  }

  /** @param rate null if the user has cleared it */
  updateRates(rate: number | null, frequency: keyof PayRates): void {
    const { initial, schedule } = this;
    const isSameSchedule =
      initial.scheduledHours === schedule.scheduledHours && initial.payPeriodCode === schedule.payPeriodCode;
    if (rate === null) this.updatedRates = null;
    // The server may have calculated the other rates before it rounded this one.
    else if (isSameSchedule && rate === initial.rates[frequency]) this.updatedRates = initial.rates;
    else this.updatedRates = ratesFrom(rate, frequency, schedule, initial);
  }

  /** @param frequency in which the employee is paid */
  calculatePayScalesPayRate(payScale: PayScale, step: PayStep, frequency: keyof PayRates) {
    return payOfStep(payScale, step, frequency, this.schedule, this.initial);
  }

  private get schedule(): PaySchedule {
    const hours = this.scheduledHours$.value;
    return { scheduledHours: hours > 0 ? hours : null, payPeriodCode: this.payPeriodCode };
  }
}
