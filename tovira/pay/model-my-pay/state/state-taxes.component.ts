/*
 * Decides which state withholding form to show and with what values. Signals from the store and
 * the two inputs flow through computed signals: first whether the state is that of the last pay,
 * then the elections and the outdated form, and from these the setup, the input values and the
 * visible sections. Two choices of the user, trying the new form and following the federal
 * elections, live in linked signals that start over with another state. Effects copy the result
 * into the small form and tell the parent which version is in use.
 */
import { Component, computed, effect, inject, input, linkedSignal, output } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { Store } from '@ngrx/store';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { ModelMyPayPost2020FederalStateFormComponent } from '../federal/post-2020-form.component';
import { TryNewFormBannerComponent } from '../federal/try-new-form-banner.component';
import type { FederalTaxSettings, LastRegularPaySetting, StateTaxInfoSetup } from '../model-my-pay-api';
import { ModelSelectComponent } from '../model-select.component';
import { SetValidateStateForm } from '../store/model-my-pay.actions';
import { ModelMyPayStore } from '../store/model-my-pay.slice';
import { ModelMyPayStateTaxFormComponent } from './state-tax-form.component';
import { mapTaxSettingsToTaxInputs, USE_FEDERAL_SETTINGS } from './state-tax-inputs';

/** The work state and its withholding: on the state's own form, old or new, or by the W-4. */
@Component({
  selector: 'pla-model-my-pay-state-taxes',
  imports: [
    ModelMyPayPost2020FederalStateFormComponent,
    ModelMyPayStateTaxFormComponent,
    ModelSelectComponent,
    PlaForms,
    PlaSharedModule,
    TryNewFormBannerComponent,
  ],
  templateUrl: './state-taxes.component.html',
  styleUrl: '../model-form.css',
})
export class ModelMyPayStateTaxesComponent {
  private readonly store = inject(Store);

  readonly setting = input.required<LastRegularPaySetting>();
  readonly stateAbbreviation = input.required<string>();
  /** Also emits the same state again, to retry after a failure. */
  readonly stateSelected = output<string>();
  readonly stateTaxFormSwapped = output();
  readonly usingLatestStateTaxForm = output<boolean>();

  readonly form = new FormGroup({ stateAbbreviation: new FormControl(''), useFederalElections: new FormControl(true) });
  readonly stateTaxInputsLoading = this.store.selectSignal(ModelMyPayStore.selectStateTaxInputsLoading);
  readonly stateFilingStatuses = this.store.selectSignal(ModelMyPayStore.selectStateFilingStatuses);
  readonly validateStateForm = this.store.selectSignal(ModelMyPayStore.selectValidateStateForm);
  protected readonly hasFailed = this.store.selectSignal(ModelMyPayStore.selectStateLoadFailed);
  private readonly latestSetup = this.store.selectSignal(ModelMyPayStore.selectStateTaxInfoSetup);
  private readonly choices = this.store.selectSignal(ModelMyPayStore.selectChoices);
  protected readonly states = computed(() =>
    this.choices().states.map(({ abbreviation, name }) => ({ value: abbreviation, label: { value: name } })),
  );

  /** The user has elections only for the state of the last pay. */
  private readonly isOwnState = computed(
    () => this.stateAbbreviation() === this.setting().payStatement.stateAbbreviation,
  );
  private readonly elections = computed(() =>
    this.isOwnState() ? this.setting().payStatement.stateTaxSettings : null,
  );
  /**
   * An outdated form belongs to the state of the last pay, so another state goes straight to the
   * latest setup.
   */
  private readonly outdatedForm = computed(() => (this.isOwnState() ? this.setting().outdatedStateForm : null));
  /**
   * Choosing another state sets this back to false, so coming back to the own state shows its old
   * form first.
   */
  private readonly triesNewForm = linkedSignal({ source: this.stateAbbreviation, computation: () => false });
  private readonly usesFederal = linkedSignal({
    source: this.stateAbbreviation,
    // Without elections the federal ones are followed. Elections that say true or false are taken
    // at their word, and elections that leave the field out give false.
    computation: () => this.elections()?.useFederalElections ?? !this.elections(),
  });
  /** What the employee has chosen in addition to the federal elections. */
  protected readonly additionalWithholding = computed(
    () => this.usesFederal() && this.elections()?.useFederalElections && this.elections()?.additionalWithholding,
  );

