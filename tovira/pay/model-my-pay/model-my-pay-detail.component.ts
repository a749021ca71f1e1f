/*
 * Runs the form in which an employee models a pay statement and has it calculated. Once the
 * company is known to be in the USA, it dispatches the load; the last regular pay that arrives
 * sets the state, whose inputs, filing statuses and counties are loaded next. On submit, the
 * aggregator merges the changed sections into the last pay, and the result comes back through the
 * store. Starting over or changing the company dispatches a reload, for which the hosting page
 * creates this component again with a fresh form.
 */
import { Component, computed, inject, signal, viewChild } from '@angular/core';
import { takeUntilDestroyed, toSignal } from '@angular/core/rxjs-interop';
import { FormGroup } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { IonContent } from '@ionic/angular/ion-content';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import {
  FooterButtonsComponent,
  FormMessagesDirective,
  FormOpener,
  PlaForms,
  PlaSharedModule,
  refusalOf,
  type AppBarAction,
} from '@tovira/ui';
import { combineLatest, distinctUntilChanged, filter, map, Subject, switchMap, take } from 'rxjs';
import { ModelMyPayCompanyData, ModelMyPayConfig } from './contracts';
import { ModelMyPayFederalTaxesComponent } from './federal/federal-taxes.component';
import { ModelMyPayLocalTaxesFormComponent } from './local/local-taxes-form.component';
import type { LastRegularPaySetting, LocalTax, ModelledPayStatement } from './model-my-pay-api';
import { ModelMyPayHeaderComponent } from './model-my-pay-header.component';
import { PaySettingsAggregatorService } from './pay-settings-aggregator.service';
import { ModelMyPayResultsComponent } from './results/results.component';
import { ModelMyPayTakeHomeComponent } from './results/take-home-pay.component';
import { ModelMyPayDeductionsFormComponent } from './rows/deductions-form.component';
import { ModelMyPayEarningsFormComponent } from './rows/earnings-form.component';
import { ModelMyPayStateTaxesComponent } from './state/state-taxes.component';
import * as Model from './store/model-my-pay.actions';
import { ModelMyPayStore } from './store/model-my-pay.slice';

@Component({
  selector: 'pla-model-my-pay-detail',
  imports: [
    FooterButtonsComponent,
    ModelMyPayDeductionsFormComponent,
    ModelMyPayEarningsFormComponent,
    ModelMyPayFederalTaxesComponent,
    ModelMyPayHeaderComponent,
    ModelMyPayLocalTaxesFormComponent,
    ModelMyPayResultsComponent,
    ModelMyPayStateTaxesComponent,
    ModelMyPayTakeHomeComponent,
    PlaForms,
    PlaSharedModule,
  ],
  templateUrl: './model-my-pay-detail.component.html',
  host: { '[class.ion-page]': '!isWeb()' },
  styles: `
    .problem {
      margin: 0;
      padding: var(--zuv_ref_spacing_08) var(--pla-gap);
      border-block: var(--pla-line);
      background: var(--zuv_sys_color_surface_light);
      color: var(--zuv_sys_color_text_important_onLight);
      font-size: 0.875rem;
      text-align: center;
    }
  `,
})
export class ModelMyPayDetailComponent {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly translation = inject(TranslationService);
  private readonly aggregator = inject(PaySettingsAggregatorService);
  private readonly mmpCompanyDataService = inject(ModelMyPayCompanyData);
  private readonly messages = viewChild(FormMessagesDirective);
  private readonly content = viewChild.required(IonContent);

  readonly usaCountryCode = 'USA';
  /** The sections add their forms to it. */
  readonly form = new FormGroup({});
  readonly stateAbbreviation = signal('');
  readonly usingLatestStateTaxForm = signal(false);
  /**
   * Emits the local taxes with which a newly selected state starts. The constructor passes them to
   * the store.
   */
  readonly stateChanged = new Subject<LocalTax[]>();
  readonly onSubmitError$ = new Subject<{ showOnSubmitError: boolean }>();
  updatedPayStatement?: ModelledPayStatement;

