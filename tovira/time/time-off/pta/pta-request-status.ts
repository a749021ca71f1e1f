/*
 * Derives one status, label and tone for a request from the statuses of its days, and formats its
 * month and hours. The label and the tone both go through statusOf, so they rest on the same
 * status; if no known status is found, the first day's own status is used. Requests need at least
 * one day, as the first is read without a check.
 */
import { Pipe, inject, type PipeTransform } from '@angular/core';
import { PlaDatePipe, STATUS_TONES, type StatusTone } from '@tovira/ui';
import type { PtaTimeOffDay, PtaTimeOffRequest, PtaTimeOffStatus } from './pta-time-off-api';

/** If the days of a request differ, its status is the first of these that one of them has. */
const STATUS_TYPES = {
  PENDING: 'PENDING',
  CANCEL_PENDING: 'CANCEL_PENDING',
  APPROVED: 'APPROVED',
  DENIED: 'DENIED',
  CANCELLED: 'CANCELLED',
} as const;

const STATUS_LABELS: Partial<Record<PtaTimeOffStatus, string>> = {
  PENDING: 'mobile.time.timeoff.status.pending',
  CANCEL_PENDING: 'mobile.time.timeoff.status.cancellationPending',
  APPROVED: 'pellora.Approved',
  DENIED: 'pellora.Denied',
  CANCELLED: 'pellora.Cancelled',
};

const TONES: Partial<Record<PtaTimeOffStatus, StatusTone>> = {
  PENDING: STATUS_TONES.pending,
  CANCEL_PENDING: STATUS_TONES.pending,
  APPROVED: STATUS_TONES.approved,
  DENIED: STATUS_TONES.denied,
  CANCELLED: STATUS_TONES.cancelled,
};

const has = ({ days }: PtaTimeOffRequest, wanted: PtaTimeOffStatus) => days.some(({ status }) => status === wanted);
/** A status that the app doesn't know is shown as it comes. */
const statusOf = (request: PtaTimeOffRequest): PtaTimeOffStatus =>
  Object.values(STATUS_TYPES).find(status => has(request, status)) ?? request.days[0].status;

/**
 * The date range takes the first and last day as they are listed, so the days have to be in date
 * order.
 */
export const PtaTimeOffRequestStatus = {
  STATUS_TYPES,
  STATUS_LABELS,
  STATUS_TONES: TONES,
  /** For `plaDateRange`. */
  dateFromTo: ({ days }: PtaTimeOffRequest): [string, string] => [days[0].date, days.at(-1)!.date],
  // APPROVED comes before DENIED in the order, so approved and denied days together read as partly
  // approved. With a pending day as well, the status is PENDING and the label says so.
  statusLabel: (request: PtaTimeOffRequest) =>
    statusOf(request) === 'APPROVED' && has(request, 'DENIED')
      ? 'pta.pto.partly_approved'
      : (STATUS_LABELS[statusOf(request)] ?? statusOf(request)),
  statusTone: (request: PtaTimeOffRequest) => TONES[statusOf(request)] ?? 'neutral',
  isPending: (request: PtaTimeOffRequest) => has(request, 'PENDING') || has(request, 'CANCEL_PENDING'),
  submitDate: ({ submitDate }: PtaTimeOffRequest) => submitDate,
};

/** The month in which a request begins. Impure: it follows the language. */
@Pipe({ name: 'ptaTimeOffRequestMonth', pure: false })
export class PtaTimeOffRequestMonthPipe implements PipeTransform {
  private readonly dates = inject(PlaDatePipe);

  transform({ days }: PtaTimeOffRequest): string {
    return this.dates.transform(days[0].date, 'MMMM y');
  }
}

/**
 * 800 becomes "8:00"; 30 is padded to "030" first and becomes "0:30".
 */
const clockForm = (time: number | string) => String(time).padStart(3, '0').replace(/..$/, ':$&');

/** From 800 to 1630 reads "8:00 - 16:30", after the prefix. */
@Pipe({ name: 'ptaDayTimeRange' })
export class PtaDayTimeRangePipe implements PipeTransform {
  transform(
    value: Pick<PtaTimeOffDay, 'from' | 'to'> | null | undefined,
    prefix: string,
    fallback: string,
  ): string | null {
    if (!value) return null;
    // The loose comparison catches undefined too but lets 0 through, which is midnight and reads
    // "0:00".
    return value.from == null || value.to == null
      ? fallback
      : `${prefix} ${clockForm(value.from)} - ${clockForm(value.to)}`;
  }
}