  /**
   * At most one of the two is true, and neither is when there is no outdated form.
   */
  readonly currentBannerState = computed(() => ({
    showTryNewBanner: !!this.outdatedForm() && !this.triesNewForm(),
    showReturnToOldForm: !!this.outdatedForm() && this.triesNewForm(),
  }));
  /**
   * Shows the outdated form until the user tries the new one. The latest setup may have no value
   * yet, and then there is nothing to fill with elections.
   */
  readonly currentStateTaxInfoSetup = computed(() => {
    const outdated = this.outdatedForm();
    const shown = outdated && !this.triesNewForm() ? outdated : this.latestSetup().value;
    return shown && this.withElections(shown);
  });
  readonly currentStateTaxInputValues = computed(() =>
    mapTaxSettingsToTaxInputs(this.currentStateTaxInfoSetup()?.stateTaxInputs, this.elections()),
  );
  /**
   * The outdated form is read-only and hides the whole federal section. Otherwise the section
   * depends on the form itself, which must contain the `UseFederalSettings` input. The own state
   * then gets the radio group and any other state the checkbox, never both.
   */
  readonly currentFormState = computed(() => {
    const isReadOnly = this.currentBannerState().showTryNewBanner;
    const showFederalTaxSection =
      !isReadOnly && this.currentStateTaxInputValues().some(({ id }) => id === USE_FEDERAL_SETTINGS);
    return {
      isReadOnly,
      showFederalTaxSection,
      isUseFederalElection: this.usesFederal(),
      showUseFederalRadioGroup: showFederalTaxSection && this.isOwnState(),
      showUseFederalCheckbox: showFederalTaxSection && !this.isOwnState(),
      showFederalElectionsControls: showFederalTaxSection && !this.usesFederal(),
    };
  });

  constructor() {
    // Also runs once at the start, so the parent learns the version without any action by the
    // user.
    effect(() => this.usingLatestStateTaxForm.emit(!this.currentBannerState().showTryNewBanner));
    effect(() => {
      const { stateAbbreviation, useFederalElections } = this.form.controls;
      // The select reports each value that is set here as if the user had chosen it.
      if (stateAbbreviation.value !== this.stateAbbreviation()) stateAbbreviation.setValue(this.stateAbbreviation());
      // `setValue` doesn't mark the control as dirty. Only `updateUseSameFederalElections` does,
      // which keeps a change by the user apart from this copying.
      useFederalElections.setValue(this.usesFederal());
    });
  }

  showLatestPrimaryTaxForm(): void {
    this.swapForm(true);
  }

  showPreviousPrimaryTaxForm(): void {
    this.swapForm(false);
  }

  /**
   * A repeated value is ignored, so it neither marks the form as dirty nor resets the validation.
   * For a new value it is enough to set the signal, as the effect carries it to the control.
   */
  updateUseSameFederalElections(useSame: boolean): void {
    if (useSame === this.usesFederal()) return;
    this.usesFederal.set(useSame);
    this.form.controls.useFederalElections.markAsDirty();
    this.resetFormValidation();
  }

  /**
   * Null means that there are no separate elections to fill in: either none are known or they
   * follow the federal ones. `exempt` is passed on a second time under the name that the federal
   * settings use.
   */
  getFollowsFederalTaxSettingsValues(): Partial<FederalTaxSettings> | null {
    const elections = this.elections();
    return elections && !elections.useFederalElections ? { ...elections, exemptFromIncomeTax: elections.exempt } : null;
  }

  resetFormValidation(): void {
    this.store.dispatch(SetValidateStateForm({ validate: false }));
  }

  /**
   * The signal changes before the event goes out, so a parent that reads the state in its handler
   * already sees the new version.
   */
  private swapForm(triesNewForm: boolean): void {
    this.triesNewForm.set(triesNewForm);
    this.resetFormValidation();
    this.stateTaxFormSwapped.emit();
  }

  /**
   * Looks for each value in the named settings, then in `otherInputs`, and last in the input's own
   * default. An elected 0 or false wins over the default, as only null and undefined fall through.
   * The inputs are copied because the setup comes from the store and must not be changed.
   */
  private withElections({ stateTaxInputs }: StateTaxInfoSetup): StateTaxInfoSetup {
    const values = mapTaxSettingsToTaxInputs(stateTaxInputs, this.elections());
    const elected = (id: string) => values.find(entry => entry.id === id)?.value ?? this.elections()?.otherInputs?.[id];
    return {
      stateTaxInputs: stateTaxInputs.map(one => ({ ...one, defaultValue: elected(one.id) ?? one.defaultValue })),
    };
  }
}