  /**
   * A chosen company goes before the default one, and nothing is emitted until there is either.
   * `switchMap` drops the country of an earlier company that is still on its way, so id and
   * country belong together.
   */
  private readonly company$ = combineLatest([
    this.store.select(ModelMyPayStore.selectChosenCompanyId),
    this.mmpCompanyDataService.getDefaultCompanyId(),
  ]).pipe(
    map(([chosen, byDefault]) => chosen ?? byDefault),
    filter(Boolean),
    distinctUntilChanged(),
    switchMap(id => this.mmpCompanyDataService.getCompanyCountry(id).pipe(map(country => ({ id, country })))),
  );
  protected readonly isWeb = toSignal(inject(ModelMyPayConfig).isWeb().pipe(take(1)), { initialValue: false });
  protected readonly company = toSignal(this.company$);
  protected readonly companies = toSignal(this.mmpCompanyDataService.getAllCompanies(), { initialValue: [] });
  protected readonly model = this.store.selectSignal(ModelMyPayStore.selectModelMyPayState);
  protected readonly submitError = toSignal(this.onSubmitError$);
  private readonly isStateLoading = this.store.selectSignal(ModelMyPayStore.selectStateTaxInputsLoading);
  protected readonly hasStateFailed = this.store.selectSignal(ModelMyPayStore.selectStateLoadFailed);
  /** Without the state's form the result would leave out its elections. */
  protected readonly canCalculate = computed(
    () => !this.isStateLoading() && !this.hasStateFailed() && !this.model().calculation.loading,
  );
  /**
   * Starting over is offered only when there is a last pay to go back to.
   */
  protected readonly actions = computed<AppBarAction[]>(() =>
    this.model().lastRegularPaySetting
      ? [
          {
            label: { translationKey: 'mobile.pay.modelMyPay.startOver' },
            icon: 'refresh',
            handler: () => this.reloadPage(),
          },
        ]
      : [],
  );
  /**
   * Shows what `refusalOf` gets out of the error, or a general text about the connection if that
   * is nothing.
   */
  protected readonly calculationError = computed(() => {
    const { error } = this.model().calculation;
    if (!error) return null;
    return this.translation.instant('mobile.pay.modelMyPay.CalculateError', {
      error: refusalOf(error) ?? this.translation.instant('mobile.common.communicationHiccup'),
    });
  });

  constructor() {
    // Starting over replaces this component, and the old one must stop reacting to actions that
    // are meant for the new one.
    const actions = inject(Actions).pipe(takeUntilDestroyed());
    actions.pipe(ofType(Model.LoadModelSuccess)).subscribe(({ setting }) => {
      // Null for an employee without a last pay: no state is set and nothing more is loaded.
      if (!setting) return;
      // Set before the call, which then sees no change of state and doesn't emit `stateChanged`.
      // The first load thus leaves the local taxes alone.
      this.stateAbbreviation.set(setting.payStatement.stateAbbreviation);
      this.updateStateTaxInfo(this.stateAbbreviation());
    });
    actions.pipe(ofType(Model.CalculatePayStatementSuccess)).subscribe(() => void this.content().scrollToTop());
    // Only takes the notice away once the form is valid; showing it is up to `onSubmit`.
    this.form.statusChanges
      .pipe(filter(status => status === 'VALID'))
      .subscribe(() => this.onSubmitError$.next({ showOnSubmitError: false }));
    // Needs a loaded last pay. If that was in NY, a change to NJ clears the work address and the
    // local taxes, and a change back to NY restores those of the last pay.
    this.stateChanged.subscribe(localTaxes => {
      const { workAddress, payStatement } = this.model().lastRegularPaySetting!;
      const isOwnState = this.stateAbbreviation() === payStatement.stateAbbreviation;
      const own = { workAddress, localTaxes: payStatement.localTaxes };
      this.store.dispatch(Model.SetLocalTaxes(isOwnState ? own : { workAddress: null, localTaxes }));
    });
    // Loads for the first company only, since another one comes with a new component. The second
    // `take(1)` ends it after the first matching country, so that a repeated answer can't load the
    // model over the employee's entries. For other countries nothing is dispatched.
    this.company$
      .pipe(
        take(1),
        switchMap(({ id }) =>
          this.mmpCompanyDataService.getCompanyCountry(id).pipe(
            filter(country => country === this.usaCountryCode),
            map(() => id),
          ),
        ),
        take(1),
        takeUntilDestroyed(),
      )
      .subscribe(companyId => this.store.dispatch(Model.LoadModel({ companyId })));
  }

