/*
 * Turns request actions into API calls and their answers into success or failure actions. Each
 * effect gives loadOn the action to react to, a function from its payload to a request, and one
 * mapper each for result and error. Nothing is stored here; the slice's reducer takes in the
 * outcomes. Fields are initialised from top to bottom, so loadOn has to stay above the effects
 * that call it.
 */
import { inject, Injectable } from '@angular/core';
import { Actions, ofType } from '@ngrx/effects';
import { forkJoin, switchMap, take, takeUntil } from 'rxjs';
import { ModelMyPayApi, ModelMyPayCompanyData, TaxCalculationApi } from '../contracts';
import { injectModelLoadOn } from './inject-model-load-on';
import * as Model from './model-my-pay.actions';

@Injectable()
export class ModelMyPayEffects {
  private readonly mmpApi = inject(ModelMyPayApi);
  private readonly taxApi = inject(TaxCalculationApi);
  private readonly companyData = inject(ModelMyPayCompanyData);
  private readonly loadOn = injectModelLoadOn();
  private readonly otherForm$ = inject(Actions).pipe(ofType(Model.LoadStateTaxInputs, Model.TaxFormSwapped));

  /**
   * forkJoin emits once, after both sources complete, and an error in either fails the whole load.
   * take(1) ends the language stream, which would hold the result back for as long as it stayed
   * open.
   */
  readonly load$ = this.loadOn(
    Model.LoadModel,
    ({ companyId }) =>
      forkJoin({
        setting: this.taxApi.getLastRegularPay(companyId),
        choices: this.companyData.getLanguage().pipe(
          take(1),
          switchMap(language => this.taxApi.getChoices(language)),
        ),
      }),
    model => Model.LoadModelSuccess(model),
    error => Model.LoadModelFail({ error }),
  );

  /**
   * A switch to another state or form ends a running calculation without a result, so a late
   * answer can't overwrite the calculation that the slice resets on the same two actions.
   */
  readonly calculate$ = this.loadOn(
    Model.CalculatePayStatement,
    ({ payStatement }) => this.taxApi.calculate(payStatement).pipe(takeUntil(this.otherForm$)),
    calculated => Model.CalculatePayStatementSuccess({ calculated }),
    error => Model.CalculatePayStatementFail({ error }),
  );

  readonly loadStateTaxInputs$ = this.loadOn(
    Model.LoadStateTaxInputs,
    ({ stateAbbreviation }) => this.mmpApi.getStateTaxInputs(stateAbbreviation),
    setup => Model.LoadStateTaxInputsSuccess({ setup }),
    error => Model.LoadStateTaxInputsFail({ error }),
  );

  readonly loadStateFilingStatuses$ = this.loadOn(
    Model.LoadStateFilingStatuses,
    ({ stateAbbreviation }) => this.taxApi.getStateFilingStatuses(stateAbbreviation),
    statuses => Model.LoadStateFilingStatusesSuccess({ statuses }),
    error => Model.LoadStateFilingStatusesFail({ error }),
  );

  readonly loadCounties$ = this.loadOn(
    Model.LoadCounties,
    ({ stateAbbreviation }) => this.taxApi.getCountiesWithLocalTaxes(stateAbbreviation),
    counties => Model.LoadCountiesSuccess({ counties }),
    error => Model.LoadCountiesFail({ error }),
  );
}
