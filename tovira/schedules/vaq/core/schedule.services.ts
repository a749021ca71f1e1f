/*
 * Reads and writes schedules, shifts, availabilities and change requests over the API. Reads fill
 * in lists that an answer leaves out, so the code after them can loop without checks. Creations go
 * through a SecondTries, edits of a record that a form has shown through changeRecord, and changes
 * that have either happened or not through unlessDone. These helpers get the request along with a
 * read of the current state and a way to recognise the result in it. The writes that address a
 * whole team by date range are sent without such a read.
 */
import { Injectable } from '@angular/core';
import { contentsOf } from '@tovira/core/http/contents-of';
import { changeRecord, unlessDone } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import {
  VaqApiServiceBase,
  VaqScheduleChangeRequestType,
  VaqSchedulePath as Path,
  type ScheduleTeamId,
  type VaqAvailability,
  type VaqAvailabilityConfiguration,
  type VaqAvailabilityDay,
  type VaqAvailabilityRequest,
  type VaqChangeRequestList,
  type VaqChangeRequestRecord,
  type VaqComplianceRule,
  type VaqComplianceRuleType,
  type VaqCopySchedule,
  type VaqCoworkerDay,
  type VaqCreateSchedule,
  type VaqDayRange,
  type VaqEmployeeSchedule,
  type VaqMatchPersona,
  type VaqRequestDecision,
  type VaqSchedule,
  type VaqScheduleChangeRequest,
  type VaqScheduleCost,
  type VaqScheduleDay,
  type VaqScheduleLaborMetric,
  type VaqScheduleOutline,
  type VaqSchedulePersonaData,
  type VaqScheduleStatus,
  type VaqScheduleTeam,
  type VaqScheduleTeamConfig,
  type VaqScheduleTeamMember,
  type VaqScheduleTemplate,
  type VaqShift,
  type VaqShiftMatch,
  type VaqShiftRequest,
  type VaqShiftValues,
  type VaqSkill,
} from '@tovira/time/vaq';
import { map } from 'rxjs';

@Injectable({ providedIn: 'root' })
export class VaqScheduleTemplateService extends VaqApiServiceBase {
  getScheduleTemplatesForTeam(scheduleTeamId: string) {
    return this.getList<VaqScheduleTemplate>('sched', Path.templates, { query: { scheduleTeamId }, retry: false });
  }
}

@Injectable({ providedIn: 'root' })
export class VaqComplianceRuleService extends VaqApiServiceBase {
  getTeamComplianceRules(scheduleTeamId: string, startDate: string, endDate: string) {
    return this.getList<VaqComplianceRule>('sched', Path.complianceRules, {
      query: { scheduleTeamId, startDate, endDate },
      retry: false,
    });
  }

  getTeamComplianceRuleTypes() {
    return this.getList<VaqComplianceRuleType>('sched', Path.complianceRuleTypes, { retry: false });
  }
}

@Injectable({ providedIn: 'root' })
export class VaqSkillService extends VaqApiServiceBase {
  getSkills(page?: number, pageSize?: number) {
    // Because of ||, a page size of 0 becomes 30 just like a missing one: getSkills() asks for
    // page 0 with 30 entries. asOf is fixed when the method is called, not when the request is
    // subscribed to.
    const query = { page: String(page || 0), per_page: String(pageSize || 30), asOf: new Date().toISOString() };
    return this.getList<VaqSkill>('sched', Path.skills, { query, retry: false });
  }
}

@Injectable({ providedIn: 'root' })
export class VaqScheduleTeamService extends VaqApiServiceBase {
  getMyTeams(personaIds: string[], range: VaqDayRange) {
    return this.getList<VaqScheduleTeam>('sched', Path.myTeams, { query: { personaIds, ...range } });
  }

  getManagedTeams(coids: string[], range: VaqDayRange) {
    return this.getList<VaqScheduleTeam>('sched', Path.managedTeams, { query: { coids, ...range } });
  }

  getTeam(teamId: string) {
    return this.get<VaqScheduleTeam>('sched', Path.team, { params: { teamId } });
  }

