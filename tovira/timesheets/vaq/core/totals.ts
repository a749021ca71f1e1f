import type { VaqChoice, VaqTimesheet, VaqTimesheetDayPart, VaqWorkDetail } from '@tovira/time/vaq';

/** The minutes of one pay type or time code. */
export interface VaqTotal {
  item: Partial<VaqChoice>;
  label: string;
  value: number;
}

export interface VaqMinutesSummary {
  paid: number;
  unpaid: number;
}

export const minutesOf = (details: readonly VaqWorkDetail[]) =>
  details.reduce((sum, { duration = 0 }) => sum + duration, 0);

export const dailyMinutesOf = ({ days }: VaqTimesheet) =>
  days.map(({ date, details }) => ({ date, duration: minutesOf(details) }));

export function totalsBy(key: 'payType' | 'timeCode', details: readonly VaqWorkDetail[]): VaqTotal[] {
  const totals = new Map<string, VaqTotal>();
  for (const { [key]: item, duration } of details) {
    if (!duration || !item) continue;
    const value = (totals.get(item.code)?.value ?? 0) + duration;
    totals.set(item.code, { item, label: item.description || item.code, value });
  }
  return [...totals.values()];
}

export const issuesOf = (parts: readonly VaqTimesheetDayPart[]) => parts.flatMap(part => part.issues ?? []);
