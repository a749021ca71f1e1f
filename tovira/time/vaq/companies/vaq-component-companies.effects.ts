import { Injectable, inject } from '@angular/core';
import { TenantDataService } from '@tovira/core/session';
import { ActionMenuService } from '@tovira/ui/option-selector/action-menu.service';
import { AuthActions, LoggerService } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { catchError, exhaustMap, filter, map, mergeMap, of, switchMap, takeUntil } from 'rxjs';
import type { VaqProduct } from '../vaq-values';
import { ComponentCompaniesService } from './component-companies.service';
import * as Companies from './vaq-component-companies.slice';
import * as Pages from './vaq-timesheet-pages.actions';

/** Loads the user's companies, and asks for a choice in an area that has no current one. */
@Injectable()
export class VaqComponentCompaniesEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly tenant = inject(TenantDataService);
  private readonly componentCompaniesService = inject(ComponentCompaniesService);
  private readonly menus = inject(ActionMenuService);
  private readonly translation = inject(TranslationService);
  private readonly logger = inject(LoggerService);
  private readonly state = this.store.selectSignal(Companies.selectVaqComponentCompaniesState);

  readonly loadVaqTaComponentCompaniesAfterPageInit$ = createEffect(() =>
    this.actions.pipe(
      ofType(
        Pages.navigatedToVaqEmployeeTimesheets,
        Pages.navigatedToVaqEmployeeTimesheetDay,
        Pages.navigatedToVaqTeamTimesheets,
        Pages.VaqTimeClockPageEntered,
      ),
      map(() => Companies.LoadVaqComponentCompanies({ sourceProduct: 'ta' })),
    ),
  );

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

  readonly chooseCompany$ = createEffect(() =>
    this.actions.pipe(
      ofType(Companies.ShowVaqCompanySelector),
      exhaustMap(({ payload }) => this.choose(payload.product)),
      mergeMap(choices => choices),
    ),
  );

  private load(alias: string, sourceProduct: VaqProduct | null) {
    return this.componentCompaniesService.getVaqComponentCompanies(alias).pipe(
      map(vaqProductComponentCompanies =>
        Companies.LoadVaqComponentCompaniesSuccess({ vaqProductComponentCompanies, sourceProduct }),
      ),
      catchError((error: unknown) => {
        this.logger.info('Unable to load vaq component companies', { error });
        return of(Companies.LoadVaqComponentCompaniesFail({ error }));
      }),
    );
  }

  /** The first choice cannot be cancelled: the page behind it shows nothing without a company. */
  private async choose(product: VaqProduct) {
    const companies = this.state().companies?.[product] ?? [];
    if (!companies.length) return [];
    const current = Companies.currentCompanyIdOf(this.state(), product);
    const coId = await this.menus.show({
      title: this.translation.instant('mobile.pay.benefits.companySelector'),
      menuOptions: companies.map(({ coId, name }) => ({ title: name, uid: coId })),
      selected: current ?? null,
      isRequired: !current,
    });
    return coId ? [Companies.VaqCompanySelected({ product, coId })] : [];
  }
}