  getConfiguration(teamId: string) {
    return this.get<VaqScheduleTeamConfig>('sched', Path.configuration, { params: { teamId } });
  }

  getLaborMetrics(teamId: string) {
    return this.getList<VaqScheduleLaborMetric>('sched', Path.laborMetrics, { params: { teamId } });
  }

  getMembers(teamId: string, asOfDate: string) {
    return this.getList<VaqScheduleTeamMember>('sched', Path.members, { params: { teamId }, query: { asOfDate } });
  }
}

/** A shift of a schedule, whose day it gets. */
const onDay =
  (date: string) =>
  ({ lmMap = {}, complianceViolations = [], ...shift }: VaqShift): VaqShift => ({
    date,
    lmMap,
    complianceViolations,
    ...shift,
  });

/**
 * Rebuilds the nested lists so that days, personaSchedules and parts exist even if the answer
 * omits them. Shifts take the date of the outer day, unless they carry a date of their own, which
 * wins because onDay spreads the shift last. Of a persona's inner days just the parts and
 * violations are kept.
 */
const readSchedule = ({ days = [], ...schedule }: VaqSchedule): VaqSchedule => ({
  ...schedule,
  days: days.map(({ personaSchedules = [], ...day }) => ({
    ...day,
    personaSchedules: personaSchedules.map(({ days: personaDays = [], persona }) => ({
      persona,
      days: personaDays.map(({ parts = [], complianceViolations = [] }) => ({
        parts: parts.map(onDay(day.date)),
        complianceViolations,
      })),
    })),
  })),
});

/**
 * Compares instants, not text: 2024-05-01T09:00:00Z equals 2024-05-01T11:00:00+02:00. A time that
 * can't be parsed equals nothing, not even itself, because NaN differs from NaN.
 */
const isSameTime = (one: string, other: string) => Date.parse(one) === Date.parse(other);

/** The form writes the same time with another offset than the server. */
const withComparableTimes = (shift: VaqShiftValues): VaqShiftValues => ({
  ...shift,
  startTime: new Date(shift.startTime).toISOString(),
  endTime: new Date(shift.endTime).toISOString(),
});

/** The shift as its form would send it without any changes. */
const valuesOfShift = (schedules: VaqSchedule[], shiftId: string): VaqShiftValues | undefined =>
  schedules
    .flatMap(({ days }) => days.flatMap(({ personaSchedules }) => personaSchedules))
    .flatMap(({ persona, days }) => days.flatMap(({ parts }) => parts.map(shift => ({ shift, persona }))))
    .filter(({ shift }) => shift.id === shiftId)
    .map(({ shift: { id, startTime, endTime, inCharge = false, note = null, lmMap }, persona }) => {
      // A shift without a persona is unassigned and gets null, the same reading that shiftsLike
      // uses.
      const eeId = persona?.employee.eeId ?? null;
      // A missing note and one of spaces both become null, and other notes are trimmed, so such
      // differences don't look like a change of the note.
      return withComparableTimes({ id, eeId, startTime, endTime, inCharge, note: note?.trim() || null, lmMap });
    })
    .at(0);

/** Finds existing shifts that match a new one. */
function shiftsLike(schedules: VaqSchedule[], { scheduleDayId, shifts: [sent] }: VaqShiftRequest): VaqShift[] {
  // Looks at the first shift of the request and narrows the schedules by day, employee, times, and
  // finally the in-charge flag and note. A flag missing in the answer counts as false and a
  // missing note as null, so that omitted fields still match what was sent.
  return schedules
    .flatMap(({ days }) => days.filter(({ id }) => id === scheduleDayId))
    .flatMap(({ personaSchedules }) => personaSchedules)
    .filter(({ persona }) => (persona?.employee.eeId ?? null) === sent.eeId)
    .flatMap(({ days }) => days.flatMap(({ parts }) => parts))
    .filter(shift => isSameTime(shift.startTime, sent.startTime) && isSameTime(shift.endTime, sent.endTime))
    .filter(shift => !!shift.inCharge === sent.inCharge && (shift.note ?? null) === sent.note);
}

