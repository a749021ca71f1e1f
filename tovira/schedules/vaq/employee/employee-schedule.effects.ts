import { Injectable, inject } from '@angular/core';
import { createEffect, ofType } from '@ngrx/effects';
import type { Action } from '@ngrx/store';
import * as Time from '@tovira/time';
import { combineLatest, filter, map, mergeMap, switchMap, take, takeUntil, withLatestFrom } from 'rxjs';
import { ONE_WEEK, VaqScheduleDateHelper, calendarDatesOf, todayAtNoon } from '../core/schedule-dates';
import { ScheduleEffectsBase, injectStoreReads, toast, type StoreReads } from '../core/schedule-effects-base';
import { VaqScheduleEmployeeService, VaqScheduleTeamService } from '../core/schedule.services';
import {
  selectCurrentScheduleTeam,
  selectEmployeeScheduleStartDayOfTheWeek,
  selectScheduleTeamsList,
  selectVaqEmployeeScheduleFilters,
} from './employee-schedule.selectors';

const SELECTORS = {
  selectCurrentScheduleTeam,
  selectEmployeeScheduleStartDayOfTheWeek,
  selectScheduleTeamsList,
  selectVaqEmployeeScheduleFilters,
  selectVaqPersonaEntities: Time.selectVaqPersonaEntities,
  selectCurrentSchedPersona: Time.selectCurrentSchedPersona,
  selectCurrentSchedPersonaId: Time.selectCurrentSchedPersonaId,
};
type Reads = StoreReads<typeof SELECTORS>;

const rangeOf = ({ startDate, endDate }: { startDate?: number; endDate?: number }) =>
  startDate && endDate ? { from: startDate, to: endDate } : undefined;

/** The user's own schedule: its teams, its week, and the acknowledgement. */
@Injectable()
export class VaqEmployeeScheduleEffects extends ScheduleEffectsBase {
  private readonly read = injectStoreReads(SELECTORS);
  private readonly vaqScheduleDateHelper = inject(VaqScheduleDateHelper);
  private readonly vaqScheduleEmployeeService = inject(VaqScheduleEmployeeService);
  private readonly teams = inject(VaqScheduleTeamService);
  private readonly filters = this.store.selectSignal(selectVaqEmployeeScheduleFilters);
  private readonly persona = this.store.selectSignal(Time.selectCurrentSchedPersona);

