/*
 * Derives what the schedule pages show from the raw days, team, rules and requirements in the
 * store. Small helpers flatten a day into shifts that keep their persona and persona day, and the
 * selectors filter, count or sum those. `selectWeek` bundles the inputs into one memoized object,
 * and `withProps` uses the identity of that object to decide whether a cached result still holds.
 * Most figures count the selected team's shifts, while the compliance selectors look at the shifts
 * of all teams.
 */
import { createSelector } from '@ngrx/store';
import type {
  VaqComplianceErrorType,
  VaqComplianceRule,
  VaqEmployee,
  VaqPersonaScheduleDay,
  VaqScheduleDay,
  VaqScheduledPersona,
  VaqShift,
} from '@tovira/time/vaq';
import { isoWeekdayOf, minutesOf } from '../core/schedule-dates';
import {
  selectCoverageRequirements,
  selectSelectedScheduleTeam,
  selectTeamComplianceRules,
  selectTeamConfig,
  selectTeamScheduleCost,
  selectTeamScheduleDays,
  selectTeamTimeZone,
} from './team-schedule.selectors';

/**
 * A shift without `employee` is unassigned; `name` then holds a fixed English word, so check
 * `employee` and not the name.
 */
export interface ShiftDisplay extends Pick<VaqShift, 'id' | 'startTime' | 'endTime' | 'inCharge' | 'lmMap'> {
  date: string;
  name: string;
  lastPersonaScheduleDay?: string;
  employee?: VaqEmployee;
  note?: string;
}

interface UnscheduledEmployee {
  preferredName: string;
  eeid: string;
}

/**
 * Keeps the persona day beside the shift, because `violationsOf` needs it to resolve the shift's
 * violations. No persona means that nobody is assigned.
 */
interface PlacedShift {
  shift: VaqShift;
  persona?: VaqScheduledPersona;
  personaDay: VaqPersonaScheduleDay;
}

/** One day of a summary: what the schedule has, and what it should have (for the cost: at most). */
export interface DayFigure {
  date: string;
  actual: number;
  required: number;
}

const personaDaysOf = (day?: VaqScheduleDay) =>
  day?.personaSchedules.flatMap(({ persona, days }) => days.map(personaDay => ({ persona, personaDay }))) ?? [];

/** The shifts of a day, from all teams. */
export const placedShiftsOf = (day?: VaqScheduleDay): PlacedShift[] =>
  personaDaysOf(day).flatMap(place => place.personaDay.parts.map(shift => ({ ...place, shift })));

/**
 * Without the check of `teamId`, an undefined team would match every shift that has no team.
 */
const teamShiftsOf = (day: VaqScheduleDay | undefined, teamId: string | undefined) =>
  placedShiftsOf(day).filter(({ shift }) => !!teamId && shift.scheduleTeam?.id === teamId);
/**
 * Counts shifts, not people: somebody with two shifts on the day counts twice.
 */
const assignedCountOf = (day: VaqScheduleDay, teamId?: string) =>
  teamShiftsOf(day, teamId).filter(({ persona }) => persona).length;
const scheduledMinutesOf = (day: VaqScheduleDay | undefined, teamId?: string) =>
  teamShiftsOf(day, teamId).reduce((sum, { shift }) => sum + minutesOf(shift), 0);

/**
 * Gives one entry per violation, not per distinct rule: two shifts that break the same rule yield
 * it twice. A violation whose rule isn't in `rules` yields nothing.
 */
const rulesOf = (
  violations: VaqPersonaScheduleDay['complianceViolations'],
  rules: VaqComplianceRule[],
  errorType: VaqComplianceErrorType,
) =>
  violations.flatMap(({ complianceRule }) =>
    rules.filter(rule => rule.id === complianceRule.id && rule.errorType === errorType),
  );
/**
 * The shift's own entries serve only for their ids; the full violation, with its rule, is in the
 * persona day. An id that isn't found there is dropped.
 */
const violationsOf = ({ shift, personaDay }: PlacedShift) =>
  shift.complianceViolations.flatMap(
    ({ id }) => personaDay.complianceViolations.find(violation => violation.id === id) ?? [],
  );

/**
 * Undefined for missing and for empty days alike. Otherwise the same object is returned until one
 * of the inputs changes, which the cache in `withProps` relies on.
 */
const selectWeek = createSelector(
  selectTeamScheduleDays,
  selectSelectedScheduleTeam,
  selectTeamTimeZone,
  selectTeamComplianceRules,
  selectCoverageRequirements,
  (days, team, timeZone, rules, requirements) =>
    days?.length
      ? { days, teamId: team.id, timeZone, rules, requirements, day: (id: string) => days.find(day => day.id === id) }
      : undefined,
);
type Week = NonNullable<ReturnType<typeof selectWeek>>;

/** Creates selectors that take props. Each caches its last result and returns `empty` if there are no days. */
function withProps<Props, Result, Empty = undefined>(project: (week: Week, props: Props) => Result, empty?: Empty) {
  // Every call makes a separate cache with room for one result. Two users with different props who
  // shared one would keep evicting each other's result.
  return () => {
    let last: { week: Week; key: string; result: Result } | undefined;
    return (state: object, props: Props): Result | Empty => {
      // Props are compared as JSON, so a new literal with the same content, such as `{ id }` on
      // each read, still hits the cache. The props must therefore be plain data.
      const [week, key] = [selectWeek(state), JSON.stringify(props)];
      if (!week) return empty as Empty;
      if (last?.week !== week || last.key !== key) last = { week, key, result: project(week, props) };
      return last.result;
    };
  };
}

