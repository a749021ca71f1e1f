/*
 * Registers the schedule routes on the gateway and answers them from the teams that
 * scheduleTeamsOf returns for a company. A request first passes a lookup that ties it to the
 * caller, such as visibleTeam, managedTeam or ownTeams. The team then gives its weeks and shifts,
 * and the helpers turn these into the shapes of the API. Weeks hold the shared state: status, day
 * notes and the people who acknowledged them. Routes that write check their input before they
 * touch a team or week, and a changed shift withdraws the acknowledgement of the people it
 * concerns.
 */
import {
  addDays,
  currencyOf,
  type Day,
  daysBetween,
  daysFrom,
  employeeAt,
  hourlyPay,
  isDay,
  type Person,
  startOfWeek,
  weekday,
} from '@stand-ins/records';
import type * as Api from '@tovira/time/vaq/schedule/vaq-schedule-api';
import { SCHEDULE_COMMENT_LIMIT, VaqSchedulePath as Path } from '@tovira/time/vaq/schedule/vaq-schedule-api';
import { badRequest, notFound } from '../../problem';
import type { MakeGatewayArea } from '../area';
import { homeLabor, laborChoices } from '../time/labor';
import { listOf, pageOf } from '../time/record-keeping';
import { fullNameOf, vaqChoice, vaqCompanyId, vaqPersona, vaqPersonFor } from '../time/vaq-common';
import { laborOfVaqMap, vaqLaborMetricMap } from '../time/vaq-time-clock';
import { COMPANY_ZONE, minutesBetween, paidMinutesOf } from '../time/working-time';
import { daysOf, managedTeam, managedTeams, type Route, type ScheduleCaller, visibleTeam } from './vaq-schedule-access';
import {
  allShiftsOn,
  brokenRules,
  movedShift,
  newShift,
  type Placed,
  RULES,
  type ScheduleTeam,
  scheduleTeamsOf,
  type Week,
} from './vaq-schedule-teams';

/**
 * Numbered from 1 for Monday, as freeWeek expects from weekday, to 7 for Sunday.
 */
const WEEKDAYS = [1, 2, 3, 4, 5, 6, 7];
const SKILLS = ['First aid', 'Food safety', 'Forklift licence', 'Cash handling', 'Team lead'].map((name, index) => ({
  id: `skill-${index + 1}`,
  name,
}));
const RULE_TYPES: Api.VaqComplianceRuleType[] = [
  { code: 'OVERLAP', messageKey: 'vaq.sched.page.schedule.compliance.overlap' },
  { code: 'MAX_SHIFT_HOURS', messageKey: 'vaq.sched.page.schedule.compliance.maxShiftHours' },
  { code: 'MIN_REST_HOURS', messageKey: 'vaq.sched.page.schedule.compliance.minRestHours' },
  { code: 'MAX_WEEK_HOURS', messageKey: 'vaq.sched.page.schedule.compliance.maxWeekHours' },
  { code: 'TIME_OFF', messageKey: 'vaq.sched.page.schedule.compliance.timeOff' },
];
/**
 * A client sends one of these ids back when it creates a schedule. Then shiftsOf turns the usual
 * shifts of the target week into those that team.create receives.
 */
const TEMPLATES = [
  { id: 'usual', name: 'Usual week', shiftsOf: (usual: Placed[]) => usual },
  {
    id: 'open',
    name: 'Usual shifts, all unassigned',
    // Leaving out the person is what makes a shift unassigned.
    shiftsOf: (usual: Placed[]) => usual.map(({ shift }) => ({ shift })),
  },
];

const personaOf = (person: Person): Api.VaqScheduledPersona => ({
  employee: { eeId: person.eeid, preferredName: fullNameOf(person) },
});
/**
 * scheduledDay splits this id at the underscore and reads only the first two parts, so a team id
 * must not contain an underscore itself.
 */
const dayIdOf = (team: ScheduleTeam, day: Day) => `${team.id}_${day}`;
/** Of the longest usual shift, with its meal, since the app also counts the hours from start to end. */
const shiftHoursOf = (team: ScheduleTeam) =>
  Math.max(0, ...team.usualShifts(startOfWeek()).map(({ shift }) => minutesBetween(shift.start, shift.end))) / 60;