  /** Calculate. */
  async onSubmit(): Promise<void> {
    const { lastRegularPaySetting: setting, choices } = this.model();
    if (!setting || !this.canCalculate()) return;
    this.store.dispatch(Model.SetValidateFederalForm({ validate: true }));
    this.store.dispatch(Model.SetValidateStateForm({ validate: true }));
    // Only a form that has been changed can be refused. One that is invalid but untouched goes on
    // to the calculation.
    const isRefused = this.form.invalid && this.form.dirty;
    this.onSubmitError$.next({ showOnSubmitError: isRefused });
    if (isRefused) {
      this.messages()?.showErrors();
      return;
    }
    // The setting and the choices were read before the wait, so a change in the store meanwhile
    // doesn't get mixed into the statement.
    this.updatedPayStatement = await this.aggregator.updatePayStatement(
      setting,
      this.changedForms(setting),
      choices.taxCategories,
      setting.payStatement.deductions,
      this.usingLatestStateTaxForm(),
    );
    this.store.dispatch(Model.CalculatePayStatement({ payStatement: this.updatedPayStatement }));
  }

  /**
   * The form's values, without the tax forms that the employee hasn't changed: they can't show everything that may have
   * been elected. The form of another state, or one that was chosen instead of an older one, always counts.
   */
  private changedForms({ payStatement, outdatedStateForm }: LastRegularPaySetting): object {
    // With a last pay in NY, NY still selected and no outdated form, the state forms count only if
    // they are dirty. With NJ selected they count even when untouched.
    const isOwnStateForm = !outdatedStateForm && this.stateAbbreviation() === payStatement.stateAbbreviation;
    const own = ['federalTaxesForm', ...(isOwnStateForm ? ['stateTaxesForm', 'stateW4Form'] : [])];
    // Unlike `value`, `getRawValue` includes disabled controls.
    const values = Object.entries(this.form.getRawValue());
    // Sections that aren't named in `own` pass whether they are dirty or not.
    return Object.fromEntries(values.filter(([name]) => !own.includes(name) || this.form.get(name)?.dirty));
  }

  protected viewDetails(): void {
    // The import loads the page's code only when it is opened.
    void this.forms.open(() => import('./results/pay-details.page').then(file => file.ModelMyPayPayDetailsPage));
  }

  /**
   * Dispatches the three loads even if the state is the same, so a call with the current state
   * repeats them without touching the local taxes.
   */
  updateStateTaxInfo(stateAbbreviation: string): void {
    this.store.dispatch(Model.LoadStateTaxInputs({ stateAbbreviation }));
    this.store.dispatch(Model.LoadStateFilingStatuses({ stateAbbreviation }));
    this.store.dispatch(Model.LoadCounties({ stateAbbreviation }));
    // The old state has to be read before the signal is set, and the signal set before
    // `stateChanged` emits: its subscriber runs at once and reads the new state from the signal.
    const before = this.stateAbbreviation();
    this.stateAbbreviation.set(stateAbbreviation);
    if (before !== stateAbbreviation) this.stateChanged.next([]);
  }

  onCompanyChanged(companyId: string | null): void {
    // A reload throws away all entries, so it is skipped for null and for the company that is
    // already shown.
    if (companyId && companyId !== this.company()?.id) this.store.dispatch(Model.ReloadModelMyPayDetail(companyId));
  }

  reloadPage(): void {
    this.store.dispatch(Model.ReloadModelMyPayDetail());
  }

  /** Counts as a change, so that a new form is checked before the calculation: it may still be empty. */
  protected onTaxFormSwapped(): void {
    this.store.dispatch(Model.TaxFormSwapped());
    // Marks the whole form but not the sections in it, so `changedForms` still leaves out a
    // federal form that wasn't touched.
    this.form.markAsDirty();
    // An earlier notice was about the form that has just been replaced.
    this.onSubmitError$.next({ showOnSubmitError: false });
  }
}