export const selectScheduleDayShifts = withProps(({ day, teamId }, { id }: { id: string }) => {
  const found = day(id);
  // `found!` holds here: for a missing day `teamShiftsOf` returns an empty list and the callback
  // doesn't run.
  return teamShiftsOf(found, teamId).map(({ shift, persona }): ShiftDisplay => ({
    id: shift.id,
    date: found!.date,
    name: persona?.employee?.preferredName ?? 'Unassigned',
    startTime: shift.startTime,
    endTime: shift.endTime,
    inCharge: shift.inCharge,
    lmMap: shift.lmMap,
    lastPersonaScheduleDay: shift.lastPersonaScheduleDay?.id,
    ...(persona && { employee: persona.employee }),
    ...(shift.note && { note: shift.note }),
  }));
});

/**
 * Looks at the parts of all teams, so somebody who works for another team that day isn't listed as
 * unscheduled.
 */
export const selectUnscheduledEmployeesOfDay = withProps(({ day }, { id }: { id: string }) =>
  personaDaysOf(day(id)).flatMap(({ persona, personaDay }): UnscheduledEmployee[] =>
    persona && !personaDay.parts.length
      ? [{ preferredName: persona.employee.preferredName, eeid: persona.employee.eeId }]
      : [],
  ),
);

/**
 * Includes unassigned shifts, unlike the coverage count, and gives 0 for a day that isn't in the
 * week.
 */
export const selectScheduledMinutesOfDay = withProps(({ day, teamId }, { id }: { id: string }) =>
  scheduledMinutesOf(day(id), teamId),
);

export const selectShiftViolationRules = withProps(
  (
    { day, rules },
    { dayId, shiftId, errorType }: { dayId: string; shiftId: string; errorType: VaqComplianceErrorType },
  ) =>
    rulesOf(
      placedShiftsOf(day(dayId))
        .filter(({ shift }) => shift.id === shiftId)
        .flatMap(violationsOf),
      rules,
      errorType,
    ),
  [] as VaqComplianceRule[],
);

/** How many rules the shifts violate, without those of the days. @public */
export const countShiftViolations = withProps(
  ({ days, rules }, { errorType }: { errorType: VaqComplianceErrorType }) =>
    rulesOf(days.flatMap(placedShiftsOf).flatMap(violationsOf), rules, errorType).length,
  0,
);

/**
 * Counts the full lists of the persona days. The violations that `violationsOf` resolves come from
 * these same lists, so they are counted here too.
 */
export const countDayViolations = withProps(({ days, rules }, { errorType }: { errorType: VaqComplianceErrorType }) => {
  const violations = days.flatMap(personaDaysOf).flatMap(({ personaDay }) => personaDay.complianceViolations);
  return rulesOf(violations, rules, errorType).length;
}, 0);

/**
 * Three assigned shifts with five required give `3 / 5`. Without a requirement for that weekday
 * there is no label.
 */
export const selectDayCoverageLabel = withProps(({ day, teamId, requirements }, { id }: { id: string }) => {
  const found = day(id);
  const requirement = found && requirements?.find(({ dayOfTheWeek }) => dayOfTheWeek === isoWeekdayOf(found.date));
  return requirement && `${assignedCountOf(found, teamId)} / ${requirement.required}`;
});

/**
 * Each call creates a new selector with its own cache, so call it once per day id and keep the
 * result.
 */
export const selectScheduleDay = (dayId: string) =>
  createSelector(selectTeamScheduleDays, days => days?.find(({ id }) => id === dayId));

/** The worst compliance issue of each shift that has one, by the id of the shift. */
export const selectShiftIssues = createSelector(selectWeek, week => {
  const issues = new Map<string, VaqComplianceErrorType>();
  for (const place of week?.days.flatMap(placedShiftsOf) ?? []) {
    // The order matters: `find` stops at the first type with a match, so a shift with both kinds
    // is reported as an error.
    const worst = (['ERROR', 'WARNING'] as const).find(type => rulesOf(violationsOf(place), week!.rules, type).length);
    if (worst) issues.set(place.shift.id, worst);
  }
  return issues;
});

/**
 * Without a budget the cost is its own limit: a cost of 900 gives 900 for both figures, so the day
 * doesn't count as over budget.
 */
export const selectCostFigures = createSelector(selectTeamScheduleCost, cost =>
  cost?.days.map(({ date, cost, budget }): DayFigure => ({ date, actual: cost, required: budget ?? cost })),
);

/**
 * Not available until the requirements are loaded. A weekday without a requirement needs 0 shifts.
 */
export const selectCoverageFigures = createSelector(
  selectWeek,
  week =>
    week?.requirements &&
    week.days.map((day): DayFigure => ({
      date: day.date,
      actual: assignedCountOf(day, week.teamId),
      required: week.requirements!.find(({ dayOfTheWeek }) => dayOfTheWeek === isoWeekdayOf(day.date))?.required ?? 0,
    })),
);

export const selectTargetHoursFigures = createSelector(
  selectWeek,
  selectTeamConfig,
  (week, config) =>
    config?.targetHours &&
    week?.days.map((day): DayFigure => ({
      date: day.date,
      actual: scheduledMinutesOf(day, week.teamId) / 60,
      required: config.targetHours!.find(({ dayOfTheWeek }) => dayOfTheWeek === isoWeekdayOf(day.date))?.hours ?? 0,
    })),
);
