/*
 * Derives a timesheet from stored punches, shifts and entries each time it is asked for, and keeps
 * no totals. Punches of a day are paired, pairs that can't follow each other become issues, and
 * the rest become worked time. Absences, holidays and stored entries are added to that, and then
 * regular hours above the weekly limit are split off as overtime. What punches and shifts can't
 * hold is in one record per person, including the status of each period, which decides who may
 * change what. Reading a status for the first time also stores it.
 */
import {
  addDays,
  addWorkdays,
  type Company,
  dailyHoursOn,
  type Day,
  daysFrom,
  holidayOn,
  instantOf,
  type PayPeriod,
  payPeriodOf,
  type Person,
  startOfWeek,
  today,
  weekday,
} from '@stand-ins/records';
import type * as Api from '@tovira/time/vaq/timesheets/vaq-timesheets-api';
import { homeLabor } from '../time/labor';
import { nextId, recordOf } from '../time/record-keeping';
import { timeOffOf } from '../time/time-off';
import { vaqLaborMetricMap, vaqPunch } from '../time/vaq-time-clock';
import { COMPANY_ZONE, minutesBetween, paidMinutesOf, type Punch, workingTimeOf } from '../time/working-time';
import { bookedLabor, codeOf, PAY_TYPES } from './vaq-setup';

const WEEKLY_REGULAR = 40 * 60;
/**
 * A deviation has to be longer than this: 10 minutes late is no issue, 11 minutes is one.
 */
const GRACE_MINUTES = 10;
/** After this time, an open punch counts as forgotten. */
export const LONGEST_SHIFT = 16 * 60;

/**
 * Stored under the first day of the pay period, and changed in place by those who get it from
 * stateOf.
 */
interface PeriodState {
  status: Api.VaqTimesheetStatus;
  /**
   * Every call of setStatus overwrites it, so submitting again clears the reason.
   */
  rejectionReason?: string;
  /** Clock punches with a higher id were made after the submission, and don't count until they are processed. */
  processedUpTo?: number;
  /**
   * Stays true when an approval is withdrawn, which is how a timesheet can tell that its export is
   * outdated.
   */
  wasExported?: boolean;
}

/**
 * Notes are kept apart, in a map by id. The id in copiedFrom keeps an entry from being copied to
 * the same day twice.
 */
export type StoredEdit = Omit<Api.VaqTimeEdit, 'notes'> & { day: Day; copiedFrom?: string };

/** A timesheet's data in addition to punches and shifts. */
export const vaqRecordsOf = recordOf(() => ({
  edits: [] as StoredEdit[],
  /** By the id of the entry or punch, or by day. */
  notes: new Map<string, Api.VaqTimesheetNote[]>(),
  workOrders: new WeakMap<Punch, string>(),
  resolvedIssues: new Set<string>(),
  /** The latest first. */
  history: [] as Api.VaqTimesheetChange[],
  periods: new Map<Day, PeriodState>(),
}));

/** The periods for which there are punches and shifts, the latest first. */
export function periodsOf(person?: Person): PayPeriod[] {
  // Two periods ahead, the current one and four past ones. Callers rely on the order: the first is
  // taken as the newest and the last as the oldest. The period in which the person was hired is
  // kept, even if it began before that day.
  return [2, 1, 0, -1, -2, -3, -4]
    .map(ahead => payPeriodOf(addDays(today(), 14 * ahead)))
    .filter(({ end }) => !person || end >= person.hiredOn);
}

/**
 * Returns the stored object itself, creating it on the first call for a period. The initial status
 * depends on the date of that call and doesn't move on by itself later.
 */
export function stateOf(person: Person, day: Day): PeriodState {
  const { start, end, payDay } = payPeriodOf(day);
  const { periods } = vaqRecordsOf(person);
  if (!periods.has(start)) {
    // A period that has ended is approved and exported once its pay day is reached, and submitted
    // between its end and the pay day.
    const past: PeriodState = payDay <= today() ? { status: 'APPROVED', wasExported: true } : { status: 'SUBMITTED' };
    periods.set(start, end >= today() ? { status: 'NOT_SUBMITTED' } : past);
  }
  return periods.get(start)!;
}

/**
 * The first and the last day of employment both count. Without a last day, the day is compared
 * with itself, which always holds.
 */
export const isEmployed = (person: Person, day: Day) => day >= person.hiredOn && day <= (person.terminatedOn ?? day);

/** Employees change their timesheet until they submit it, managers until they approve it. */
export function mayChange(user: Person, person: Person, day: Day): boolean {
  // While the status is SUBMITTED, the employee gets false and a manager true. The two are told
  // apart by object identity, so the caller must pass the same object twice for someone's own
  // timesheet.
  const { status } = stateOf(person, day);
  const isKept = periodsOf(person).some(({ start }) => start === payPeriodOf(day).start);
  return isKept && isEmployed(person, day) && status !== 'APPROVED' && (user !== person || status !== 'SUBMITTED');
}

