/*
 * Turns the opening of a clock or timesheet page into a load of the user's companies and, where
 * needed, a question to the user. The page action becomes a load action, the answer goes to the
 * reducer, and only then does an effect check whether the area still lacks a current company. If
 * so, it asks for the selector, whose result returns to the store as a selection.
 */
import { Injectable, inject } from '@angular/core';
import { AuthActions } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { TenantDataService } from '@session/tenant/tenant-data.service';
import { ActionMenuService } from '@tovira/ui/option-selector/action-menu.service';
import { exhaustMap, filter, map, mergeMap, switchMap, takeUntil } from 'rxjs';
import { selectVaqContextError } from '../personas/vaq-personas.slice';
import type { VaqProduct } from '../vaq-values';
import { ComponentCompaniesService } from './component-companies.service';
import * as Companies from './vaq-component-companies.slice';
import * as Pages from './vaq-timesheet-pages.actions';

/** Loads the user's companies, and lets the user choose one for an area that has no current company. */
@Injectable()
export class VaqComponentCompaniesEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly tenant = inject(TenantDataService);
  private readonly componentCompaniesService = inject(ComponentCompaniesService);
  private readonly menus = inject(ActionMenuService);
  private readonly translation = inject(TranslationService);
  private readonly settle = injectSettle();
  private readonly state = this.store.selectSignal(Companies.selectVaqComponentCompaniesState);
  private readonly contextError = this.store.selectSignal(selectVaqContextError);

  /**
   * With `plaEmployeeId` in the query, `sourceProduct` stays undefined, so the companies are
   * loaded but no selector follows. The check for `payload` is needed because the clock page's
   * action has none.
   */
  readonly loadVaqTaComponentCompaniesAfterPageInit$ = createEffect(() =>
    this.actions.pipe(
      ofType(
        Pages.navigatedToVaqEmployeeTimesheets,
        Pages.navigatedToVaqEmployeeTimesheetDay,
        Pages.navigatedToVaqTeamTimesheets,
        Pages.VaqTimeClockPageEntered,
      ),
      // The day page is opened again for each day.
      filter(({ type }) => type !== Pages.navigatedToVaqEmployeeTimesheetDay.type || this.isMissing()),
      // An employee whom a manager opens has a company already.
      map(action => ('payload' in action ? action.payload.queryParams['plaEmployeeId'] : undefined)),
      map(employee => Companies.LoadVaqComponentCompanies({ sourceProduct: employee ? undefined : 'ta' })),
    ),
  );

  /**
   * A new load cancels the one before it. `takeUntil` is inside the outer `switchMap`, so a logout
   * ends the current wait or request while the effect stays ready for the next load.
   */
  readonly loadVaqComponentCompanies$ = createEffect(() =>
    this.actions.pipe(
      ofType(Companies.LoadVaqComponentCompanies),
      switchMap(({ payload }) =>
        this.tenant.getCurrentTenantAlias().pipe(
          filter(Boolean),
          switchMap(alias => this.load(alias, payload?.sourceProduct ?? null)),
          takeUntil(this.actions.pipe(ofType(AuthActions.Logout))),
        ),
      ),
    ),
  );

  /**
   * Reducers run before effects, so the state already holds the new companies here. With two
   * companies and no earlier choice the selector opens; a single company has been chosen by then.
   */
  readonly askForMissingCompany$ = createEffect(() =>
    this.actions.pipe(
      ofType(Companies.LoadVaqComponentCompaniesSuccess),
      mergeMap(({ payload: { sourceProduct: product } }) =>
        product && !Companies.currentCompanyIdOf(this.state(), product)
          ? [Companies.ShowVaqCompanySelector({ product })]
          : [],
      ),
    ),
  );

  /**
   * `exhaustMap` ignores further requests while a menu is open, so two menus never overlap. The
   * promise gives an array of no or one action, which `mergeMap` unpacks.
   */
  readonly chooseCompany$ = createEffect(() =>
    this.actions.pipe(
      ofType(Companies.ShowVaqCompanySelector),
      exhaustMap(({ payload }) => this.choose(payload.product)),
      mergeMap(choices => choices),
    ),
  );

  /** After a restart, only the choice of a company is restored. */
  private isMissing(): boolean {
    const state = this.state();
    // After a restart `companies` is null, so the first day page loads them. Later days skip the
    // load unless the choice is missing or a context error is held.
    return !state.companies || !Companies.currentCompanyIdOf(state, 'ta') || !!this.contextError();
  }

  /**
   * `sourceProduct` travels with the success action to tell `askForMissingCompany$` which area to
   * ask about; null means none.
   */
  private load(alias: string, sourceProduct: VaqProduct | null) {
    return this.settle(
      this.componentCompaniesService.getVaqComponentCompanies(alias),
      vaqProductComponentCompanies =>
        Companies.LoadVaqComponentCompaniesSuccess({ vaqProductComponentCompanies, sourceProduct }),
      error => Companies.LoadVaqComponentCompaniesFail({ error }),
      'Unable to load vaq component companies',
    );
  }

  /** The first choice can't be cancelled, because the page needs a company. */
  private async choose(product: VaqProduct) {
    // Without companies there is nothing to offer, so no menu opens, even if the current company
    // is missing.
    const companies = this.state().companies?.[product] ?? [];
    if (!companies.length) return [];
    const current = Companies.currentCompanyIdOf(this.state(), product);
    const coId = await this.menus.show({
      title: this.translation.instant('mobile.pay.benefits.companySelector'),
      menuOptions: companies.map(({ coId, name }) => ({ title: name ?? coId, uid: coId })),
      selected: current ?? null,
      isRequired: !current,
    });
    // A menu closed without a choice dispatches nothing and leaves the current company as it was.
    return coId ? [Companies.VaqCompanySelected({ product, coId })] : [];
  }
}
