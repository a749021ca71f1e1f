/*
 * Turns page visits and load requests into employee records, relations and feature flags. Arrivals
 * at a person's pages become actions of their own, and the other effects listen to these. The
 * record load fills a set of running ids, which the page arrivals check so as not to request the
 * same record twice. Flags are requested once the store can supply the employee's complete id, so
 * they follow the record loads.
 */
import { Injectable, inject } from '@angular/core';
import { FeatureFlagsService, type FeatureFlagId } from '@frame/feature-flags';
import { navigatedToPage, type PageId } from '@frame/navigation';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import {
  combineLatest,
  distinctUntilChanged,
  filter,
  finalize,
  map,
  mergeMap,
  switchMap,
  take,
  tap,
  throwIfEmpty,
  type Observable,
} from 'rxjs';
import { selectCompleteId, selectEmployeeById } from './employee-data.selectors';
import { MYSELF, isSamePerson, type EmployeeId } from './employee-id';
import type { EmployeeRecord } from './employee-records';
import { MyselfDataService } from './myself-data.service';
import { TeamProductViewFlags } from './people-constants';
import * as People from './people.actions';
import { PLEmployeeService } from './pl-employee.service';

const PHOTO_FLAGS: FeatureFlagId[] = [
  'CORE_TEAM_EMPLOYEE_PHOTO_CREATE',
  'CORE_TEAM_EMPLOYEE_PHOTO_UPDATE',
  'CORE_TEAM_EMPLOYEE_PHOTO_DELETE',
];
const LICENSE_FLAGS: FeatureFlagId[] = [
  'CORE_TEAM_LICENSE_VIEW',
  'CORE_TEAM_LICENSE_CREATE',
  'CORE_TEAM_LICENSE_UPDATE',
  'CORE_TEAM_LICENSE_DELETE',
];

/** Loads employees, their managers and reports, and what a person's pages need when they open. */
@Injectable()
export class EmployeeEffects {
  /**
   * Fields are initialised from top to bottom and `createEffect` calls its function at once, so
   * the injected fields must stay above the effects that use them.
   */
  private readonly actions = inject(Actions);
  private readonly employees = inject(PLEmployeeService);
  private readonly myself = inject(MyselfDataService);
  private readonly flags = inject(FeatureFlagsService);
  private readonly store = inject(Store);
  /**
   * Read at the moment a load is requested; empty until the signed-in employee is known.
   */
  private readonly myId = this.store.selectSignal(selectCompleteId(MYSELF));
  /** Employees whose records are being loaded. */
  private readonly loading = new Set<EmployeeId>();
  private readonly settle = injectSettle();
  /**
   * With `mergeMap`, a load for one employee doesn't cancel the load for another.
   */
  private readonly loadEachOn = injectLoadOn(run => mergeMap(run));

  readonly navigatedToPersonHub$ = createEffect(() => this.arrivals('PersonHubPage', People.NavigatedToPersonHub));
  readonly navigatedToPersonal$ = createEffect(() => this.arrivals('PersonalPage', People.NavigatedToPersonal));
  readonly navigatedToEmployment$ = createEffect(() => this.arrivals('EmploymentPage', People.NavigatedToEmployment));
  readonly navigatedToPersonTerminationInfo$ = createEffect(() =>
    this.arrivals('TerminationInfoPage', People.NavigatedToPersonTerminationInfo),
  );
  readonly navigatedToPhotoDetails$ = createEffect(() =>
    this.arrivals('PhotoDetailsPage', People.NavigatedToPhotoDetails),
  );

  /** The hub's subpages can be opened by URL, too. Their app bar may have requested the record a moment earlier. */
  readonly loadEmployeeProfileOnPersonHub$ = createEffect(() =>
    this.actions.pipe(
      ofType(
        People.NavigatedToPersonHub,
        People.NavigatedToPersonal,
        People.NavigatedToEmployment,
        People.NavigatedToPersonTerminationInfo,
        People.NavigatedToPhotoDetails,
      ),
      filter(({ payload }) => !this.loading.has(payload.id)),
      map(({ payload }) => People.EmployeeApiLoadEmployee(payload)),
    ),
  );

  /**
   * `MYSELF` is replaced by the complete id first, so the signed-in employee is then loaded like
   * anybody else.
   */
  readonly employeeApiLoadEmployee$ = createEffect(() =>
    this.actions.pipe(
      ofType(People.EmployeeApiLoadEmployee),
      map(({ payload: { id } }) => (id === MYSELF ? this.myId() : id)),
      mergeMap(id => {
        // As long as the user's own id is unknown there is nothing to ask for by id, so the
        // request is passed on to the effect that loads the signed-in employee.
        if (!id) return [People.LoadMyself()];
        this.loading.add(id);
        // `throwIfEmpty` makes an answer without a record count as a failure. `finalize` takes the
        // id out of the set on success and failure alike; otherwise later visits to the person's
        // pages would no longer load the record.
        return this.settle(
          this.employees.getEmployee(id).pipe(throwIfEmpty()),
          People.EmployeeApiLoadEmployeeSuccess,
          error => People.EmployeeApiLoadEmployeeFail({ id, error }),
        ).pipe(finalize(() => this.loading.delete(id)));
      }),
    ),
  );

