/*
 * Connects the time-off actions to the services: effects take an action, call the server and
 * dispatch the success or failure. Opening a page starts the chain by loading companies and
 * display preferences and selecting a persona; the team page also loads teams. Loads for one
 * persona are grouped by its id, so a new load cancels only an older one of the same persona.
 * Writes go through a queue and end in a refresh. The approvals filter lives in the store and is
 * read at the moment of each load, so changing it is enough to reload the list.
 */
import { Injectable, inject } from '@angular/core';
import { AuthActions, LoggerService } from '@frame/contracts';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { AuthDataService } from '@session/auth/auth-data.service';
import { TenantDataService } from '@session/tenant/tenant-data.service';
import { injectPageSize } from '@tovira/core/page-size';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { dayAfter, isoDay } from '@tovira/ui/formats/local-days';
import {
  EMPTY,
  concat,
  distinctUntilChanged,
  filter,
  groupBy,
  map,
  mergeMap,
  of,
  switchMap,
  take,
  takeUntil,
} from 'rxjs';
import { successToast, withHeader } from '../../pages/notices';
import { LoadVaqComponentCompanies, VaqCompanySelected } from '../../vaq/companies/vaq-component-companies.slice';
import { VaqPersonaService } from '../../vaq/personas/vaq-persona.service';
import {
  SelectVaqPersona,
  selectCurrentToaPersona,
  selectSelectedVaqPersona,
} from '../../vaq/personas/vaq-personas.slice';
import { TeamService } from '../../vaq/vaq-clients';
import * as Toa from './vaq-toa.actions';
import { selectVaqTeamRequestsFilter, selectVaqTeamRequestsSortField } from './vaq-toa.selectors';
import * as Services from './vaq-toa.services';

/** How many days ahead employees see their team's time off. */
const TEAM_DAYS_AHEAD = 90;
/**
 * The largest signed 32-bit integer, used as page size to get all teams with one request.
 * `dropGoneTeams$` relies on a complete list: a team missing from it is removed from the filter.
 */
const ALL_IN_ONE_PAGE = 2147483647;

@Injectable()
export class VaqTimeOffEffects {
  /**
   * Field order matters in this class. Initializers run from top to bottom, and `createEffect` and
   * `loadOn` are called while they run, so the injected helpers have to stay above the effects
   * that use them.
   */
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly personas = inject(VaqPersonaService);
  private readonly balances = inject(Services.VaqPersonaBalanceService);
  private readonly policies = inject(Services.VaqRequestPolicyService);
  private readonly requests = inject(Services.VaqTimeOffRequestService);
  private readonly teamTimeOff = inject(Services.VaqTeamTimeOffService);
  private readonly per_page = injectPageSize();
  private readonly settle = injectSettle();
  private readonly loadOn = injectLoadOn();
  private readonly queueWrites = injectWriteQueue();
  /**
   * Signals give the effects the current value when an action arrives, without making every store
   * change trigger them.
   */
  private readonly selected = this.store.selectSignal(selectSelectedVaqPersona);
  private readonly approvalsFilter = this.store.selectSignal(selectVaqTeamRequestsFilter);
  private readonly approvalsSort = this.store.selectSignal(selectVaqTeamRequestsSortField);

