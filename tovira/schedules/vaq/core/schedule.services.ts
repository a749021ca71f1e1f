import { Injectable } from '@angular/core';
import { changeRecord } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import {
  VaqApiServiceBase,
  VaqScheduleChangeRequestType,
  VaqSchedulePath as Path,
  type ScheduleTeamId,
  type VaqAvailability,
  type VaqAvailabilityConfiguration,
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
  type VaqTimeWindow,
} from '@tovira/time/vaq';
import { isoDay } from '@tovira/ui/formats/local-days';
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

/** The shift as its form would send it without any changes. */
const valuesOfShift = (schedules: VaqSchedule[], shiftId: string): VaqShiftValues | undefined =>
  schedules
    .flatMap(({ days }) => days.flatMap(({ personaSchedules }) => personaSchedules))
    .flatMap(({ persona, days }) => days.flatMap(({ parts }) => parts.map(shift => ({ shift, persona }))))
    .filter(({ shift }) => shift.id === shiftId)
    .map(({ shift: { id, startTime, endTime, inCharge, note = null, lmMap }, persona }) => {
      return { id, personaId: persona?.id ?? null, startTime, endTime, inCharge, note, lmMap };
    })
    .at(0);

/** Finds existing shifts that match a new one. */
function shiftsLike(schedules: VaqSchedule[], { scheduleDayId, shifts: [sent] }: VaqShiftRequest): VaqShift[] {
  const isSame = (one: string, other: string) => Date.parse(one) === Date.parse(other);
  return schedules
    .flatMap(({ days }) => days.filter(({ id }) => id === scheduleDayId))
    .flatMap(({ personaSchedules }) => personaSchedules)
    .filter(({ persona }) => (persona?.id ?? null) === sent.personaId)
    .flatMap(({ days }) => days.flatMap(({ parts }) => parts))
    .filter(shift => isSame(shift.startTime, sent.startTime) && isSame(shift.endTime, sent.endTime));
}

/** A manager's schedules. */
@Injectable({ providedIn: 'root' })
export class VaqScheduleService extends VaqApiServiceBase {
  private readonly secondTries = new SecondTries<VaqSchedule[]>();

  getTeamSchedules(teamId: string, range: VaqDayRange) {
    return this.getList<VaqSchedule>('sched', Path.teamSchedules, { params: { teamId }, query: { ...range } });
  }

  getScheduleList(teamId: string) {
    return this.getList<VaqScheduleOutline>('sched', Path.scheduleList, { params: { teamId } });
  }

  getCost(teamId: string, range: VaqDayRange) {
    return this.get<VaqScheduleCost>('sched', Path.cost, { params: { teamId }, query: { ...range } });
  }

  createSchedule(body: VaqCreateSchedule) {
    return this.send<VaqScheduleOutline>('sched', 'POST', Path.schedules, { body });
  }

  copyScheduleWithoutPLS(body: VaqCopySchedule) {
    return this.send<VaqScheduleOutline>('sched', 'POST', Path.copies, { body });
  }

  /** Called when the form for a new shift in this week opens. */
  beginShift(teamId: string, range: VaqDayRange): void {
    this.secondTries.begin(this.getTeamSchedules(teamId, range));
  }

  addShift(body: VaqShiftRequest) {
    return this.secondTries.make(body, this.upsertShifts(body), schedules => shiftsLike(schedules, body));
  }

  /** Puts the changes onto the latest shift: its assignee may have handed it over since the form opened. */
  changeShift(
    { scheduleDayId, shifts: [entered] }: VaqShiftRequest,
    { scheduleTeamId, startDate, endDate, shift: shown }: ScheduleTeamId & VaqDayRange & { shift: VaqShiftValues },
  ) {
    const latest$ = this.getTeamSchedules(scheduleTeamId, { startDate, endDate }).pipe(
      map(schedules => valuesOfShift(schedules, entered.id!)),
    );
    return changeRecord(latest$, shown, entered, ({ inCharge, ...shift }) =>
      this.upsertShifts({ scheduleDayId, shifts: [{ ...shift, inCharge: inCharge && !!shift.personaId }] }),
    );
  }

  private upsertShifts(body: VaqShiftRequest) {
    return this.send('sched', 'POST', Path.shifts, { body });
  }

  deleteShift(shiftId: string) {
    // Has a body because all of the product's requests have a JSON content type.
    return this.send('sched', 'DELETE', Path.shift, { params: { shiftId }, body: {} });
  }

  addNoteToScheduleDayWithoutPLS(scheduleId: string, dayId: string, comment: string) {
    return this.send('sched', 'PUT', Path.dayNote, { params: { scheduleId, dayId }, body: { comment } });
  }

  addNoteToScheduleDay(team: { id: string }, dayId: string, startDate: string, endDate: string, comment: string) {
    return this.send('sched', 'PUT', Path.teamDayNote, {
      params: { teamId: team.id, dayId },
      body: { startDate, endDate, comment },
    });
  }