  /**
   * Asks how the user is related to the employee, but not for the user themselves. The first
   * `filter` stands before `take(1)` because the flags may arrive late: [false, false] is passed
   * over and the wait goes on, [false, true] lets the id through, and [true, false] ends the wait
   * without a request.
   */
  readonly loadDataForPersonHubViewMode$ = createEffect(() =>
    this.actions.pipe(
      ofType(People.NavigatedToPersonHub, People.LoadManagerRelation),
      mergeMap(({ payload: { id } }) =>
        combineLatest([this.myself.isMyself(id), this.flags.hasAny(Object.values(TeamProductViewFlags))]).pipe(
          filter(([isMyself, hasTeam]) => isMyself || hasTeam),
          take(1),
          filter(([isMyself]) => !isMyself),
          map(() => id),
        ),
      ),
      mergeMap(id =>
        this.settle(
          this.employees.getTeamAssociation(id),
          association => People.LoadManagerRelationSuccess({ id, association }),
          error => People.LoadManagerRelationFail({ id, error }),
        ),
      ),
    ),
  );

  /**
   * The answer is paired with the action that asked for it, so the success action can name the
   * employee and the filter the managers were loaded with.
   */
  readonly employeeApiLoadManager$ = this.loadEachOn(
    People.EmployeeApiLoadManager,
    ({ payload: { id, page, limit, filterOrgChartExclusions } }) =>
      this.employees.getManagers(id, page, limit, filterOrgChartExclusions),
    (response, { payload: { id, filterOrgChartExclusions } }) =>
      People.EmployeeApiLoadManagerSuccess({ id, response, filterOrgChartExclusions }),
    (error, { payload: { id } }) => People.EmployeeApiLoadManagerFail({ id, error }),
  );

  /**
   * `focusEeid` goes out with the request and comes back in the success action, beside the page of
   * reports it belongs to.
   */
  readonly employeeApiLoadDirectReport$ = this.loadEachOn(
    People.EmployeeApiLoadDirectReport,
    ({ payload: { id, page, limit, focusEeid, filterOrgChartExclusions } }) =>
      this.employees.getDirectReports(id, page, limit, focusEeid, filterOrgChartExclusions),
    (response, { payload: { id, focusEeid } }) =>
      People.EmployeeApiLoadDirectReportSuccess({ id, response, focusEeid }),
    (error, { payload: { id } }) => People.EmployeeApiLoadDirectReportFail({ id, error }),
  );

  /**
   * `switchMap` drops the wait for the previous employee when another page is opened. The stream
   * carries ids, not actions, hence `dispatch: false`.
   */
  readonly loadEmployeeFeatureFlagsForTerminationViewPage$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(People.NavigatedToPersonTerminationInfo, People.NavigatedToPersonHub),
        switchMap(({ payload }) => this.filterEmployeeIsMyself(payload.id)),
        tap(id => this.flags.loadEmployeeFeatureFlags(id, ['CORE_TEAM_TERMINATION_VIEW'])),
      ),
    { dispatch: false },
  );

  readonly loadPhotoUploadQualifiedFFsForEmployeePage$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(People.NavigatedToPersonHub, People.NavigatedToPhotoDetails),
        switchMap(({ payload }) => this.filterEmployeeIsMyself(payload.id)),
        tap(id => this.flags.loadEmployeeFeatureFlags(id, PHOTO_FLAGS)),
      ),
    { dispatch: false },
  );

  /** Emits the employee's complete id once both records have loaded, or nothing if it is the signed-in employee. */
  filterEmployeeIsMyself(
    id: EmployeeId,
    employee$: Observable<EmployeeRecord | null> = this.store.select(selectEmployeeById(id)),
    myself$: Observable<EmployeeRecord | null> = this.myself.getMyself(),
  ): Observable<EmployeeId> {
    // `take(1)` before the comparison makes the decision once, on the first pair of loaded
    // records. Later changes to either record don't request the flags again, and for the signed-in
    // employee the stream completes without a value.
    return combineLatest([employee$.pipe(filter(Boolean)), myself$.pipe(filter(Boolean))]).pipe(
      take(1),
      filter(([employee, myself]) => !isSamePerson(employee, myself)),
      map(([employee]) => employee.id),
    );
  }

  /**
   * The route parameter `id` is passed on unchanged, so a page used here must have one in its
   * route.
   */
  private arrivals(page: PageId, action: (payload: { id: EmployeeId }) => Action): Observable<Action> {
    return this.actions.pipe(
      navigatedToPage(page),
      map(({ params }) => action({ id: params['id'] })),
    );
  }
}

/**
 * Loads the licence flags for the hub and the list of licences. Unlike the photo and termination
 * flags, these are requested for the signed-in employee too, so it waits for a complete id and not
 * for two records to compare.
 */
@Injectable()
export class LicenseListFlagsEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly flags = inject(FeatureFlagsService);

  /**
   * The selection stays open until the next visit. `distinctUntilChanged` comes after `filter`, so
   * an id that vanishes and returns, as in "7|A", null, "7|A", requests the flags once.
   */
  readonly loadEmployeeQualifiedFFsForLicensesListPage$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(People.NavigatedToPersonHub, People.NavigatedToLicensesListPage),
        switchMap(({ payload }) =>
          this.store.select(selectCompleteId(payload.id)).pipe(filter(Boolean), distinctUntilChanged()),
        ),
        tap(id => this.flags.loadEmployeeFeatureFlags(id, LICENSE_FLAGS)),
      ),
    { dispatch: false },
  );
}