/**
 * The Set merges the days of one week, which works as long as weekOf returns the same object for
 * each of them. Days without a schedule drop out through the empty array.
 */
const weeksIn = (team: ScheduleTeam, days: Day[]) => [...new Set(days.flatMap(day => team.weekOf(day) ?? []))];

function teamRecord(team: ScheduleTeam, user: Person): Api.VaqScheduleTeam {
  // The persona is looked up with the team's own coId, so the record carries the id that belongs
  // to the company of this team.
  const { id: personaId, componentCompany } = vaqPersona(team.company, user, team.coId);
  return { id: team.id, name: team.name, personaId, componentCompany, timeZone: COMPANY_ZONE };
}

/**
 * The end date is included: Monday plus 6 days is Sunday.
 */
function outlineOf(team: ScheduleTeam, { id, monday, status }: Week): Api.VaqScheduleOutline {
  return { id, status, scheduleTeam: { id: team.id }, startDate: monday, endDate: addDays(monday, 6) };
}

/** The manager's view, which includes the person's shifts in other teams and violated rules. */
function personaDayOf(team: ScheduleTeam, person: Person | undefined, day: Day): Api.VaqPersonaScheduleDay {
  // Without a person, these are the unassigned shifts of this team alone.
  const found = person
    ? allShiftsOn(team.company, person, [day])
    : team.shiftsOn(undefined, day).map(shift => ({ team, shift }));
  // Rules are evaluated only for shifts of the team being viewed. A shift from another team is
  // shown without violations.
  const checked = found.map(entry => ({
    ...entry,
    rules: entry.team === team ? brokenRules(team, { shift: entry.shift, person }) : [],
  }));
  // The inner `team` hides the parameter, so each shift is converted by the team it belongs to.
  // The violation id joins shift and rule, because one shift can break several rules.
  return {
    parts: checked.map(({ team, shift, rules }) => team.toVaqShift({ shift, person }, rules)),
    complianceViolations: checked.flatMap(({ shift, rules }) =>
      rules.map(({ id }) => ({ id: `${shift.id}_${id}`, complianceRule: { id } })),
    ),
  };
}

/**
 * Paid hours times the assignee's hourly pay in the team's company, so 450 paid minutes at 20 an
 * hour cost 7.5 × 20 = 150. An unassigned shift costs nothing.
 */
function costOf({ coId }: ScheduleTeam, shifts: Placed[]): number {
  const costs = shifts.map(({ shift, person }) =>
    person ? (paidMinutesOf(shift) / 60) * hourlyPay(employeeAt(person, coId)) : 0,
  );
  // Rounding to cents happens once, on the sum. Three costs of 10.004 give 30.01, whereas rounding
  // each of them first would give 30.00.
  return Math.round(costs.reduce((sum, cost) => sum + cost, 0) * 100) / 100;
}

function scheduleOf(team: ScheduleTeam, week: Week): Api.VaqSchedule {
  // Each day has one entry for each member, even without shifts, and a last entry without a
  // persona that holds the unassigned shifts.
  return {
    ...outlineOf(team, week),
    acknowledgedBy: [...week.acknowledgedBy].map(({ eeid }) => eeid),
    days: daysFrom(week.monday, addDays(week.monday, 6)).map(day => ({
      id: dayIdOf(team, day),
      date: day,
      note: week.notes.get(day),
      personaSchedules: [...team.members, undefined].map(person => ({
        persona: person && personaOf(person),
        days: [personaDayOf(team, person, day)],
      })),
    })),
  };
}

/** Ids of schedules and of their days have the same format. */
function scheduledDay(request: ScheduleCaller, id: unknown) {
  // A missing id becomes the text "undefined", which has no second part and so no day.
  const [teamId, day] = String(id).split('_');
  const team = managedTeam(request, teamId);
  // Any day of the week finds the schedule, not just its Monday. The returned day is the one from
  // the id, which notes and shifts need.
  const week = isDay(day) && team.weekOf(day);
  if (!week) throw notFound('No such schedule.');
  return { team, week, day };
}

