import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService } from '@frame/feature-flags';
import { createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import * as Time from '@tovira/time';
import { isoDay } from '@tovira/ui/formats/local-days';
import { filter, map, mergeMap, switchMap, take, takeUntil, withLatestFrom, type Observable } from 'rxjs';
import { ONE_WEEK, VaqScheduleDateHelper, calendarDatesOf, todayAtNoon } from '../core/schedule-dates';
import { ScheduleEffectsBase, injectStoreReads, toast, type StoreReads } from '../core/schedule-effects-base';
import { TEAM_SCHEDULE_WRITE_FAILURES } from '../core/schedule.effects';
import { VaqScheduleService } from '../core/schedule.services';
import {
  selectCurrentTeamSchedule,
  selectCurrentTeamSchedules,
  selectLinkedTeamId,
  selectScheduleTeamStartDayOfWeek,
  selectSelectedScheduleTeam,
  selectVaqTeamScheduleFilters,
} from './team-schedule.selectors';

const SELECTORS = {
  selectCurrentTeamSchedule,
  selectCurrentTeamSchedules,
  selectScheduleTeamStartDayOfWeek,
  selectSelectedScheduleTeam,
  selectCurrentSelectedSchedTeam: selectSelectedScheduleTeam,
  selectVaqTeamScheduleFilters,
  selectTeamScheduleFilters: selectVaqTeamScheduleFilters,
  selectSchedComponentCompanies: Time.selectSchedComponentCompanies,
};
type Reads = StoreReads<typeof SELECTORS> & { ffIsOn?: (flag: string) => Observable<boolean> };
type TeamWeek = Time.ScheduleTeamId & Time.ScheduleRange;

const rangeOf = ({ from, to }: Partial<Time.ScheduleRange>) => (from && to ? { from, to } : undefined);

/** A manager's team schedule: which team and week it shows, and the changes to it. */
@Injectable()
export class VaqTeamScheduleEffects extends ScheduleEffectsBase {
  private readonly read = injectStoreReads(SELECTORS);
  private readonly flags = inject(FeatureFlagsService);
  private readonly vaqScheduleDateHelper = inject(VaqScheduleDateHelper);
  private readonly vaqScheduleService = inject(VaqScheduleService);
  private readonly companyId = this.store.selectSignal(Time.selectCurrentSchedCompanyId);
  private readonly linkedTeamId = this.store.selectSignal(selectLinkedTeamId);

  readonly teamSchedulePageInit$ = createEffect(
    () =>
      ({ ffIsOn }: Reads = {}) =>
        this.actions.pipe(
          ofType(Time.TeamSchedulePageNavigated),
          withLatestFrom(ffIsOn?.('VAQ_TEAM_SCHEDULE_VIEW') ?? this.flags.isOn('VAQ_TEAM_SCHEDULE_VIEW')),
          filter(([, isOn]) => isOn),
          map(([{ payload }]) => Time.InitVaqTeamSchedule({ params: payload.params })),
        ),
  );

  /** The teams wait for a load of the companies, so each opening makes one. */
  readonly start$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.InitVaqTeamSchedule),
      mergeMap(() => [Time.VaqTeamScheduleInit(), Time.LoadVaqComponentCompanies({ sourceProduct: 'sched' })]),
    ),
  );

  readonly vaqTeamSchedInit$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.actions.pipe(
          ofType(Time.VaqTeamScheduleInit),
          switchMap(() =>
            this.actions.pipe(
              ofType(Time.VaqComponentCompaniesReady),
              switchMap(() => this.read(reads, 'selectSchedComponentCompanies')),
              filter(Boolean),
              take(1),
              takeUntil(this.signedOut$),
            ),
          ),
          withLatestFrom(this.filters(reads)),
          map(([companies, filters]) => {
            const now = Date.now();
            return Time.LoadManagedScheduleTeams({
              ...(rangeOf(filters) ?? { from: now, to: now }),
              coids: companies.map(({ coId }) => coId),
            });
          }),
        ),
  );

  readonly followLoadedTeams$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.actions.pipe(
          ofType(Time.ManagedScheduleTeamsLoaded),
          withLatestFrom(this.team(reads)),
          mergeMap(
            ([
              {
                payload: { teams, from, to },
              },
              selected,
            ]): Action[] => {
              if (selected.id) return [Time.SetTeamScheduleDateRange({ from, to })];
              if (!teams.length) return [];
              const isOfCompany = (team: Time.VaqScheduleTeam) => team.componentCompany.coId === this.companyId();
              const linked = teams.find(({ id }) => id === this.linkedTeamId());
              const { id: teamId, componentCompany } = linked ?? teams.find(isOfCompany) ?? teams[0];
              return [
                // Every request names the company, which has to be the team's.
                ...(componentCompany.coId === this.companyId()
                  ? []
                  : [Time.VaqCompanySelected({ product: 'sched', coId: componentCompany.coId })]),
                Time.SelectScheduleTeam({ teamId }),
              ];
            },
          ),
        ),
  );

  readonly followTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.SelectScheduleTeam),
      mergeMap(() => [Time.ScheduleTeamChanged(), Time.InitTeamScheduleDateRange()]),
    ),
  );

  readonly followRange$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.SetTeamScheduleDateRange),
      map(() => Time.TeamScheduleFilterChanged()),
    ),
  );

  /** A change whose answer was lost may have arrived, and must not be made twice. */
  readonly reloadAfterFailedWrite$ = createEffect(() =>
    this.actions.pipe(
      ofType(...TEAM_SCHEDULE_WRITE_FAILURES),
      map(() => Time.TeamScheduleFilterChanged()),
    ),
  );

  readonly reloadTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.RefreshTeamSchedule),
      map(() => Time.ScheduleTeamChanged()),
    ),
  );

  readonly setTeamScheduleDateRangeFilter$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.actions.pipe(
          ofType(Time.InitTeamScheduleDateRange),
          withLatestFrom(this.filters(reads), this.read(reads, 'selectScheduleTeamStartDayOfWeek')),
          mergeMap(([, filters, startDay]) => {
            if (!filters || !startDay) return [];
            const { start, end } = this.vaqScheduleDateHelper.getWeekRange(
              startDay,
              rangeOf(filters)?.from ?? todayAtNoon(),
            );
            return [Time.SetTeamScheduleDateRange({ from: start, to: end })];
          }),
        ),
  );

  readonly employeeCurrentSelectedTeamChanged$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.actions.pipe(
          ofType(Time.ScheduleTeamChanged),
          switchMap(() =>
            this.team(reads).pipe(
              map(team => team?.id),
              filter(Boolean),
              take(1),
              takeUntil(this.signedOut$),
            ),
          ),
          mergeMap(scheduleTeamId => [
            Time.LoadScheduleTeamData({ scheduleTeamId }),
            Time.LoadScheduleTeamSchedules({ scheduleTeamId }),
            Time.LoadScheduleTemplates({ scheduleTeamId }),
            Time.LoadTeamMembersForScheduleTeam({ scheduleTeamId, asOfDate: isoDay() }),
            Time.LoadScheduleTeamExtras({ scheduleTeamId }),
            Time.LoadTeamById({ teamId: scheduleTeamId }),
            Time.LoadComplianceRuleTypes(),
            Time.LoadSkills({ page: 1, pageSize: 30 }),
          ]),
        ),
  );

  readonly teamSchedFilterChanged$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.withTeamWeek(this.actions.pipe(ofType(Time.TeamScheduleFilterChanged)), reads).pipe(
          mergeMap(([, week]) => [
            Time.LoadTeamSchedules(week),
            Time.LoadTeamComplianceRules({ scheduleTeamId: week.scheduleTeamId, ...calendarDatesOf(week) }),
            Time.ResetTeamScheduleRangeData(),
            Time.LoadTeamScheduleRangeExtras(week),
          ]),
        ),
  );

  readonly handleTeamSchedulePrevWeek$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.moveWeek(Time.TeamSchedulePreviousWeek, -ONE_WEEK, reads),
  );

  readonly handleTeamScheduleNextWeek$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.moveWeek(Time.TeamScheduleNextWeek, ONE_WEEK, reads),
  );

  readonly createFromTemplate$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.ScheduleTemplateSelected),
      map(({ payload }) => Time.CreateSchedule(payload)),
    ),
  );

  readonly createSchedule$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.withTeamWeek(this.actions.pipe(ofType(Time.CreateSchedule)), reads).pipe(
          mergeMap(
            ([
              {
                payload: { templateId },
              },
              week,
            ]) =>
              this.write(
                this.vaqScheduleService.createSchedule({
                  scheduleTeam: { id: week.scheduleTeamId },
                  ...calendarDatesOf(week),
                  ...(templateId && { template: { id: templateId } }),
                }),
                created => [
                  Time.CreateScheduleSuccess({ scheduleId: created }),
                  toast('vaq.sched.mobile.page.schedule.create.successful', created.id),
                  Time.LoadTeamSchedules(week),
                  Time.LoadScheduleTeamSchedules({ scheduleTeamId: week.scheduleTeamId }),
                ],
                'Unable to create the schedule for the requested dates',
                Time.CreateScheduleFailure,
              ),
          ),
        ),
  );

  readonly copyScheduleWithoutPLS = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.withTeamWeek(this.actions.pipe(ofType(Time.CopySchedule)), reads).pipe(
          mergeMap(([{ payload }, week]) => {
            const { scheduleId, copyType } = payload;
            return this.write(
              this.vaqScheduleService.copyScheduleWithoutPLS({
                schedule: { id: scheduleId },
                ...calendarDatesOf(week),
                copyType,
              }),
              copy => [
                Time.CopyScheduleSuccess({ scheduleId: copy }),
                toast('vaq.sched.page.schedule.create.copySuccess', scheduleId),
                Time.LoadTeamSchedules(week),
                Time.LoadScheduleTeamSchedules({ scheduleTeamId: week.scheduleTeamId }),
              ],
              'Unable to copy schedule',
              Time.CopyScheduleFailure,
            );
          }),
        ),
  );

  readonly upsertShiftsWithoutPLS$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.withTeamWeek(this.actions.pipe(ofType(Time.UpsertShifts)), reads).pipe(
          mergeMap(([{ payload }, week]) =>
            this.write(
              this.vaqScheduleService.upsertShifts(payload.shiftRequest),
              () => [
                Time.UpsertShiftsSuccess(),
                toast(
                  payload.isNewShift
                    ? 'vaq.sched.page.schedule.shift.notification.create.successful'
                    : 'vaq.sched.page.schedule.shift.notification.update.successful',
                  week.scheduleTeamId,
                ),
                Time.LoadTeamSchedules(week),
              ],
              'Unable to upsert the shift',
              Time.UpsertShiftsFailure,
            ),
          ),
        ),
  );

  readonly deleteShift$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.withTeamWeek(this.actions.pipe(ofType(Time.DeleteShift)), reads).pipe(
          mergeMap(([{ payload }, week]) =>
            this.write(
              this.vaqScheduleService.deleteShift(payload.shiftId),
              () => [
                Time.DeleteShiftSuccess(),
                toast('vaq.sched.page.schedule.shift.notification.delete.successful', week.scheduleTeamId),
                Time.LoadTeamSchedules(week),
              ],
              'Unable to delete the shift',
              Time.DeleteShiftFailure,
            ),
          ),
        ),
  );

  readonly addNoteToScheduleDayWithoutPLS$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.withTeamWeek(this.actions.pipe(ofType(Time.AddNoteToScheduleDayWithoutPLS)), reads).pipe(
          mergeMap(
            ([
              {
                payload: { scheduleId, dayId, comment },
              },
              week,
            ]) =>
              this.addNote(this.vaqScheduleService.addNoteToScheduleDayWithoutPLS(scheduleId, dayId, comment), week),
          ),
        ),
  );

  readonly addNoteToScheduleDay$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.actions.pipe(
          ofType(Time.AddNoteToScheduleDay),
          withLatestFrom(this.filters(reads).pipe(map(rangeOf))),
          mergeMap(
            ([
              {
                payload: { scheduleTeam, dayId, comment },
              },
              range,
            ]) => {
              if (!range) return [];
              const { startDate, endDate } = calendarDatesOf(range);
              const note$ = this.vaqScheduleService.addNoteToScheduleDay(
                scheduleTeam,
                dayId,
                startDate,
                endDate,
                comment,
              );
              return this.addNote(note$, { scheduleTeamId: scheduleTeam.id, ...range });
            },
          ),
        ),
  );

  readonly changeScheduleStatusWithoutPLS$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.actions.pipe(
          ofType(Time.ChangeScheduleStatusWithoutPLS),
          withLatestFrom(this.read(reads, 'selectCurrentTeamSchedules'), this.filters(reads)),
          mergeMap(([{ payload }, { entities }, filters]) =>
            this.changeStatus(entities.at(0), filters, ({ id }) =>
              this.vaqScheduleService.changeScheduleStatusWithoutPLS(id, payload.postStatus),
            ),
          ),
        ),
  );

  readonly changeScheduleStatus$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.actions.pipe(
          ofType(Time.ChangeScheduleStatus),
          withLatestFrom(this.read(reads, 'selectCurrentTeamSchedule'), this.filters(reads)),
          mergeMap(([{ payload }, schedule, filters]) =>
            this.changeStatus(schedule, filters, ({ scheduleTeam, startDate, endDate }) =>
              this.vaqScheduleService.changeScheduleStatus(scheduleTeam.id, payload.postStatus, startDate, endDate),
            ),
          ),
        ),
  );

  private filters(reads: Reads) {
    return reads.selectTeamScheduleFilters?.() ?? this.read(reads, 'selectVaqTeamScheduleFilters');
  }

  private team(reads: Reads) {
    return reads.selectCurrentSelectedSchedTeam?.() ?? this.read(reads, 'selectSelectedScheduleTeam');
  }

  /** Each action with the team and week that are shown; without them it is passed over. */
  private withTeamWeek<Trigger>(actions: Observable<Trigger>, reads: Reads): Observable<[Trigger, TeamWeek]> {
    return actions.pipe(
      withLatestFrom(this.team(reads), this.filters(reads).pipe(map(rangeOf))),
      mergeMap(([action, team, range]): [Trigger, TeamWeek][] =>
        team?.id && range ? [[action, { scheduleTeamId: team.id, ...range }]] : [],
      ),
    );
  }

  private moveWeek({ type }: Action, step: number, reads: Reads) {
    return this.actions.pipe(
      ofType(type),
      withLatestFrom(this.filters(reads).pipe(map(rangeOf)), this.read(reads, 'selectSchedComponentCompanies')),
      mergeMap(([, range, companies]) => {
        if (!range || !companies) return [];
        const coids = companies.map(({ coId }) => coId);
        return [
          Time.ResetTeamSchedule(),
          Time.LoadManagedScheduleTeams({ from: range.from + step, to: range.to + step, coids }),
          Time.SetTeamScheduleFocus({ focus: 0 }),
        ];
      }),
    );
  }

  private addNote(note$: Observable<void>, week: TeamWeek) {
    return this.write(
      note$,
      () => [
        Time.AddNoteToScheduleDaySuccess(),
        toast('vaq.sched.page.request.scheduleChange.comment.successful', week.scheduleTeamId),
        Time.LoadTeamSchedules(week),
      ],
      'Unable to add note to the schedule day',
      Time.AddNoteToScheduleDayFailure,
    );
  }

  private changeStatus(
    schedule: Time.VaqSchedule | undefined,
    filters: Partial<Time.ScheduleRange>,
    send: (schedule: Time.VaqSchedule) => Observable<{ status: Time.VaqScheduleStatus }>,
  ) {
    const range = rangeOf(filters);
    if (!schedule || !range) return [];
    const scheduleTeamId = schedule.scheduleTeam.id;
    return this.write(
      send(schedule),
      statusUpdated => [
        Time.ChangeScheduleStatusSuccess({ statusUpdated }),
        toast('vaq.sched.page.schedule.status.successful', scheduleTeamId),
        Time.LoadTeamSchedules({ scheduleTeamId, ...range }),
      ],
      'Unable to change the status of the schedule',
      Time.ChangeScheduleStatusFailure,
    );
  }
}