/**
 * Manual punches count at once. For clock punches without a limit, the id is compared with itself,
 * so they count too. With a limit of 43, punch 42 counts and punch 44 doesn't.
 */
export const isProcessed = (person: Person, { id, day, source }: Punch) =>
  source === 'manual' || id <= (stateOf(person, day).processedUpTo ?? id);

export function laborMapOf(company: Company, person: Person, punch: Punch) {
  // The key is the punch object and not its id, so a changed punch keeps its work order only if
  // the same object is changed.
  const workOrder = vaqRecordsOf(person).workOrders.get(punch);
  return { ...vaqLaborMetricMap(company, punch.labor), ...(workOrder && { WORKORDER: workOrder }) };
}

/**
 * Generated entries come before the stored ones, a holiday first and then an absence. They are
 * built again on each call, but their id consists of the code and the day, so it stays the same
 * and notes can refer to it.
 */
export function editsOn(company: Company, person: Person, day: Day): Omit<Api.VaqTimeEdit, 'notes'>[] {
  const generated = (code: string, duration: number) => ({
    id: `${code}-${day}`,
    timeEditType: 'DURATION_EDIT' as const,
    ...codeOf(code),
    ...bookedLabor(vaqLaborMetricMap(company, homeLabor(person))),
    duration,
    systemGenerated: true,
  });
  // The filter makes a new array, so adding generated entries at its front doesn't touch the
  // stored ones. The entries in it are still the stored objects.
  const edits: Omit<Api.VaqTimeEdit, 'notes'>[] = vaqRecordsOf(person).edits.filter(edit => edit.day === day);
  // Outside the employment there is no absence or holiday pay, but entries that were stored stay
  // visible.
  if (!isEmployed(person, day)) return edits;
  const absence = timeOffOf(person).absenceOn(day);
  if (absence) edits.unshift(generated(absence.planCode, absence.hours * 60));
  const holiday = holidayOn(day);
  // New hires get no holiday entry. If the holiday isn't on a workday, others get one with 0
  // minutes, which shows the unmet rule but is left out of the booked time.
  if (holiday && !person.isNewHire) {
    const eligible = weekday(day) <= 5;
    const rules = [
      { nameKey: 'vaq.ta.domain.holiday.rule.employed', met: true },
      { nameKey: 'vaq.ta.domain.holiday.rule.workday', met: eligible },
    ];
    edits.unshift({
      ...generated('HOL', eligible ? dailyHoursOn(person, day) * 60 : 0),
      holiday: { name: holiday.name, eligible, rules },
    });
  }
  return edits;
}

/**
 * Tells whether the time after this punch is work. After a meal-start or an out it isn't.
 */
const isAtWork = ({ kind }: Punch) => kind === 'in' || kind === 'meal-end' || kind === 'transfer';

/** Pairs of consecutive punches, without breaks. */
function pairsOn(person: Person, day: Day): [from: Punch | undefined, to: Punch | undefined][] {
  // Break punches are dropped before pairing, so a break doesn't interrupt the worked time around
  // it. Unprocessed clock punches are dropped as well, which can leave a pair open.
  const punches = workingTimeOf(person)
    .punchesOn(day)
    .filter(punch => !punch.kind.startsWith('break') && isProcessed(person, punch));
  // Each punch appears once as the second and once as the first of a pair. An in and an out give
  // three pairs: nothing and in, in and out, out and nothing. The outer pairs let gapBetween find
  // a missing start or end. A day without punches has no pairs and so no gaps.
  return punches.length ? [undefined, ...punches].map((from, index) => [from, punches.at(index)]) : [];
}

/** The type of error if the second punch can't follow the first. */
function gapBetween(from?: Punch, to?: Punch): string | undefined {
  // At the start of a day or after an out, only an in may follow. Nothing at all is fine too.
  if (!from || from.kind === 'out') return to && to.kind !== 'in' ? 'MISSING_IN' : undefined;
  // Someone whose last punch is less than 16 hours old may still be at work or at a meal. This has
  // to come before the checks below, which take a missing second punch for an error.
  if (!to && minutesBetween(from.at, new Date()) < LONGEST_SHIFT) return undefined;
  if (from.kind === 'meal-start') return to?.kind === 'meal-end' ? undefined : 'MISSING_MEAL_END';
  if (to?.kind === 'meal-end') return 'MISSING_MEAL_START';
  // Here the person is at work. A second in means that the out before it is missing, while a
  // transfer, a meal-start or an out may follow.
  return !to || to.kind === 'in' ? 'MISSING_OUT' : undefined;
}