function freeWeek(team: ScheduleTeam, range: Partial<Api.VaqDayRange> | undefined): Day {
  const days = daysOf(range);
  // Both conditions are needed: Tuesday to the next Monday also has seven days, but fails on the
  // first one.
  if (days.length !== 7 || weekday(days[0]) !== 1) throw badRequest('A schedule runs from Monday to Sunday.');
  // Creating and copying both pass through here, which keeps a team at one schedule for each week.
  if (team.weekOf(days[0])) throw badRequest('This week has a schedule already.');
  return days[0];
}

function setNote({ week, day }: { week: Week; day: Day }, comment: unknown) {
  // The body is unchecked at run time, so the type test has to come before the length is read. A
  // comment of exactly the limit passes. An empty one is refused, so a note can be replaced here
  // but not blanked.
  if (typeof comment !== 'string' || !comment || comment.length > SCHEDULE_COMMENT_LIMIT)
    throw badRequest('The comment is empty or too long.');
  week.notes.set(day, comment);
  return {};
}

function setStatus(week: Week, status: unknown) {
  if (status !== 'DRAFT' && status !== 'POSTED') throw badRequest('The status is unknown.');
  // An acknowledgement applies to the posted schedule. After a return to draft, everyone has to
  // acknowledge again once it is posted. Posting a schedule that is posted already keeps the
  // acknowledgements.
  if (status === 'DRAFT') week.acknowledgedBy.clear();
  week.status = status;
  return { status };
}

type ShiftChange = Api.VaqShiftRequest['shifts'][number];

/** A shift before the change, unless it is new, and after it. */
function changeOf(team: ScheduleTeam, day: Day, change: ShiftChange): { before?: Placed; after: Placed } {
  const { id, eeId, inCharge, note, lmMap } = change;
  const before = id ? team.find(id) : undefined;
  // An id marks a change to an existing shift. If it isn't found, the request fails instead of
  // quietly adding the shift as a new one.
  if (id && !before) throw badRequest('This shift has been deleted.');
  const person = team.members.find(({ eeid }) => eeid === eeId);
  // No eeId means an unassigned shift, while an unknown one is an error and must not end up as
  // unassigned.
  if (eeId && !person) throw badRequest('The assignee is not in this team.');
  const [start, end] = [new Date(change.startTime), new Date(change.endTime)];
  const minutes = minutesBetween(start, end);
  // Written as a negation so that NaN, the result of calculating with an unreadable date, is
  // refused too. A shift from 22:00 to 06:00 on the next day has 480 minutes and passes, as does
  // one of exactly 1440.
  if (!(minutes > 0 && minutes <= 24 * 60)) throw badRequest('A shift ends after it starts, and within 24 hours.');
  // What the manager leaves open is as in the assignee's job.
  const usual = homeLabor(person ?? team.manager);
  // Later entries win, so what the manager sent replaces the usual metrics. An unassigned shift
  // starts from the labor of the team's manager.
  const given = { ...vaqLaborMetricMap(team.company, usual), ...lmMap } as Record<string, never>;
  // Spread over `usual` once more, so that any field that laborOfVaqMap doesn't return keeps its
  // usual value.
  const labor = { ...usual, ...laborOfVaqMap(team.company, given) };
  // The order of the spreads matters: the former id has to replace the one from newShift, so that
  // a changed shift stays the same shift for clients. A null note is stored as undefined.
  const shift = {
    ...newShift(day, start, end, labor),
    ...(before && { id: before.shift.id }),
    inCharge: !!inCharge,
    note: note ?? undefined,
  };
  return { before, after: { shift, person } };
}

/**
 * Membership is tested by object identity, so `person` has to be the very object from the records
 * and not a copy.
 */
const ownTeams = (request: ScheduleCaller, person: Person) =>
  scheduleTeamsOf(request.company).filter(
    ({ members, coId }) => members.includes(person) && coId === vaqCompanyId(request),
  );