  readonly loadCompanies$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.VaqTimeOffPageOpened, Toa.VaqTeamTimeOffPageOpened),
      // An employee whom a manager opens has a company already.
      map(action => ('payload' in action ? action.payload.employee : undefined)),
      map(employee => LoadVaqComponentCompanies({ sourceProduct: employee ? undefined : 'toa' })),
    ),
  );

  /**
   * The `switchMap` ends the previous choice: once an employee is opened, a running `selectMyself`
   * can no longer put the user's own persona back, and a late answer for an employee opened
   * earlier is dropped.
   */
  readonly selectPersona$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.VaqTimeOffPageOpened, Toa.VaqTeamTimeOffPageOpened),
      map(action => ('payload' in action ? action.payload.employee : undefined)),
      switchMap(employee => (employee ? this.selectEmployee(employee.eeid, employee.coid) : this.selectMyself())),
    ),
  );

  readonly loadPolicies$ = this.loadOn(
    Toa.LoadVaqPolicies,
    ({ payload }) => this.policies.getPolicies(payload.personaId),
    policies => Toa.LoadVaqPoliciesSuccess({ policies }),
    error => Toa.LoadVaqPoliciesFail({ error }),
  );

  /**
   * One group per persona with its own `switchMap`: loading persona A twice keeps only the second
   * answer, while a load for persona B goes on undisturbed.
   */
  readonly loadBalances$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.LoadVaqPersonaBalances),
      groupBy(({ payload }) => payload.personaId),
      mergeMap(
        switchMap(({ payload: { personaId } }) => {
          // Read once, so that the request and the success name the same day even if midnight
          // passes in between.
          const asOfDate = isoDay();
          return this.settle(
            this.balances.getPersonaBalance(personaId, null, asOfDate),
            balances => Toa.LoadVaqPersonaBalancesSuccess({ personaId, asOfDate, balances }),
            error => Toa.LoadVaqPersonaBalancesFail({ personaId, error }),
          );
        }),
      ),
    ),
  );

  /**
   * All pages of a persona share one `switchMap`. A refresh to page 1 therefore cancels a running
   * load of page 3, whose items would otherwise arrive after the list has started again.
   */
  readonly loadRequests$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.LoadVaqRequests),
      groupBy(({ payload }) => payload.personaId),
      mergeMap(
        switchMap(({ payload, payload: { personaId, page, per_page } }) =>
          this.settle(
            this.requests.getRequests(personaId, page, per_page),
            items => Toa.LoadVaqRequestsSuccess({ ...payload, items }),
            error => Toa.LoadVaqRequestsFail({ personaId, error }),
          ),
        ),
      ),
    ),
  );

  /**
   * The range starts today and is computed anew for each load, further pages included.
   */
  readonly loadTeamTimeOff$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.LoadVaqTeamTimeOff),
      groupBy(({ payload }) => payload.personaId),
      mergeMap(
        switchMap(({ payload, payload: { personaId, page, per_page } }) =>
          this.settle(
            this.teamTimeOff.getTeamTimeOff(personaId, isoDay(), dayAfter(new Date(), TEAM_DAYS_AHEAD), page, per_page),
            items => Toa.LoadVaqTeamTimeOffSuccess({ ...payload, items }),
            error => Toa.LoadVaqTeamTimeOffFail({ personaId, error }),
          ),
        ),
      ),
    ),
  );

  /**
   * Both actions share one `switchMap` because the success doesn't say for which days or persona
   * it is. Only the cancellation keeps the codes of previously chosen days from replacing the
   * current ones.
   */
  readonly loadTimeCodes$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.LoadVaqTimeCodes, Toa.LoadVaqEmployeeTimeCodes),
      switchMap(action => {
        // Present in both payloads; `personaId` can be read only after the check of the type
        // below.
        const { startDate, endDate } = action.payload;
        return this.settle(
          action.type === Toa.LoadVaqEmployeeTimeCodes.type
            ? this.policies.getEmployeeTimeCodes(startDate, endDate, action.payload.personaId)
            : this.policies.getTimeCodes(startDate, endDate),
          timeCodesByPolicyId => Toa.LoadVaqTimeCodesSuccess({ timeCodesByPolicyId }),
          error => Toa.LoadVaqTimeCodesFail({ error }),
        );
      }),
    ),
  );

  /**
   * On success three actions follow in order: the outcome for the sender, the toast and the
   * refresh. The refresh uses the persona in the request, since another one may be selected by the
   * time the answer comes. A failure dispatches only the outcome, with the error.
   */
  readonly submit$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.SubmitVaqTimeOffRequest),
      this.queueWrites(write =>
        this.settle(
          this.requests.submit(write.payload.request),
          () => [
            Toa.SubmitVaqTimeOffRequestSuccess({ write }),
            withHeader(write.payload.employeeName, successToast('vaq.toa.page.timeOff.timeOffRequest.submitted')),
            Toa.RefreshVaqPersonaTimeOff({ personaId: write.payload.request.persona.id }),
          ],
          error => Toa.SubmitVaqTimeOffRequestFail({ write, error }),
        ),
      ),
    ),
  );

  /**
   * One refresh becomes three actions. The requests start again at page 1, so pages loaded further
   * down have to be fetched anew.
   */
  readonly refresh$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.RefreshVaqPersonaTimeOff),
      mergeMap(({ payload }) => [
        Toa.LoadVaqRequests({ ...payload, page: 1, per_page: this.per_page }),
        Toa.LoadVaqPersonaBalances(payload),
        Toa.RefreshVaqBalanceTransactions(payload),
      ]),
    ),
  );

  /**
   * NgRx runs reducers before effects, so the new filter can already be in the store when the load
   * reads it. Page 1 is requested because a page number of the old result means nothing in the new
   * one.
   */
  readonly applyApprovalsFilter$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.SetVaqTeamRequestsFilter),
      map(() => Toa.LoadVaqTeamRequests({ page: 1, per_page: this.per_page })),
    ),
  );

  /**
   * Sort field and teams are read when the load starts. The success joins the requested page with
   * the answer's requests and count.
   */
  readonly loadApprovals$ = this.loadOn(
    Toa.LoadVaqTeamRequests,
    ({ payload }) =>
      this.requests.getApprovals(payload.page, payload.per_page, this.approvalsSort(), this.approvalsFilter().teamIds),
    (answer, { payload }) => Toa.LoadVaqTeamRequestsSuccess({ ...payload, ...answer }),
    error => Toa.LoadVaqTeamRequestsFail({ error }),
  );

  /** Follows the choice of company. */
  private selectMyself() {
    // Stays subscribed, so a later change of company selects the matching persona. Comparing ids
    // ignores updates that leave the same persona in place; the first value always passes, which
    // selects the user again after an employee was shown. Without a persona, `null` is selected.
    // Logout ends only this inner stream, so the next opened page starts a new one.
    return this.store.select(selectCurrentToaPersona).pipe(
      distinctUntilChanged((one, other) => one?.id === other?.id),
      map(persona => SelectVaqPersona({ persona: persona ?? null })),
      takeUntil(this.actions.pipe(ofType(AuthActions.Logout))),
    );
  }

  /**
   * Nobody is selected until the response comes: the manager's own time off must not be mistaken for the employee's.
   */
  private selectEmployee(eeid: string, coid: string) {
    // If this employee is already selected, nothing is dispatched and the selection isn't cleared
    // in between. Both ids have to match. After a failed load nobody is selected, so opening the
    // page again repeats the request.
    const employee = this.selected()?.employee;
    if (employee?.eeId === eeid && employee.coId === coid) return EMPTY;
    return concat(
      of(SelectVaqPersona({ persona: null })),
      this.settle(
        this.personas.getEmployeePersona(eeid, coid),
        persona => SelectVaqPersona({ persona }),
        error => Toa.LoadVaqEmployeePersonaFail({ error }),
      ),
    );
  }
}