/**
 * Issues have no id, so the day, the type and the times identify them. If a punch or shift moves,
 * the key changes, and a resolved issue can come up again in its new form.
 */
export const issueKey = (day: Day, { type, startTime, endTime }: Api.VaqIssueRecord) =>
  [day, type, startTime, endTime].join();

export function issuesOn(company: Company, person: Person, day: Day): Api.VaqIssueRecord[] {
  const issue = (type: string, error: boolean, start?: Date, end?: Date, duration?: number): Api.VaqIssueRecord => ({
    type,
    error,
    startTime: start?.toISOString(),
    endTime: end?.toISOString(),
    timeZone: COMPANY_ZONE,
    duration,
  });
  const pairs = pairsOn(person, day);
  const issues = pairs.flatMap(([from, to]) => {
    const type = gapBetween(from, to);
    if (!type) return [];
    // For a missing start only the later punch is known, and for a missing end only the earlier
    // one. The assertions hold because gapBetween returns the first two types only with a second
    // punch and the others only with a first.
    return ['MISSING_IN', 'MISSING_MEAL_START'].includes(type)
      ? issue(type, true, undefined, to!.at)
      : issue(type, true, from!.at);
  });
  const shift = workingTimeOf(person).shiftsOn(day).at(0);
  // The day alone isn't enough: yesterday's shift from 22:00 to 06:00 is still running early this
  // morning.
  if (shift && day < today() && shift.end < new Date()) {
    // The first pair has the first punch in second place, and the last pair has the last punch in
    // first place.
    const [first, last] = [pairs.at(0)?.[1], pairs.at(-1)?.[0]];
    // These are exceptions and not errors, so they don't keep a timesheet from being submitted.
    // With a shift from 09:00, an in at 09:25 gives LATE_IN with 25 minutes.
    const missed = (type: string, from: Date, to: Date) =>
      minutesBetween(from, to) > GRACE_MINUTES && issues.push(issue(type, false, from, to, minutesBetween(from, to)));
    if (first?.kind === 'in') missed('LATE_IN', shift.start, first.at);
    if (last?.kind === 'out') missed('EARLY_OUT', last.at, shift.end);
    // An absence, a holiday or an entry with minutes excuses the day. Mileage has no duration and
    // doesn't, nor does a holiday with 0 minutes.
    if (!first && !editsOn(company, person, day).some(({ duration }) => duration))
      issues.push(issue('ABSENT', false, shift.start, shift.end, paidMinutesOf(shift)));
  }
  return issues.filter(issue => !vaqRecordsOf(person).resolvedIssues.has(issueKey(day, issue)));
}

function bookedOn(company: Company, person: Person, day: Day): Api.VaqWorkDetail[] {
  // Each pair is booked on the labor of its first punch. With an in at 08:00, a transfer at 10:00
  // and an out at 12:00, each of the two labors gets 120 minutes. A meal drops out because its
  // pair begins with meal-start, and a pair with an error counts for nothing.
  const worked = pairsOn(person, day).flatMap(([from, to]) =>
    from && to && isAtWork(from) && !gapBetween(from, to)
      ? {
          ...codeOf('WRK'),
          ...bookedLabor(laborMapOf(company, person, from)),
          startTime: from.at.toISOString(),
          endTime: to.at.toISOString(),
          duration: minutesBetween(from.at, to.at),
        }
      : [],
  );
  return [...worked, ...editsOn(company, person, day).filter(edit => edit.duration || edit.currency || edit.numeric)];
}

/** For hourly employees, regular hours above 40 a week become overtime. */
export function detailsByDay(
  company: Company,
  person: Person,
  { start, end }: PayPeriod,
): Map<Day, Api.VaqWorkDetail[]> {
  // The regular minutes left in the week, shared by the days below, which therefore have to be
  // handled in date order. It starts at 0, so the period must begin on the first day of a week;
  // otherwise its first days would be all overtime.
  let left = 0;
  const withOvertime = (detail: Api.VaqWorkDetail): Api.VaqWorkDetail[] => {
    const { duration = 0, startTime } = detail;
    if (detail.payType !== PAY_TYPES.REG || person.payBasis !== 'hourly') return [detail];
    // With 60 minutes left, 480 minutes from 08:00 become 60 regular until 09:00 and 420 overtime
    // from there. A negative correction of regular time passes whole and gives its minutes back to
    // the week.
    const regular = Math.min(duration, left);
    left -= regular;
    if (regular === duration) return [detail];
    // An entry that has only a duration has no time to cut at, so its two parts differ in minutes
    // and pay type alone.
    const cut = startTime && new Date(Date.parse(startTime) + regular * 60_000).toISOString();
    const overtime = { ...detail, payType: PAY_TYPES.OT, duration: duration - regular, startTime: cut };
    return regular ? [{ ...detail, duration: regular, endTime: cut }, overtime] : [overtime];
  };
  return new Map(
    daysFrom(start, end).map(day => {
      // Unused regular minutes don't carry over into the next week.
      if (day === startOfWeek(day)) left = WEEKLY_REGULAR;
      return [day, bookedOn(company, person, day).flatMap(withOvertime)];
    }),
  );
}