/** The vaq schedules, for employees and their managers. */
export const vaqSchedulesArea: MakeGatewayArea = () => ({
  routes(gateway) {
    gateway.get<Route>(Path.myTeams, request => {
      vaqCompanyId(request);
      daysOf(request.query);
      const personaIds = listOf(request.query['personaIds']);
      // The filter by persona comes last because teamRecord is what finds the persona id for each
      // team.
      return scheduleTeamsOf(request.company)
        .filter(({ members }) => members.includes(request.user))
        .map(team => teamRecord(team, request.user))
        .filter(({ personaId }) => personaIds.includes(personaId));
    });

    gateway.get<Route>(Path.managedTeams, request => {
      daysOf(request.query);
      const coids = listOf(request.query['coids']);
      return managedTeams(request)
        .filter(({ coId }) => coids.includes(coId))
        .map(team => teamRecord(team, request.user));
    });

    gateway.get<Route>(Path.team, request => teamRecord(visibleTeam(request, request.params['teamId']), request.user));

    gateway.get<Route>(Path.configuration, (request): Api.VaqScheduleTeamConfig => {
      const team = visibleTeam(request, request.params['teamId']);
      // Needed people times this value gives the target hours of a weekday: 3 people and a longest
      // usual shift of 8.5 hours make 25.5. A team without usual shifts gets 0.
      const shiftHours = shiftHoursOf(team);
      return {
        name: team.name,
        managerApprovalRequiredForShiftSwapEnabled: !team.saturdayHours,
        scheduleExists: team.weeks.size > 0,
        shiftSwappingEnabled: team.members.length > 1,
        employeeGiveawayShiftToUnassignedEnabled: true,
        coverageRequirements: WEEKDAYS.map(dayOfTheWeek => ({ dayOfTheWeek, required: team.required(dayOfTheWeek) })),
        targetHours: WEEKDAYS.map(dayOfTheWeek => ({
          dayOfTheWeek,
          hours: team.required(dayOfTheWeek) * shiftHours,
        })),
      };
    });

    gateway.get<Route>(Path.laborMetrics, (request): Api.VaqScheduleLaborMetric[] => {
      // Called for its access check alone, since the choices depend on the company and not on the
      // team.
      visibleTeam(request, request.params['teamId']);
      return (['job', 'location', 'project'] as const).map(kind => {
        const code = kind.toUpperCase();
        // The store is about to close, but has its Saturday shifts until then.
        const offered = laborChoices(request.company, kind).filter(choice => choice.code !== 'DOWNTOWN_STORE');
        // The prefix keeps ids apart between kinds, as a job and a location may share an id. It
        // has to follow the spread to replace the id from vaqChoice.
        return {
          setting: { available: true, required: false, laborMetric: { code } },
          choices: offered.map(choice => ({
            ...vaqChoice(choice),
            id: `${code}-${choice.id}`,
          })),
        };
      });
    });

    gateway.get<Route>(Path.members, (request): Api.VaqScheduleTeamMember[] => {
      const team = managedTeam(request, request.params['teamId']);
      if (!isDay(request.query['asOfDate'])) throw badRequest('The date is missing.');
      const { asOfDate } = request.query;
      // Both ends count, so someone hired or leaving on the date itself is present. The default
      // lets people without a termination date pass the second comparison.
      const present = team.members.filter(
        ({ hiredOn, terminatedOn = asOfDate }) => hiredOn <= asOfDate && terminatedOn >= asOfDate,
      );
      return present.map(person => {
        // The skills are derived from the employee number, so they are the same on each request.
        // Number 1001 leaves a remainder of 2, so the indexes 1 and 4 match: food safety and team
        // lead.
        const skills = person.isNewHire ? [] : SKILLS.filter((_, index) => (Number(person.eeid) + index) % 3 === 0);
        return { preferredName: fullNameOf(person), persona: personaOf(person), skillIds: skills.map(({ id }) => id) };
      });
    });

    gateway.get<Route>(Path.scheduleList, request => {
      const team = managedTeam(request, request.params['teamId']);
      // Newest first. Comparing the days as text works because their written form sorts by date.
      return [...team.weeks.values()]
        .map(week => outlineOf(team, week))
        .sort((one, other) => other.startDate.localeCompare(one.startDate));
    });

    gateway.get<Route>(Path.teamSchedules, request => {
      const team = managedTeam(request, request.params['teamId']);
      // The schedules are complete weeks, even where the range covers only part of one. Thursday
      // to the next Tuesday can give two.
      return weeksIn(team, daysOf(request.query)).map(week => scheduleOf(team, week));
    });

    // The budget is the cost of a regular week plus 10 %.
    gateway.get<Route>(Path.cost, (request): Api.VaqScheduleCost => {
      const team = managedTeam(request, request.params['teamId']);
      // usualShifts is asked for a whole week by its Monday, so the result has to be narrowed to
      // the one day.
      const usualOn = (day: Day) => team.usualShifts(startOfWeek(day)).filter(({ shift }) => shift.day === day);
      // The cost keeps its cents, while the budget is a whole amount: a usual day of 1234.50 gives
      // 1357.95 and so 1358.
      return {
        currencyCode: currencyOf(request.company),
        days: daysOf(request.query).map(date => ({
          date,
          cost: costOf(team, team.placedOn(date)),
          budget: Math.round(costOf(team, usualOn(date)) * 1.1),
        })),
      };
    });

    gateway.get<Route>(Path.coworkers, (request): Api.VaqCoworkerDay[] => {
      const team = visibleTeam(request, request.params['teamId']);
      // Coworkers are listed in any case, but their shifts appear only when the week is posted.
      // Notes are blanked in a copy, so the stored shift keeps its own.
      return daysOf(request.query).map(date => ({
        date,
        coworkers: team.members
          .filter(person => person !== request.user)
          .map(person => ({
            personaDetails: personaOf(person),
            shifts:
              team.weekOf(date)?.status === 'POSTED'
                ? team
                    .shiftsOn(person, date)
                    .map(shift => team.toVaqShift({ shift: { ...shift, note: undefined }, person }))
                : [],
          })),
      }));
    });

    gateway.get<Route>(Path.employeeSchedule, (request): Api.VaqEmployeeSchedule => {
      const person = vaqPersonFor(request, request.params['personaId']);
      // allShiftsOn also finds shifts in teams outside the current company, which is why the parts
      // below are filtered by these teams.
      const [teams, days] = [ownTeams(request, person), daysOf(request.query)];
      // Someone is asked to acknowledge a posted week only if they have a shift on one of the
      // requested days.
      return {
        days: days.map(date => ({
          id: `${person.eeid}_${date}`,
          date,
          parts: allShiftsOn(request.company, person, [date]).flatMap(({ team, shift }) =>
            teams.includes(team) ? [team.toVaqShift({ shift, person })] : [],
          ),
        })),
        schedules: teams.flatMap(team =>
          weeksIn(team, days).map(week => ({
            ...outlineOf(team, week),
            awaitsAcknowledgement:
              week.status === 'POSTED' &&
              !week.acknowledgedBy.has(person) &&
              days.some(day => team.shiftsOn(person, day).length),
          })),
        ),
      };
    });

    gateway.get<Route>(Path.personaData, (request): Api.VaqSchedulePersonaData => {
      vaqPersonFor(request, request.params['personaId']);
      return { teamManagerships: managedTeams(request).map(({ id }) => ({ scheduleTeam: { id } })) };
    });

    gateway.post<Route<Api.VaqDayRange>>(Path.acknowledgements, request => {
      const days = daysOf(request.body);
      // Each posted week that the range touches is acknowledged as a whole. Drafts are passed
      // over, and the request fails only if no posted week remains.
      const posted = ownTeams(request, request.user)
        .flatMap(team => weeksIn(team, days))
        .filter(({ status }) => status === 'POSTED');
      if (!posted.length) throw badRequest('This schedule is not posted.');
      for (const week of posted) week.acknowledgedBy.add(request.user);
      return {};
    });

    gateway.post<Route<Api.VaqCreateSchedule>>(Path.schedules, request => {
      const { scheduleTeam, template } = request.body ?? {};
      const team = managedTeam(request, scheduleTeam?.id);
      const monday = freeWeek(team, request.body);
      const chosen = TEMPLATES.find(({ id }) => id === template?.id);
      // Leaving out the template is allowed and gives a schedule without shifts. Only an unknown
      // template id is an error.
      if (template && !chosen) throw notFound('No such template.');
      return outlineOf(team, team.create(monday, chosen?.shiftsOf(team.usualShifts(monday)) ?? []));
    });

    gateway.post<Route<Api.VaqCopySchedule>>(Path.copies, request => {
      const { schedule, copyType } = request.body ?? {};
      const { team, week } = scheduledDay(request, schedule?.id);
      const monday = freeWeek(team, request.body);
      if (copyType !== 'SHIFTS_AND_ASSIGNEES' && copyType !== 'SHIFTS_ONLY')
        throw badRequest('The copy type is unknown.');
      // Each shift moves by the distance between the two Mondays, so it keeps its weekday: with 14
      // days between them, a Wednesday shift lands on the Wednesday two weeks later. Day notes are
      // not passed on.
      const shifts = daysFrom(week.monday, addDays(week.monday, 6))
        .flatMap(day => team.placedOn(day))
        .map(({ shift, person }) => ({
          shift: movedShift(shift, addDays(shift.day, daysBetween(week.monday, monday))),
          person: copyType === 'SHIFTS_ONLY' ? undefined : person,
        }));
      return outlineOf(team, team.create(monday, shifts));
    });

    gateway.post<Route<Api.VaqShiftRequest>>(Path.shifts, request => {
      const { team, week, day } = scheduledDay(request, request.body?.scheduleDayId);
      // All changes are worked out before the first is stored, so one bad entry refuses the
      // request and leaves no half-saved list.
      const changes = (request.body?.shifts ?? []).map(change => changeOf(team, day, change));
      if (!changes.length) throw badRequest('There is no shift to save.');
      for (const { before, after } of changes) {
        // The new version has the same id, so the old one has to go first or the team would hold
        // both.
        if (before) team.remove(before);
        team.place(after);
        // A shift that passes from one person to another changes the week for both, so both have
        // to acknowledge it again. Other people's acknowledgements stay.
        for (const person of [before?.person, after.person]) if (person) week.acknowledgedBy.delete(person);
      }
      return {};
    });

    gateway.delete<Route>(Path.shift, request => {
      // The request names no team, so the caller's managed teams are searched in turn. A shift in
      // a team that the caller doesn't manage gets the same answer as one that doesn't exist.
      for (const team of managedTeams(request)) {
        const placed = team.find(request.params['shiftId']);
        if (!placed) continue;
        team.remove(placed);
        if (placed.person) team.weekOf(placed.shift.day)?.acknowledgedBy.delete(placed.person);
        return {};
      }
      throw notFound('No such shift.');
    });

    // One handler serves both paths because the day id already contains the team.
    for (const path of [Path.dayNote, Path.teamDayNote]) {
      gateway.put<Route<{ comment: string }>>(path, request =>
        setNote(scheduledDay(request, request.params['dayId']), request.body?.comment),
      );
    }

    gateway.put<Route<{ postStatus: string }>>(Path.status, request =>
      setStatus(scheduledDay(request, request.params['scheduleId']).week, request.body?.postStatus),
    );

    // This path names a team and a range instead of a schedule, so the id is put together from the
    // range's first day. Only the week of that day changes, however long the range is.
    gateway.put<Route<Api.VaqDayRange & { postStatus: string }>>(Path.teamStatus, request =>
      setStatus(
        scheduledDay(request, `${request.params['teamId']}_${daysOf(request.body)[0]}`).week,
        request.body?.postStatus,
      ),
    );

    gateway.get<Route>(Path.templates, (request): Api.VaqScheduleTemplate[] => {
      managedTeam(request, request.query['scheduleTeamId']);
      // Only id and name are sent, as shiftsOf is a function for use on the server.
      return TEMPLATES.map(({ id, name }) => ({ id, name }));
    });

    gateway.get<Route>(Path.complianceRules, request => {
      managedTeam(request, request.query['scheduleTeamId']);
      daysOf(request.query);
      return Object.values(RULES);
    });

    gateway.get(Path.complianceRuleTypes, request => vaqCompanyId(request) && RULE_TYPES);

    gateway.get<Route>(Path.skills, request => {
      vaqCompanyId(request);
      // A missing or unreadable page number becomes NaN, and NaN and 0 both fall back to page 1.
      return pageOf(SKILLS, Number(request.query['page']) || 1, request.query['per_page']).items;
    });
  },
});
