/*
 * Checks the date range of a new request and turns the form's values into the body that is sent.
 * validRange works as a form validator and has to pass first, because the conversion relies on
 * both dates being set and in order. timeOfDay shortens the picker's values for partial days.
 */
import type { AbstractControl, ValidationErrors } from '@angular/forms';
import { dayAfter, daysBetween } from '@tovira/ui/formats/local-days';
import type { PtaNewTimeOffRequest, PtaTimeOffReason, PtaTimeOffType } from './pta-time-off-api';

/**
 * Counts both ends: the dates may lie at most 365 days apart, which makes 366 entries.
 */
const LONGEST_REQUEST_DAYS = 366;

export interface PtaDateRange {
  startDate?: string | null;
  endDate?: string | null;
}

interface PtaRequestValues {
  dateRange: PtaDateRange;
  partialDay: boolean;
  /** The time picker's value: "2031-03-05T09:05:00-05:00". */
  startTime: string;
  endTime: string;
  comments: string;
  payCurrent: boolean | null;
}

/** "0905" */
export const timeOfDay = (time: string) => (time ? time.slice(11, 16).replace(':', '') : null);

export function validRange({ value }: AbstractControl<PtaDateRange | null>): ValidationErrors | null {
  if (!value?.startDate || !value.endDate) return { required: true };
  // Compared as text, which needs both dates in the same form with the year first.
  if (value.endDate < value.startDate) return { endBeforeStart: true };
  return daysBetween(value.startDate, value.endDate) < LONGEST_REQUEST_DAYS ? null : { tooLong: true };
}

/** One entry for each day of the range; the server leaves out those on which nobody works. */
export function prepareRequestForSubmission(
  values: PtaRequestValues,
  type: PtaTimeOffType,
  reason: PtaTimeOffReason | null,
): PtaNewTimeOffRequest {
  const [first, last] = [values.dateRange.startDate!, values.dateRange.endDate!];
  const day = {
    empComment: values.comments,
    fullDay: !values.partialDay,
    ...(values.partialDay && { from: timeOfDay(values.startTime), to: timeOfDay(values.endTime) }),
    payInAdv: type.payCurrent ? (values.payCurrent ?? null) : null,
    reason: reason?.name ? reason : {},
    status: 'UNSUBMITTED' as const,
    type: { name: type.name, locName: type.locName },
  };
  // 3 to 5 March are two days apart, so three entries arise, with 0, 1 and 2 days added to the
  // first.
  return {
    days: Array.from({ length: daysBetween(first, last) + 1 }, (_, index) => ({
      ...day,
      date: dayAfter(first, index),
    })),
    type: 'REQUEST',
  };
}
