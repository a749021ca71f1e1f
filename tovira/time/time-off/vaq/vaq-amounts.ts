/*
 * Formats amounts of vaq time off with their units. The component picks one of three forms: hours
 * and minutes, a dollar sign before the number, or a number followed by a translated unit. The two
 * pipes format the numbers and can be used without the component, and injectUnitLabelOf gives the
 * unit alone.
 */
import { Component, NgModule, Pipe, computed, inject, input, type PipeTransform } from '@angular/core';
import { TranslatePipe, TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import { withUnits } from '@tovira/ui/formats/formatters';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import type { VaqAccrualUnit, VaqPolicy } from './vaq-toa-api';
import { selectVaqDurationDisplayOption } from './vaq-toa.selectors';

/**
 * Two of these are translation keys, but the dollar sign is final text. The component compares
 * with it to put the sign before the amount and to skip the translation.
 */
const UNIT_LABELS: Record<VaqAccrualUnit, string> = {
  HOURS: 'vaq.toa.page.timeOff.timeOffRequest.hours',
  DAYS: 'vaq.toa.page.timeOff.timeOffRequest.duration.days',
  DOLLARS: '$',
};

/** Returns a function for the unit of an amount: a translation key, or "$". */
export function injectUnitLabelOf() {
  // Injected here and not in the returned function, so only the outer call needs an injection
  // context.
  const numbers = inject(PlaNumberPipe);
  // Only days have a singular. One hour keeps the label for hours.
  return (amount: number | undefined, { accrualUnit }: Pick<VaqPolicy, 'accrualUnit'>): string =>
    accrualUnit === 'DAYS' && numbers.isSingular(amount)
      ? 'vaq.toa.page.timeOff.timeOffRequest.duration.day'
      : UNIT_LABELS[accrualUnit];
}

@Pipe({ name: 'vaqTimeOffAmount' })
export class VaqTimeOffAmountPipe implements PipeTransform {
  private readonly numbers = inject(PlaNumberPipe);

  transform(value: number | null | undefined, policy?: Pick<VaqPolicy, 'decimalPrecision'> | null): string {
    if (value == null) return '';
    const digits = policy?.decimalPrecision || 2;
    // The least and the greatest number of decimals are the same, so amounts of one policy line
    // up: with a precision of 3 the format is 1.3-3, and without a policy it is 1.2-2.
    return this.numbers.transform(roundDecimal(value, digits), `1.${digits}-${digits}`);
  }
}

/** Hours as hours and minutes, rounded to the nearest minute. */
@Pipe({ name: 'vaqTimeOffDurationDisplayPreference' })
export class VaqTimeOffDurationDisplayPreferencePipe implements PipeTransform {
  private readonly translation = inject(TranslationService);

  transform(value: number, format?: string): string {
    // A format given by the caller has to contain the placeholders numHours and numMinutes as the
    // translated one does, since they are replaced by hand below.
    const pattern = format || this.translation.instant('vaq.toa.page.dashboard.balanceWidget.hoursMinutesFormat');
    // Rounding to whole minutes before the split keeps the minutes below 60: 1.999 hours are
    // 119.94 minutes, hence 120, which gives 2 and 0 instead of 1 and 60. The sign is left out
    // here and put in front of the whole text at the end, so -1.5 becomes 1 and 30 with a single
    // minus.
    const minutes = Math.abs(Math.round(value * 60));
    const text = pattern
      .replace('{{numHours}}', String(Math.trunc(minutes / 60)))
      .replace('{{numMinutes}}', String(minutes % 60));
    return withUnits(value < 0 ? `-${text}` : text, this.translation.currentLang);
  }
}

const PIPES = [VaqTimeOffAmountPipe, VaqTimeOffDurationDisplayPreferencePipe];

@NgModule({ imports: PIPES, exports: PIPES })
export class VaqToaPipesModule {}

/** An amount of a policy with its unit, formatted by the company's preferences. */
@Component({
  selector: 'vaq-time-off-amount',
  imports: [TranslatePipe, VaqToaPipesModule],
  template: `
    @if (
      policy().accrualUnit === 'HOURS' && policy().displayUnit === 'HOURS' && displayOption() === 'HOURS_AND_MINUTES'
    ) {
      {{ value() | vaqTimeOffDurationDisplayPreference }}
    } @else if (unitLabel() === '$') {
      $&nbsp;{{ value() | vaqTimeOffAmount: policy() }}
    } @else {
      {{ value() | vaqTimeOffAmount: policy() }} {{ unitLabel() | translate }}
    }
  `,
  // Begins a new line rather than break, unless it is wider than the screen.
  styles: ':host { display: inline-block; }',
})
export class VaqTimeOffAmountComponent {
  readonly value = input.required<number>();
  readonly policy = input.required<VaqPolicy>();

  /**
   * Matters only if the policy both accrues and displays hours; days and dollars look the same
   * with each setting.
   */
  protected readonly displayOption = inject(Store).selectSignal(selectVaqDurationDisplayOption);
  private readonly unitLabelOf = injectUnitLabelOf();
  protected readonly unitLabel = computed(() => this.unitLabelOf(this.value(), this.policy()));
}
