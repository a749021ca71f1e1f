import { countDaysInRange, localDay, toDate, type DateValue } from '@tovira/ui/formats/local-days';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import {
  isUnlimited,
  type CorePlanIdentifier,
  type CoreTimeOffPlan,
  type CoreTimeOffRequest,
} from './core-time-off-api';

export const COMMENT_MAX_LENGTH = 1500;

export type DateRange = Partial<Record<'startDate' | 'endDate' | 'start' | 'end', DateValue | null>>;

export const daysOf = (range: DateRange | null) => ({
  start: range?.startDate ?? range?.start,
  end: range?.endDate ?? range?.end,
});

/**
 * The scheduled hours in a range; 0 if it is incomplete or ends before it starts. The plan says whether weekends count.
 * A holiday counts like any other day.
 */
export function calculateTimeOffQuantityTotalHours(
  start: DateValue | null | undefined,
  end: DateValue | null | undefined,
  includeWeekends: boolean,
  dailyHours: number,
): number {
  if (!start || !end) return 0;
  return Math.max(0, roundDecimal(countDaysInRange(start, end, includeWeekends) * dailyHours) || 0);
}

export function initialPlan(plans: readonly CoreTimeOffPlan[], wanted?: CorePlanIdentifier): CoreTimeOffPlan {
  return (
    plans.find(({ planCode, companyId }) => planCode === wanted?.planCode && companyId === wanted.companyId) ?? plans[0]
  );
}

/** The translation key of "12 hours available"; empty where the plan shows no balance. */
export function balanceLabelKey(plan: CoreTimeOffPlan, isSingular = plan.available === 1): string {
  const { userCanView, type } = plan;
  if (!userCanView || isUnlimited(plan)) return '';
  if (type.toLowerCase() === 'hours') {
    return isSingular ? 'mobile.time.hourAvailableWithValue' : 'mobile.time.hoursAvailableWithValue';
  }
  return isSingular ? 'mobile.time.dollarAvailableWithValue' : 'mobile.time.dollarsAvailableWithValue';
}

/** Warnings about the hours and the balance. The request can be sent anyway. */
export function hoursWarnings(entered: number | null, scheduled: number, plan: CoreTimeOffPlan | null) {
  const hours = entered ?? scheduled;
  return {
    hoursExceedDate: scheduled !== 0 && hours > scheduled,
    hoursLessDate: scheduled !== 0 && hours < scheduled,
    negativeBalance: !!plan && plan.available - hours < 0 && !isUnlimited(plan) && plan.userCanView,
  };
}

/** The only warning that the banner shows: an overdrawn balance comes first. */
export function warningKey({
  hoursExceedDate,
  hoursLessDate,
  negativeBalance,
}: ReturnType<typeof hoursWarnings>): string | null {
  if (negativeBalance) return 'mobile.core.pto.warning.negativeBalance';
  if (hoursLessDate) return 'pellora.HoursAreLessThanSchedHrsMsg';
  return hoursExceedDate ? 'pellora.HoursExceedSchedHoursMsg' : null;
}

export function prepareRequestForSubmission(
  plan: CoreTimeOffPlan,
  range: DateRange,
  hours: number,
  comments: string,
): CoreTimeOffRequest {
  const { planCode, planName, companyId, companyName } = plan;
  const { start, end } = daysOf(range);
  return {
    hoursRequested: hours,
    startDate: toDate(start!).getTime(),
    endDate: localDay(end!).getTime(),
    planCode,
    planName,
    companyId,
    companyName,
    ...(comments && { notes: comments }),
  };
}