/**
 * Entries without a duration, such as mileage, add nothing.
 */
export const minutesOf = (details: Api.VaqWorkDetail[]) => details.reduce((sum, { duration = 0 }) => sum + duration, 0);

export function daysOf(company: Company, user: Person, person: Person, period: PayPeriod): Api.VaqDayRecord[] {
  // One map holds the notes of days, entries and punches, each under its own id or date.
  const notesOn = (id: string) => vaqRecordsOf(person).notes.get(id) ?? [];
  const time = workingTimeOf(person);
  const punchOf = (punch: Punch): Api.VaqTimesheetPunch => {
    const shown = vaqPunch(company, punch);
    // A transfer shows the labor it changes to, including the work order. For other punches the
    // field stays undefined.
    const lmMap = punch.kind === 'transfer' ? laborMapOf(company, person, punch) : undefined;
    return { ...shown, time: shown.timestamp, lmMap, notes: notesOn(shown.id) };
  };
  return [...detailsByDay(company, person, period)].map(([day, details]) => ({
    date: day,
    type: 'TIME_CLOCK',
    timeZone: COMPANY_ZONE,
    notes: notesOn(day),
    details,
    canEdit: mayChange(user, person, day),
    canEditPunches: mayChange(user, person, day) && day <= today(),
    parts: [
      {
        edits: editsOn(company, person, day).map(edit => ({ ...edit, notes: notesOn(edit.id) })),
        punches: time.punchesOn(day).map(punchOf),
        scheduleStartTime: time.shiftsOn(day).at(0)?.start.toISOString(),
        scheduleEndTime: time.shiftsOn(day).at(0)?.end.toISOString(),
        issues: issuesOn(company, person, day),
      },
    ],
  }));
}

/** Travel after midnight, travel by its hours (the form asks for times today), and a correction by payroll. */
function makeUpEntries(day: Day): StoredEdit[] {
  // The times lie on the next calendar day although the entry belongs to the given one. From 01:00
  // to 02:30 makes 90 minutes.
  const [start, end] = ['01:00', '02:30'].map(time => instantOf(addDays(day, 1), time));
  const entry = (code: string, duration: number) => ({ id: String(nextId()), day, ...codeOf(code), duration });
  return [
    {
      ...entry('TRV', minutesBetween(start, end)),
      timeEditType: 'HOURLY_TIME_EDIT',
      startTime: start.toISOString(),
      endTime: end.toISOString(),
    },
    { ...entry('TRV', 45), timeEditType: 'DURATION_EDIT' },
    { ...entry('TRN', -30), timeEditType: 'DURATION_EDIT' },
  ];
}

/**
 * Adds errors for an employee to correct: a forgotten clock-out, and a late day before it. Also adds mileage to copy.
 */
export function makeUpTimesheet(company: Company, person: Person): void {
  const time = workingTimeOf(person);
  const records = vaqRecordsOf(person);
  // The latest two of these workdays with punches, the later one first. With fewer than two, late
  // is undefined and nothing is changed.
  const [forgotten, late] = [-2, -3, -4, -5, -6]
    .map(back => addWorkdays(today(), back))
    .filter(day => time.punchesOn(day).length);
  if (!late) return;
  time.punches.splice(time.punches.indexOf(time.punchesOn(forgotten).at(-1)!), 1);
  // All punches move by 25 minutes, more than the grace of 10, so the worked minutes stay the same
  // while the start and end shift against the schedule.
  for (const punch of time.punchesOn(late)) punch.at = new Date(+punch.at + 25 * 60_000);
  // Either day can be in a period that would start as submitted or approved, where the employee
  // couldn't correct anything. If both are in one period, it is just set twice.
  for (const day of [forgotten, late]) records.periods.set(payPeriodOf(day).start, { status: 'NOT_SUBMITTED' });
  const labor = bookedLabor(vaqLaborMetricMap(company, homeLabor(person)));
  if (person.account) records.edits.push(...makeUpEntries(late).map(edit => ({ ...edit, ...labor })));
  // One entry for each period that has ended, on its second day. It has a quantity and no
  // duration, so it doesn't change the hours.
  for (const { start } of periodsOf(person).filter(({ end }) => end < today())) {
    records.edits.push({
      id: String(nextId()),
      day: addDays(start, 1),
      timeEditType: 'NUMERIC_EDIT',
      ...codeOf('MILE'),
      ...labor,
      numeric: 12.5,
    });
  }
}