/** A manager's schedules. */
@Injectable({ providedIn: 'root' })
export class VaqScheduleService extends VaqApiServiceBase {
  /**
   * Both helpers belong to a service that exists once per application, so they outlive the screen
   * or form that made a request.
   */
  private readonly newShifts = new SecondTries<VaqSchedule[]>();
  private readonly newSchedules = new SecondTries<VaqScheduleOutline[]>();

  /**
   * getWeek reads through here too, so shiftsLike and valuesOfShift can rely on the filled-in
   * lists.
   */
  getTeamSchedules(teamId: string, range: VaqDayRange) {
    return this.getList<VaqSchedule>('sched', Path.teamSchedules, { params: { teamId }, query: { ...range } }).pipe(
      map(schedules => schedules.map(readSchedule)),
    );
  }

  getScheduleList(teamId: string) {
    return this.getList<VaqScheduleOutline>('sched', Path.scheduleList, { params: { teamId } });
  }

  /** The server may leave out the days of a week without shifts. */
  getCost(teamId: string, range: VaqDayRange) {
    return this.get<Partial<VaqScheduleCost>>('sched', Path.cost, { params: { teamId }, query: { ...range } }).pipe(
      map((cost): VaqScheduleCost => ({ ...cost, days: cost.days ?? [] })),
    );
  }

  createSchedule(body: VaqCreateSchedule) {
    return this.makeSchedule(body.scheduleTeam.id, body, Path.schedules);
  }

  copyScheduleWithoutPLS(scheduleTeamId: string, body: VaqCopySchedule) {
    return this.makeSchedule(scheduleTeamId, body, Path.copies);
  }

  addShift(body: VaqShiftRequest, week: ScheduleTeamId & VaqDayRange) {
    // The week has to contain the day of the new shift. Otherwise shiftsLike finds no counterpart,
    // even if the shift exists.
    return this.newShifts.make(
      body,
      this.upsertShifts(body),
      schedules => shiftsLike(schedules, body),
      this.getWeek(week),
    );
  }

  /**
   * Puts the changes onto the latest shift: its assignee may have handed it over since the form opened.
   *
   * @param shown the values with which the form opened
   * @param timesOf the times of a shift, for a message
   */
  changeShift(
    { scheduleDayId, shifts: [entered] }: VaqShiftRequest,
    week: ScheduleTeamId & VaqDayRange,
    shown: VaqShiftValues,
    timesOf: (shift: VaqShiftValues) => string,
  ) {
    // Becomes undefined when the shift is no longer in that week. The entered shift needs an id,
    // so this method suits existing shifts only.
    const latest$ = this.getWeek(week).pipe(map(schedules => valuesOfShift(schedules, entered.id!)));
    // Values are compared in UTC, but the form's own text is sent where the instant is the same.
    // If 09:00+02:00 was entered and the shift to save says 07:00Z, then 09:00+02:00 goes out. A
    // time that differs from the entered one is sent as it stands in the shift.
    const timeOf = (shift: VaqShiftValues, name: 'startTime' | 'endTime') =>
      isSameTime(shift[name], entered[name]) ? entered[name] : shift[name];
    // An unassigned shift can't have anyone in charge. If the values to save have inCharge true
    // but eeId null, false is sent.
    const send = (shift: VaqShiftValues) =>
      this.upsertShifts({
        scheduleDayId,
        shifts: [
          {
            ...shift,
            startTime: timeOf(shift, 'startTime'),
            endTime: timeOf(shift, 'endTime'),
            inCharge: shift.inCharge && !!shift.eeId,
          },
        ],
      });
    // Entered and earlier values both pass through withComparableTimes, so another offset for the
    // same instant isn't taken for an edit. The start and the end share one entry because timesOf
    // describes them together.
    return changeRecord(latest$, shown, withComparableTimes(entered), send, withComparableTimes, [
      { fields: ['startTime', 'endTime'], textOf: timesOf },
      { fields: ['note'], textOf: ({ note }) => note ?? '' },
    ]);
  }

