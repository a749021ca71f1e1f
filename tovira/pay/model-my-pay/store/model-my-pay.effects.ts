import { inject, Injectable } from '@angular/core';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { forkJoin, switchMap, take, takeUntil } from 'rxjs';
import { ModelMyPayApi, ModelMyPayCompanyData, TaxCalculationApi } from '../contracts';
import { injectModelSettle } from './inject-model-settle';
import * as Model from './model-my-pay.actions';

@Injectable()
export class ModelMyPayEffects {
  private readonly actions = inject(Actions);
  private readonly mmpApi = inject(ModelMyPayApi);
  private readonly taxApi = inject(TaxCalculationApi);
  private readonly companyData = inject(ModelMyPayCompanyData);
  private readonly settle = injectModelSettle();

  readonly load$ = createEffect(() =>
    this.actions.pipe(
      ofType(Model.LoadModel),
      switchMap(({ companyId }) => {
        const setting = this.taxApi.getLastRegularPay(companyId);
        const choices = this.companyData.getLanguage().pipe(
          take(1),
          switchMap(language => this.taxApi.getChoices(language)),
        );
        return this.settle(
          forkJoin({ setting, choices }),
          model => Model.LoadModelSuccess(model),
          error => Model.LoadModelFail({ error }),
        );
      }),
    ),
  );

  readonly calculate$ = createEffect(() =>
    this.actions.pipe(
      ofType(Model.CalculatePayStatement),
      switchMap(({ payStatement }) =>
        this.settle(
          this.taxApi.calculate(payStatement),
          calculated => Model.CalculatePayStatementSuccess({ calculated }),
          error => Model.CalculatePayStatementFail({ error }),
        ).pipe(takeUntil(this.actions.pipe(ofType(Model.LoadStateTaxInputs, Model.TaxFormSwapped)))),
      ),
    ),
  );

  readonly loadStateTaxInputs$ = createEffect(() =>
    this.actions.pipe(
      ofType(Model.LoadStateTaxInputs),
      switchMap(({ stateAbbreviation }) =>
        this.settle(
          this.mmpApi.getStateTaxInputs(stateAbbreviation),
          setup => Model.LoadStateTaxInputsSuccess({ setup }),
          error => Model.LoadStateTaxInputsFail({ error }),
        ),
      ),
    ),
  );

  readonly loadStateFilingStatuses$ = createEffect(() =>
    this.actions.pipe(
      ofType(Model.LoadStateFilingStatuses),
      switchMap(({ stateAbbreviation }) =>
        this.settle(
          this.taxApi.getStateFilingStatuses(stateAbbreviation),
          statuses => Model.LoadStateFilingStatusesSuccess({ statuses }),
          error => Model.LoadStateFilingStatusesFail({ error }),
        ),
      ),
    ),
  );

  readonly loadCounties$ = createEffect(() =>
    this.actions.pipe(
      ofType(Model.LoadCounties),
      switchMap(({ stateAbbreviation }) =>
        this.settle(
          this.taxApi.getCountiesWithLocalTaxes(stateAbbreviation),
          counties => Model.LoadCountiesSuccess({ counties }),
          error => Model.LoadCountiesFail({ error }),
        ),
      ),
    ),
  );
}
