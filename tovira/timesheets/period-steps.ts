import { dayAfter } from '@tovira/ui/formats/local-days';

interface Period {
  startDate: string;
  endDate: string;
}

interface LoadedPeriod extends Period {
  /** False for the first and the last period. */
  hasPreviousPeriod?: boolean;
  hasNextPeriod?: boolean;
}

interface PeriodSteps {
  /** The requested period. Until it is loaded, only the day is known on which it begins or ends. */
  requested: Partial<Period> | null;
  /** A day of the period before it, for the arrow. */
  previous?: string;
  /** A day of the period after it. */
  next?: string;
}

/**
 * Which period the bar above a timesheet names, and where its arrows lead. While another period than the loaded one is
 * requested, or has failed to load, they start from that one.
 *
 * @param day any day of the requested period
 */
export function periodSteps(loaded: LoadedPeriod, day: string): PeriodSteps {
  const { startDate, endDate, hasPreviousPeriod, hasNextPeriod } = loaded;
  const [before, after] = [dayAfter(startDate, -1), dayAfter(endDate)];
  if (day > endDate) return { requested: day === after ? { startDate: day } : null, previous: endDate };
  if (day < startDate) return { requested: day === before ? { endDate: day } : null, next: startDate };
  return {
    requested: { startDate, endDate },
    previous: hasPreviousPeriod === false ? undefined : before,
    next: hasNextPeriod === false ? undefined : after,
  };
}
