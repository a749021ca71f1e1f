/*
 * Defines the choices for the start and due dates of a request and turns a choice into a calendar
 * day. Days are handled as "YYYY-MM-DD" text in local time.
 */
import { dayAfter, isoDay, localDay } from '@tovira/ui';
import moment from 'moment';
import { FeedbackDateOption } from '../feedback-enums';

export interface DateOptionRecord {
  option: FeedbackDateOption;
  /** A translation key. */
  label: string;
  /** "YYYY-MM-DD", for `PICK_A_DATE`. */
  day?: string | null;
}

/**
 * The same object stands in both lists and holds no day. Code that stores a picked day should do
 * so on a copy, or the day would show up in the other list too.
 */
const PICK = { option: FeedbackDateOption.PICK_A_DATE, label: 'mobile.perf.feedback.dates.pick' };

export const START_OPTIONS: readonly DateOptionRecord[] = [
  { option: FeedbackDateOption.NOW, label: 'mobile.perf.feedback.dates.now' },
  { option: FeedbackDateOption.IN_A_WEEK, label: 'mobile.perf.feedback.dates.inAWeek' },
  PICK,
];

export const DUE_OPTIONS: readonly DateOptionRecord[] = [
  { option: FeedbackDateOption.IN_A_WEEK, label: 'mobile.perf.feedback.dates.afterAWeek' },
  { option: FeedbackDateOption.IN_TWO_WEEKS, label: 'mobile.perf.feedback.dates.afterTwoWeeks' },
  { option: FeedbackDateOption.IN_A_MONTH, label: 'mobile.perf.feedback.dates.afterAMonth' },
  PICK,
];

/** The day that an option stands for, counted from `from`. Null until the user has picked a date. */
export function dayOfOption({ option, day }: Omit<DateOptionRecord, 'label'>, from = isoDay()): string | null {
  // There is no default branch, so a new option needs its own case here.
  switch (option) {
    case FeedbackDateOption.NOW:
      return from;
    case FeedbackDateOption.ONE_MORE_DAY:
      return dayAfter(from);
    case FeedbackDateOption.IN_A_WEEK:
    case FeedbackDateOption.ONE_MORE_WEEK:
      // Counts calendar days across month ends: 2024-02-26 gives 2024-03-04.
      return dayAfter(from, 7);
    case FeedbackDateOption.IN_TWO_WEEKS:
      return dayAfter(from, 14);
    case FeedbackDateOption.IN_A_MONTH:
      // Moment keeps to the end of a shorter month: 2024-01-31 gives 2024-02-29.
      return isoDay(moment(localDay(from)).add(1, 'month').toDate());
    case FeedbackDateOption.PICK_A_DATE:
      // An empty string counts as not picked, just like null or undefined.
      return day || null;
  }
}