  /** The teams wait for the personas, which follow each load of the companies. */
  readonly loadCompanies$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.EmployeeScheduleInit),
      map(() => Time.LoadVaqComponentCompanies({ sourceProduct: 'sched' })),
    ),
  );

  readonly initialLoadScheduleTeams$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.actions.pipe(
          ofType(Time.EmployeeScheduleInit),
          switchMap(() =>
            this.actions.pipe(
              ofType(Time.VaqPersonasLoaded),
              switchMap(() => this.read(reads, 'selectVaqPersonaEntities')),
              map(personas => Object.keys(personas ?? {})),
              filter(personaIds => personaIds.length > 0),
              withLatestFrom(this.read(reads, 'selectVaqEmployeeScheduleFilters')),
              map(([personaIds, filters]) => {
                const now = Date.now();
                return Time.LoadScheduleTeams({ personaIds, ...(rangeOf(filters) ?? { from: now, to: now }) });
              }),
              takeUntil(this.signedOut$),
            ),
          ),
        ),
  );

  readonly setEmployeeScheduleDateRangeFilter$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.actions.pipe(
          ofType(Time.InitEmployeeScheduleDateRange),
          withLatestFrom(
            this.read(reads, 'selectVaqEmployeeScheduleFilters'),
            this.read(reads, 'selectEmployeeScheduleStartDayOfTheWeek'),
          ),
          filter(([, filters, startDay]) => !!filters && !!startDay),
          map(([, filters, startDay]) => {
            const { start, end } = this.vaqScheduleDateHelper.getWeekRange(
              startDay,
              rangeOf(filters)?.from ?? todayAtNoon(),
            );
            return Time.SetEmployeeScheduleDateRange({ from: start, to: end });
          }),
        ),
  );

  readonly initSelectedScheduleTeamId$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.actions.pipe(
          ofType(Time.ScheduleTeamsLoaded),
          switchMap(({ payload: { from, to } }) =>
            combineLatest([
              this.read(reads, 'selectScheduleTeamsList'),
              this.read(reads, 'selectCurrentScheduleTeam'),
            ]).pipe(
              filter(([teams, current]) => teams.length > 0 && !!current),
              take(1),
              withLatestFrom(
                this.read(reads, 'selectVaqEmployeeScheduleFilters'),
                this.read(reads, 'selectCurrentSchedPersonaId'),
              ),
              mergeMap(([[teams, current], { startDate, endDate }, personaId]): Action[] => {
                if (current.id) {
                  const isSame = startDate === from && endDate === to;
                  return [
                    isSame ? Time.EmployeeScheduleRangeUnchanged() : Time.SetEmployeeScheduleDateRange({ from, to }),
                  ];
                }
                const own = teams.find(team => team.personaId === personaId);
                return own ? [Time.SelectEmployeeScheduleTeam({ teamId: own.id })] : [];
              }),
              takeUntil(this.signedOut$),
            ),
          ),
        ),
  );

  readonly followTeam$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.SelectEmployeeScheduleTeam),
      mergeMap(() => [Time.EmployeeScheduleTeamChanged(), Time.InitEmployeeScheduleDateRange()]),
    ),
  );

  /** Also for the same week, which is how a second visit gets what has changed since the first. */
  readonly followRange$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.SetEmployeeScheduleDateRange, Time.EmployeeScheduleRangeUnchanged),
      map(() => Time.EmployeeScheduleFilterChanged()),
    ),
  );

  readonly startAgain$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.RefreshEmployeeScheduleWithoutRange),
      map(() => Time.EmployeeScheduleInit()),
    ),
  );

  readonly employeeCurrentSelectedTeamChanged$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.actions.pipe(
          ofType(Time.EmployeeScheduleTeamChanged),
          switchMap(() =>
            this.read(reads, 'selectCurrentScheduleTeam').pipe(
              map(team => team?.id),
              filter((id): id is string => !!id && id !== Time.ALL_SCHEDULE_TEAMS),
              take(1),
              takeUntil(this.signedOut$),
            ),
          ),
          mergeMap(scheduleTeamId => [
            Time.LoadEmployeeScheduleTeamData({ scheduleTeamId }),
            Time.LoadEmployeeScheduleTeamExtras({ scheduleTeamId }),
          ]),
        ),
  );

  readonly employeeScheduleFilterChanged$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.actions.pipe(
          ofType(Time.EmployeeScheduleFilterChanged),
          withLatestFrom(
            this.read(reads, 'selectVaqEmployeeScheduleFilters'),
            this.read(reads, 'selectCurrentSchedPersona'),
          ),
          mergeMap(([, filters, persona]) => {
            const range = rangeOf(filters);
            if (!range || !persona) return [];
            const week = { personaId: persona.id, ...calendarDatesOf(range) };
            return [
              Time.LoadEmployeeSchedule(week),
              Time.LoadEmployeeScheduleRangeExtras(week),
              Time.LoadEmployeePersonaData({ personaId: persona.id }),
            ];
          }),
        ),
  );

  readonly handleEmployeeSchedulePrevWeek$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.moveWeek(Time.EmployeeSchedulePreviousWeek, -ONE_WEEK, reads),
  );

  readonly handleEmployeeScheduleNextWeek$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.moveWeek(Time.EmployeeScheduleNextWeek, ONE_WEEK, reads),
  );

  readonly acknowledgeSchedule$ = createEffect(
    () =>
      (reads: Reads = {}) =>
        this.actions.pipe(
          ofType(Time.AcknowledgeSchedule),
          withLatestFrom(
            this.read(reads, 'selectCurrentSchedPersona'),
            this.read(reads, 'selectVaqEmployeeScheduleFilters'),
          ),
          mergeMap(([{ payload }, persona, filters]) => {
            const range = rangeOf(filters);
            if (!persona || !range) return [];
            return this.write(
              this.vaqScheduleEmployeeService.acknowledgeSchedule(payload.startDate, payload.endDate),
              () => [
                Time.AcknowledgeScheduleSuccess(),
                toast('vaq.sched.page.acknowledgement.acknowledged', persona.id),
                Time.LoadEmployeeSchedule({ personaId: persona.id, ...calendarDatesOf(range) }),
              ],
              'Unable to change the status of the schedule',
              Time.AcknowledgeScheduleFailure,
            );
          }),
        ),
  );

  readonly loadScheduleTeams$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadScheduleTeams),
      switchMap(({ payload: { personaIds, from, to } }) =>
        this.load(
          this.teams.getMyTeams(personaIds, calendarDatesOf({ from, to })),
          teams => Time.ScheduleTeamsLoaded({ from, to, teams }),
          'Unable to load the schedule teams',
          Time.LoadScheduleTeamsFailure,
        ),
      ),
    ),
  );

  /** The reload after a slow write may name a week that the user has left: what is shown now is what loads. */
  readonly loadEmployeeSchedule$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadEmployeeSchedule),
      switchMap(({ payload: { personaId, ...asked } }) => {
        const shown = rangeOf(this.filters());
        return this.load(
          this.vaqScheduleEmployeeService.getSchedule(
            this.persona()?.id ?? personaId,
            shown ? calendarDatesOf(shown) : asked,
          ),
          Time.LoadEmployeeScheduleSuccess,
          'Unable to load the employee schedule',
          Time.LoadEmployeeScheduleFailure,
        );
      }),
    ),
  );

  readonly loadPersonaData$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadEmployeePersonaData),
      switchMap(({ payload }) =>
        this.load(
          this.vaqScheduleEmployeeService.getPersonaData(payload.personaId),
          Time.LoadEmployeePersonaDataSuccess,
          'Unable to load the scheduling settings of the persona',
          Time.LoadEmployeePersonaDataFailure,
        ),
      ),
    ),
  );

  readonly loadCoworkerSchedule$ = createEffect(() =>
    this.actions.pipe(
      ofType(Time.LoadCoworkerSchedule),
      switchMap(({ payload: { scheduleTeamId, ...range } }) =>
        this.load(
          this.vaqScheduleEmployeeService.getCoworkers(scheduleTeamId, range),
          days => Time.LoadCoworkerScheduleSuccess({ days }),
          'Unable to load the co-worker schedule',
          Time.LoadCoworkerScheduleFailure,
        ),
      ),
    ),
  );

  /** The filters follow once the teams of the new week have come. */
  private moveWeek({ type }: Action, step: number, reads: Reads) {
    return this.actions.pipe(
      ofType(type),
      withLatestFrom(
        this.read(reads, 'selectVaqEmployeeScheduleFilters'),
        this.read(reads, 'selectVaqPersonaEntities'),
      ),
      mergeMap(([, filters, personas]) => {
        const range = rangeOf(filters);
        if (!range) return [];
        const personaIds = Object.keys(personas ?? {});
        return [
          Time.ResetEmployeeSchedule(),
          Time.LoadScheduleTeams({ personaIds, from: range.from + step, to: range.to + step }),
        ];
      }),
    );
  }
}