  deleteShift(shiftId: string, week: ScheduleTeamId & VaqDayRange) {
    // The shift counts as deleted if the week has schedules and none of them contains it. An
    // answer without schedules doesn't count, because the shift would be missing from it in any
    // case.
    return unlessDone(
      // Has a body because all of the product's requests have a JSON content type.
      this.send('sched', 'DELETE', Path.shift, { params: { shiftId }, body: {} }),
      this.getWeek(week).pipe(map(schedules => schedules.length > 0 && !valuesOfShift(schedules, shiftId))),
    );
  }

  /** @param shown the day with which the form opened, and its week */
  addNoteToScheduleDayWithoutPLS(
    scheduleId: string,
    dayId: string,
    comment: string,
    shown?: { day: VaqScheduleDay; week: ScheduleTeamId & VaqDayRange },
  ) {
    const send = (body: { comment: string }) =>
      this.send('sched', 'PUT', Path.dayNote, { params: { scheduleId, dayId }, body });
    // Without the day that the form showed, there is nothing to compare the current note with, so
    // the note is sent directly.
    if (!shown) return send({ comment });
    // The week may come as several schedules, so their days are joined before the search by id.
    const days$ = this.getWeek(shown.week).pipe(map(schedules => schedules.flatMap(({ days }) => days)));
    // A day without a note reads as an empty text, which makes it equal to an empty comment from
    // the form.
    const noteOf = ({ note = '' }: VaqScheduleDay) => note;
    // The day calls the text note and the request calls it comment. The fifth argument translates
    // the day into the request's form so that the two can be compared.
    return changeRecord(
      days$.pipe(map(days => days.find(({ id }) => id === dayId))),
      shown.day,
      { comment },
      send,
      day => ({ comment: noteOf(day) }),
      [{ fields: ['comment'], textOf: noteOf }],
    );
  }

  /**
   * Names the day's schedule by team and date range instead of by its own id, as
   * changeScheduleStatus does for a status.
   */
  addNoteToScheduleDay(team: { id: string }, dayId: string, startDate: string, endDate: string, comment: string) {
    return this.send('sched', 'PUT', Path.teamDayNote, {
      params: { teamId: team.id, dayId },
      body: { startDate, endDate, comment },
    });
  }

  changeScheduleStatusWithoutPLS(scheduleId: string, postStatus: VaqScheduleStatus, teamId: string) {
    // The change counts as done once the team's list shows this schedule with the wanted status.
    // The team's id serves that read alone, since the request goes by the schedule's id.
    return unlessDone(
      this.send<{ status: VaqScheduleStatus }>('sched', 'PUT', Path.status, {
        params: { scheduleId },
        body: { postStatus },
      }),
      this.getScheduleList(teamId).pipe(
        map(schedules => schedules.some(({ id, status }) => id === scheduleId && status === postStatus)),
      ),
    );
  }

  changeScheduleStatus(teamId: string, postStatus: VaqScheduleStatus, startDate: string, endDate: string) {
    return this.send<{ status: VaqScheduleStatus }>('sched', 'PUT', Path.teamStatus, {
      params: { teamId },
      body: { postStatus, startDate, endDate },
    });
  }

  private getWeek({ scheduleTeamId, startDate, endDate }: ScheduleTeamId & VaqDayRange) {
    // Passes on the two dates alone, because getTeamSchedules spreads its range into the query and
    // would send the team's id there too.
    return this.getTeamSchedules(scheduleTeamId, { startDate, endDate });
  }

  /**
   * Serves new and changed shifts alike. A changed one carries its id in the body.
   */
  private upsertShifts(body: VaqShiftRequest) {
    return this.send('sched', 'POST', Path.shifts, { body });
  }

  /**
   * Creating and copying differ in the path, which is part of the first argument along with the
   * team, so equal bodies for different teams or paths stay distinct. A listed schedule is taken
   * for the result if it starts on the same date: a body that starts on 2024-05-06 matches an
   * outline with that startDate, whatever its status.
   */
  private makeSchedule(teamId: string, body: VaqDayRange, path: typeof Path.schedules | typeof Path.copies) {
    return this.newSchedules.make(
      { teamId, path, body },
      this.send<VaqScheduleOutline>('sched', 'POST', path, { body }),
      schedules => schedules.filter(({ startDate }) => startDate === body.startDate),
      this.getScheduleList(teamId),
    );
  }
}