/**
 * Loads the company's display preferences whenever one of the two pages opens, apart from the
 * selected persona, because they belong to the tenant.
 */
@Injectable()
export class VaqDisplayPreferenceEffects {
  private readonly actions = inject(Actions);
  private readonly tenant = inject(TenantDataService);
  private readonly vaqToaDisplayPreferencesService = inject(Services.VaqToaDisplayPreferencesService);
  private readonly settle = injectSettle();

  readonly loadDisplayPreferenceOnPageInit$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.VaqTimeOffPageOpened, Toa.VaqTeamTimeOffPageOpened),
      map(() => Toa.LoadVaqCompanyDisplayPreferences()),
    ),
  );

  /**
   * The alias may not be known yet, so `filter(Boolean)` waits for one. `take(1)` then stops
   * listening: each load action leads to at most one request, and a later change of tenant doesn't
   * start another by itself.
   */
  readonly loadCompanyDisplayPreferences$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.LoadVaqCompanyDisplayPreferences),
      switchMap(() => this.tenant.getCurrentTenantAlias().pipe(filter(Boolean), take(1))),
      switchMap(alias =>
        this.settle(
          this.vaqToaDisplayPreferencesService.getCompanyDisplayPreferences(alias),
          displayPreferences => Toa.LoadVaqCompanyDisplayPreferencesSuccess({ displayPreferences }),
          error => Toa.LoadVaqCompanyDisplayPreferencesFail({ error }),
          '[display-preferences:loadCompanyDisplayPreferences$]: Unable to load company display preferences',
        ),
      ),
    ),
  );
}

/**
 * Keeps the teams for the approvals filter current: they load when the team page opens, on a
 * refresh and on a change of company, and are cleared on logout or when the tenant is cleared.
 */
@Injectable()
export class VaqTeamsEffects {
  private readonly actions = inject(Actions);
  private readonly teams = inject(TeamService);
  private readonly approvalsFilter = inject(Store).selectSignal(selectVaqTeamRequestsFilter);
  private readonly auth = inject(AuthDataService);
  private readonly logger = inject(LoggerService);
  private readonly loadOn = injectLoadOn();

  readonly init$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.VaqTeamTimeOffPageOpened),
      map(() => Toa.LoadVaqTeams()),
    ),
  );

  readonly refreshData$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.RefreshVaqTeams),
      map(() => Toa.LoadVaqTeams()),
    ),
  );

  /**
   * Company choices of other products use the same action, hence the check for 'toa'.
   */
  readonly followCompany$ = createEffect(() =>
    this.actions.pipe(
      ofType(VaqCompanySelected),
      filter(({ payload }) => payload.product === 'toa'),
      map(() => Toa.LoadVaqTeams()),
    ),
  );

  /** The filter outlives the session, and the user may have lost a team since. */
  readonly dropGoneTeams$ = createEffect(() =>
    this.actions.pipe(
      ofType(Toa.LoadVaqTeamsSuccess),
      mergeMap(({ payload: { teams } }) => {
        const { teamIds = [] } = this.approvalsFilter();
        // With stored ids a, b, c and loaded teams a and c, `left` is a, c. As 2 < 3, the filter
        // is set again, which also reloads the approvals.
        const left = teamIds.filter(teamId => teams.some(({ id }) => id === teamId));
        // The comparison of lengths avoids a needless reload: if every id is still there, or none
        // was stored, nothing is dispatched.
        return left.length < teamIds.length ? [Toa.SetVaqTeamRequestsFilter({ filter: { teamIds: left } })] : [];
      }),
    ),
  );

  readonly loadTeams$ = this.loadOn(
    Toa.LoadVaqTeams,
    () => this.teams.getTeams(isoDay(), 1, ALL_IN_ONE_PAGE),
    teams => Toa.LoadVaqTeamsSuccess({ teams }),
    (error, action) => {
      // The failed action is logged along with the error before the failure goes to the store.
      this.logger.info('Unable to load the teams for the persona', { error, context: { action } });
      return Toa.LoadVaqTeamsFail({ error });
    },
  );

  readonly clear$ = createEffect(() => this.auth.onLogoutOrTenantCleared().pipe(map(() => Toa.ClearVaqTeams())));
}
