import { Component, computed, input } from '@angular/core';
import { FormControl, FormRecord, Validators } from '@angular/forms';
import { PlaForms, PlaSharedModule, roundDecimal } from '@tovira/ui';
import { PtmTimeOffValidators, daysFromHoursRounded, hoursFromDays, hoursPerDayOf } from './ptm-amounts';
import type { PtmPolicyRule, PtmWorkDay } from './ptm-time-off-api';

export const WORK_DAY_ID_PREFIX = 'workDay';
export const MEDIUM_DATE = 'MMM d, y';

type AmountControls = FormRecord<FormControl<number | null>>;

/** Hours in the policy's unit, as a field shows them. */
const shownAmount = (policy: PtmPolicyRule, hours: number) =>
  policy.showPtoInDays ? daysFromHoursRounded(hours, hoursPerDayOf(policy)) : hours;

/** The days of a request, with the fields for their amounts. */
export interface PtmAmounts {
  days: readonly PtmWorkDay[];
  controls: AmountControls;
}

/**
 * One control for each day on which time off can be taken, filled with the whole day in the policy's unit.
 *
 * @param before the days that were chosen before. Their dates keep the amounts that the user has entered. If a single day
 *   is replaced by another one, that gets its amount.
 */
export function amountControlsOf(
  workDays: readonly PtmWorkDay[],
  policy: PtmPolicyRule,
  before: PtmAmounts = { days: [], controls: new FormRecord({}) },
): AmountControls {
  const isSingleDay = workDays.length === 1 && before.days.length === 1;
  const enteredFor = ({ date }: PtmWorkDay) => {
    const position = before.days.findIndex(day => isSingleDay || day.date === date);
    const amount = before.controls.value[WORK_DAY_ID_PREFIX + position];
    return amount === shownAmount(policy, before.days[position]?.hours) ? undefined : amount;
  };
  const { isNegative, isZero } = PtmTimeOffValidators;
  const inUnit = (hours: number) => shownAmount(policy, hours);
  // In a request of several days, users skip a day by entering 0.
  const validators = [
    Validators.required,
    isNegative,
    Validators.max(inUnit(24)),
    ...(workDays.length === 1 ? [isZero] : []),
  ];
  const controls = workDays.flatMap((day, position) =>
    day.isReadonly
      ? []
      : [[WORK_DAY_ID_PREFIX + position, new FormControl(enteredFor(day) ?? inUnit(day.hours), validators)] as const],
  );
  return new FormRecord(Object.fromEntries(controls));
}

/**
 * The requested days, in hours. An unchanged field keeps its exact hours: 7 hours are shown as 0.88 days, but sent as
 * 7.
 */
export function requestedDaysOf(
  workDays: readonly PtmWorkDay[],
  amounts: Partial<Record<string, number | null>>,
  policy: PtmPolicyRule,
) {
  const factor = policy.showPtoInDays ? hoursPerDayOf(policy) : 1;
  return workDays
    .map(({ date, hours }, position) => {
      const amount = amounts[WORK_DAY_ID_PREFIX + position] ?? 0;
      return {
        date,
        hours: amount === shownAmount(policy, hours) ? hours : roundDecimal(hoursFromDays(amount, factor)),
      };
    })
    .filter(({ hours }) => hours > 0);
}

/** The amount of each day of a request, in days or in hours. */
@Component({
  selector: 'ptm-time-off-amounts-form',
  imports: [PlaForms, PlaSharedModule],
  template: `
    @let minimum =
      (inDays() ? 'mobile.ptm.requestMinDay.error.message' : 'mobile.ptm.requestMinHour.error.message') | translate;
    @let totalLabel = (inDays() ? 'mobile.ptm.timeOff.totalDays' : 'mobile.ptm.timeOff.totalHours') | translate;
    @if (isMultiDay()) {
      <h2>{{ (inDays() ? 'mobile.time.days' : 'mobile.time.hours') | translate }}</h2>
    }
    @for (day of workDays(); track day) {
      @let label = isMultiDay() ? (day.date | plaDate: MEDIUM_DATE) : totalLabel;
      @if (day.isReadonly) {
        <pla-detail inline [label]="label">{{
          (day.isWeekend ? 'mobile.ptm.timeOff.weekend' : 'mobile.ptm.timeOff.notAvailable') | translate
        }}</pla-detail>
      } @else {
        <pla-form-item [messages]="{ isNegative: minimum, isZero: minimum }">
          <pla-decimal-input
            required
            [formControl]="controls().controls[WORK_DAY_ID_PREFIX + $index]"
            [label]="label" />
        </pla-form-item>
      }
    }
    @if (isMultiDay()) {
      <pla-figure data-automation="request-total" [caption]="totalLabel">{{ total() | plaNumber }}</pla-figure>
    }
  `,
  styles: `
    h2 {
      font-size: 1rem;
      font-weight: 600;
    }

    pla-detail {
      color: var(--pla-quiet);
    }
  `,
})
export class PtmTimeOffAmountsFormComponent {
  readonly workDays = input.required<readonly PtmWorkDay[]>();
  readonly controls = input.required<AmountControls>();
  readonly inDays = input(false);
  readonly total = input(0);

  protected readonly isMultiDay = computed(() => this.workDays().length > 1);
  protected readonly WORK_DAY_ID_PREFIX = WORK_DAY_ID_PREFIX;
  protected readonly MEDIUM_DATE = MEDIUM_DATE;
}

/** Other names of the form. @public */
export {
  PtmTimeOffAmountsFormComponent as PtmTimeOffDaysFormComponent,
  PtmTimeOffAmountsFormComponent as PtmTimeOffHoursFormComponent,
};