/** The user's own schedule. */
@Injectable({ providedIn: 'root' })
export class VaqScheduleEmployeeService extends VaqApiServiceBase {
  getSchedule(personaId: string, range: VaqDayRange) {
    // The answer may be null or lack either list, and then becomes empty days and schedules. Of a
    // day, only the id, date and shifts are kept, and the shifts get the day's date.
    return this.get<Partial<VaqEmployeeSchedule> | null>('sched', Path.employeeSchedule, {
      params: { personaId },
      query: { ...range },
      mayBeEmpty: true,
    }).pipe(
      map((answer): VaqEmployeeSchedule => ({
        days: (answer?.days ?? []).map(({ id, date, parts = [] }) => ({ id, date, parts: parts.map(onDay(date)) })),
        schedules: answer?.schedules ?? [],
      })),
    );
  }

  getPersonaData(personaId: string) {
    return this.get<VaqSchedulePersonaData>('sched', Path.personaData, { params: { personaId } });
  }

  getCoworkers(teamId: string, range: VaqDayRange) {
    // A co-worker without shifts keeps an entry with an empty list, so a screen can still show
    // that person as not working.
    return this.getList<VaqCoworkerDay>('sched', Path.coworkers, { params: { teamId }, query: { ...range } }).pipe(
      map(days =>
        days.map(({ date, coworkers = [] }) => ({
          date,
          coworkers: coworkers.map(({ personaDetails, shifts = [] }) => ({
            personaDetails,
            shifts: shifts.map(onDay(date)),
          })),
        })),
      ),
    );
  }

  acknowledgeSchedule(personaId: string, week: VaqDayRange) {
    // One request covers the whole week, so it counts as done when no schedule of that week still
    // awaits acknowledgement.
    return unlessDone(
      this.send('sched', 'POST', Path.acknowledgements, { body: week }),
      this.getSchedule(personaId, week).pipe(
        map(({ schedules }) => !schedules.some(({ awaitsAcknowledgement }) => awaitsAcknowledgement)),
      ),
    );
  }
}

/**
 * Requests name the action and approvals name the resulting state: after APPROVE is sent, decide
 * looks for APPROVED. A new action needs an entry here, or decide has no status to compare with.
 */
const DECIDED_AS = { APPROVE: 'APPROVED', DENY: 'DENIED', CANCEL: 'CANCELLED' } as const;

/** Whether a request hands over the same shifts to the same co-worker. */
const isAbout = ({ receiver, changes }: VaqChangeRequestRecord, { changes: sent }: VaqScheduleChangeRequest) =>
  (receiver?.id ?? null) === sent[0].toId &&
  changes.length === sent.length &&
  changes.every(({ scheduleDayPart }, index) => scheduleDayPart.id === sent[index].scheduleDayPartId);

@Injectable({ providedIn: 'root' })
export class VaqChangeRequestService extends VaqApiServiceBase {
  private readonly newRequests = new SecondTries<VaqChangeRequestRecord[]>();

  getRequests() {
    // The changes are filled in because isAbout reads their length and items. Approvals keep their
    // contents as they came.
    return this.get<VaqChangeRequestList>('sched', Path.changeRequests).pipe(
      map(({ requests = [], approvals = [] }): VaqChangeRequestList => ({
        requests: requests.map(({ changes = [], ...request }) => ({ ...request, changes })),
        approvals,
      })),
    );
  }

  getMatches(match: VaqShiftMatch) {
    return this.getList<VaqMatchPersona>('sched', Path.matches, { query: { ...match } });
  }

  getShiftsToSwap(teamId: string, personaId: string, range: VaqDayRange) {
    return this.getList<VaqShift>('sched', Path.shiftsToSwap, { params: { teamId }, query: { personaId, ...range } });
  }

