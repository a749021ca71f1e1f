import type { SeenHours } from '@tovira/time';
import type { VaqChoice, VaqTeamRow, VaqTimesheet, VaqTimesheetDayPart, VaqWorkDetail } from '@tovira/time/vaq';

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

/** Managers may approve hours before they are submitted, so a submission doesn't change what they decide on. */
const seenStatusOf = ({ status }: Pick<VaqTimesheet, 'status'>) => (status === 'SUBMITTED' ? 'NOT_SUBMITTED' : status);

/** What the page of a pay period shows. */
export const seenHoursOf = (sheet: VaqTimesheet): SeenHours => ({
  status: seenStatusOf(sheet),
  ...Object.fromEntries(dailyMinutesOf(sheet).map(({ date, duration }) => [date, duration])),
});

/** What the list of the team shows, by the ids of the personas. */
export const seenHoursOfTeam = (rows: readonly VaqTeamRow[]): Record<string, SeenHours> =>
  Object.fromEntries(
    rows.map(row => {
      const { persona, totalMinutes, exceptionTotal, errorTotal } = row;
      return [persona.id, { status: seenStatusOf(row), totalMinutes, exceptionTotal, errorTotal }];
    }),
  );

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