  changeScheduleStatusWithoutPLS(scheduleId: string, postStatus: VaqScheduleStatus) {
    return this.send<{ status: VaqScheduleStatus }>('sched', 'PUT', Path.status, {
      params: { scheduleId },
      body: { postStatus },
    });
  }

  changeScheduleStatus(teamId: string, postStatus: VaqScheduleStatus, startDate: string, endDate: string) {
    return this.send<{ status: VaqScheduleStatus }>('sched', 'PUT', Path.teamStatus, {
      params: { teamId },
      body: { postStatus, startDate, endDate },
    });
  }
}

/** The user's own schedule. */
@Injectable({ providedIn: 'root' })
export class VaqScheduleEmployeeService extends VaqApiServiceBase {
  getSchedule(personaId: string, range: VaqDayRange) {
    return this.get<VaqEmployeeSchedule>('sched', Path.employeeSchedule, {
      params: { personaId },
      query: { ...range },
    });
  }

  getPersonaData(personaId: string) {
    return this.get<VaqSchedulePersonaData>('sched', Path.personaData, { params: { personaId } });
  }

  getCoworkers(teamId: string, range: VaqDayRange) {
    return this.getList<VaqCoworkerDay>('sched', Path.coworkers, { params: { teamId }, query: { ...range } });
  }

  acknowledgeSchedule(startDate: number, endDate: number) {
    return this.send('sched', 'POST', Path.acknowledgements, {
      body: { startDate: isoDay(startDate), endDate: isoDay(endDate) },
    });
  }
}

@Injectable({ providedIn: 'root' })
export class VaqChangeRequestService extends VaqApiServiceBase {
  private readonly secondTries = new SecondTries<VaqChangeRequestRecord[]>();

  getRequests() {
    return this.get<VaqChangeRequestList>('sched', Path.changeRequests);
  }

  getMatches(match: VaqShiftMatch) {
    return this.getList<VaqMatchPersona>('sched', Path.matches, { query: { ...match } });
  }

  getShiftsToSwap(teamId: string, personaId: string, range: VaqDayRange) {
    return this.getList<VaqShift>('sched', Path.shiftsToSwap, { params: { teamId }, query: { personaId, ...range } });
  }

  /** Called when a form for a new request opens. */
  beginRequest(): void {
    this.secondTries.begin(this.getRequests().pipe(map(({ requests }) => requests)));
  }

  submit(body: VaqScheduleChangeRequest, type: VaqScheduleChangeRequestType) {
    const path = type === VaqScheduleChangeRequestType.GIVE_TO_UNASSIGNED ? Path.giveaways : Path.changeRequests;
    const [{ scheduleDayPartId }] = body.changes;
    return this.secondTries.make(body, this.send('sched', 'POST', path, { body }), requests =>
      requests.filter(({ changes }) => changes.some(({ scheduleDayPart }) => scheduleDayPart.id === scheduleDayPartId)),
    );
  }

  decide(requestId: string, body: VaqRequestDecision) {
    return this.send('sched', 'POST', Path.decisions, { params: { requestId }, body });
  }
}

/** The windows of each weekday are one text, because they count as one value: merged ones could overlap. */
const valuesOfAvailability = ({ name, validFrom, validTo, days }: VaqAvailabilityRequest) => ({
  name,
  validFrom,
  validTo,
  windows: Object.fromEntries(days.map(({ details }, index) => [index, JSON.stringify(details)])),
});

@Injectable({ providedIn: 'root' })
export class VaqAvailabilityService extends VaqApiServiceBase {
  private readonly secondTries = new SecondTries<VaqAvailability[]>();

  /** Called when the form for a new availability opens. */
  beginCreation(): void {
    this.secondTries.begin(this.getAvailabilities());
  }

  getAvailabilities() {
    return this.getList<VaqAvailability>('sched', Path.availabilities);
  }

  getConfiguration() {
    return this.get<VaqAvailabilityConfiguration>('sched', Path.availabilityConfiguration);
  }

  create(body: VaqAvailabilityRequest) {
    return this.secondTries.make(body, this.send('sched', 'POST', Path.availabilities, { body }), list =>
      list.filter(({ name, validFrom }) => name === body.name && validFrom === body.validFrom),
    );
  }

  /** @param shown the availability as it was when the form opened */
  update(id: string, body: VaqAvailabilityRequest, shown?: VaqAvailabilityRequest) {
    const latest$ = this.getAvailabilities().pipe(map(list => list.find(availability => availability.id === id)));
    return changeRecord(
      latest$.pipe(map(latest => latest && valuesOfAvailability(latest))),
      shown && valuesOfAvailability(shown),
      valuesOfAvailability(body),
      ({ windows, ...values }) =>
        this.send('sched', 'PUT', Path.availability, {
          params: { id },
          body: {
            ...values,
            days: body.days.map((day, index) => ({ ...day, details: JSON.parse(windows[index]) as VaqTimeWindow[] })),
          } satisfies VaqAvailabilityRequest,
        }),
    );
  }
}