  submit(body: VaqScheduleChangeRequest, type: VaqScheduleChangeRequestType) {
    // Giving a shift to nobody in particular has an endpoint of its own, while the other types
    // share one. Both kinds are looked up through getRequests afterwards.
    const path = type === VaqScheduleChangeRequestType.GIVE_TO_UNASSIGNED ? Path.giveaways : Path.changeRequests;
    // A match needs the same receiver and the same shifts in the same order: sent shifts 4 and 7
    // don't match a request with 7 and 4. The body needs at least one change, because isAbout
    // takes the receiver from the first.
    return this.newRequests.make(
      body,
      this.send('sched', 'POST', path, { body }),
      requests => requests.filter(request => isAbout(request, body)),
      this.getRequests().pipe(map(({ requests }) => requests)),
    );
  }

  decide(requestId: string, body: VaqRequestDecision) {
    // One request can hold the approvals of several people, so the check goes by the approval's id
    // and not by the request's.
    return unlessDone(
      this.send('sched', 'POST', Path.decisions, { params: { requestId }, body }),
      this.getRequests().pipe(
        map(({ approvals }) =>
          approvals.some(({ id, status }) => id === body.approvalId && status === DECIDED_AS[body.action]),
        ),
      ),
    );
  }
}

/** All seven days, in order. A server may leave out those without time windows. */
const wholeWeek = (days: Partial<VaqAvailabilityDay>[] = []): VaqAvailabilityDay[] =>
  [1, 2, 3, 4, 5, 6, 7].map(dayOfTheWeek => ({
    week: 0,
    details: [],
    ...days.find(day => day.dayOfTheWeek === dayOfTheWeek),
    dayOfTheWeek,
  }));

/** By weekday. The windows of a day are one value, because merged ones could overlap. */
const valuesOfAvailability = ({
  name,
  validFrom = null,
  validTo = null,
  days,
}: VaqAvailability | VaqAvailabilityRequest) => ({
  name,
  validFrom,
  validTo,
  windows: { ...days.map(({ details }) => details) },
});

@Injectable({ providedIn: 'root' })
export class VaqAvailabilityService extends VaqApiServiceBase {
  private readonly newAvailabilities = new SecondTries<VaqAvailability[]>();

  /**
   * After wholeWeek the days have fixed places: index 0 is day 1 and index 6 is day 7.
   * valuesOfAvailability keys the windows by that index, so comparisons depend on this order.
   */
  getAvailabilities() {
    return this.getList<VaqAvailability>('sched', Path.availabilities).pipe(
      map(list => list.map(availability => ({ ...availability, days: wholeWeek(availability.days) }))),
    );
  }

  getConfiguration() {
    return this.get<VaqAvailabilityConfiguration>('sched', Path.availabilityConfiguration);
  }

  create(body: VaqAvailabilityRequest) {
    // Reduces the request to the fields that a stored availability shares with it, since the
    // stored one also has an id. The body's days must run from 1 to 7 as well, or equal windows
    // end up under different keys.
    const sent = contentsOf(valuesOfAvailability(body));
    return this.newAvailabilities.make(
      body,
      this.send('sched', 'POST', Path.availabilities, { body }),
      list => list.filter(availability => contentsOf(valuesOfAvailability(availability)) === sent),
      this.getAvailabilities(),
    );
  }

  /** @param shown the availability as it was when the form opened */
  update(id: string, body: VaqAvailabilityRequest, shown?: VaqAvailability) {
    // Becomes undefined when the availability is no longer in the list.
    const latest$ = this.getAvailabilities().pipe(map(list => list.find(availability => availability.id === id)));
    // The windows to save come back keyed by index and are put into the day at the same place in
    // the body: key 2 fills body.days[2], which is day 3 in a full week. The other fields of a day
    // are taken from the body.
    return changeRecord(
      latest$,
      shown,
      valuesOfAvailability(body),
      ({ windows, ...values }) =>
        this.send('sched', 'PUT', Path.availability, {
          params: { id },
          body: {
            ...values,
            days: body.days.map((day, index) => ({ ...day, details: windows[index] })),
          } satisfies VaqAvailabilityRequest,
        }),
      valuesOfAvailability,
    );
  }
}
