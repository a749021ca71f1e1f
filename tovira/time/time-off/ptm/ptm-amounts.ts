import { Pipe, inject, type PipeTransform } from '@angular/core';
import type { AbstractControl, ValidationErrors } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import { PtmHoursPipe } from '../../ptm/ptm-hours.pipe';
import type { PtmPolicyRule } from './ptm-time-off-api';

export class PtmTimeOffValidators {
  static isNegative({ value }: AbstractControl): ValidationErrors | null {
    return Number(value) < 0 ? { isNegative: true } : null;
  }

  static isZero({ value }: AbstractControl): ValidationErrors | null {
    return value === 0 ? { isZero: true } : null;
  }
}

export const hoursFromDays = (amount: number, factor: number) => amount * factor;
export const daysFromHours = (hours: number, hoursPerDay: number) => hours / hoursPerDay;
export const daysFromHoursRounded = (hours: number, hoursPerDay: number) => roundDecimal(hours / hoursPerDay);

/** The running total is rounded after each addition. */
export const sumDays = (entries: readonly { hours: number }[], hoursPerDay: number) =>
  entries.reduce((total, { hours }) => roundDecimal(total + hours / hoursPerDay), 0);
export const sumHours = (entries: readonly { hours: number }[]) => sumDays(entries, 1);

/** The translation key of an amount with its unit; it takes `value`. Not every language has the singular only for 1. */
export function amountLabelKey(amount: number, inDays = false, isSingular = amount === 1): string {
  if (isSingular) return inDays ? 'mobile.time.dayWithValue' : 'mobile.time.hourWithValue';
  return inDays ? 'mobile.time.daysWithValue' : 'mobile.time.hoursWithValue';
}

/** If the policy has no hours per day, amounts are in hours. */
export function hoursPerDayOf({ ptoBalanceWorkDayHours, scheduleRequestHours }: PtmPolicyRule): number {
  return [ptoBalanceWorkDayHours, scheduleRequestHours].find(hours => hours > 0) ?? 1;
}

/** Hours in the policy's unit, not rounded. Without a policy, that is hours. */
export const amountOf = (policy: PtmPolicyRule | null | undefined, hours: number) =>
  policy?.showPtoInDays ? daysFromHours(hours, hoursPerDayOf(policy)) : hours;

/**
 * Hours in the policy's unit: "1.50 days". Singular or plural depends on the unrounded amount: 0.999 days are "1.00
 * days". Impure: it follows the language.
 */
@Pipe({ name: 'ptmAmount', pure: false })
export class PtmAmountPipe implements PipeTransform {
  private readonly translation = inject(TranslationService);
  private readonly hours = inject(PtmHoursPipe);
  private readonly numbers = inject(PlaNumberPipe);

  transform(hours: number, policy: PtmPolicyRule | null | undefined): string {
    const amount = amountOf(policy, hours);
    const key = amountLabelKey(amount, policy?.showPtoInDays, this.numbers.isSingular(amount));
    return this.translation.instant(key, { value: this.hours.transform(amount) });
  }
}
