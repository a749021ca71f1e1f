/*
 * Drives the 2020 W-4 form, including which questions are visible, which are required and which
 * values are derived. Saved settings are loaded first, and subscriptions set up afterwards keep
 * the controls consistent: a changed answer clears what depends on it, and the filing status code
 * and the dependent amount are recalculated. Validators are renewed whenever an answer changes
 * what is required. Whether errors are marked is up to the parent, which is asked through
 * resetFormValidation to stop marking them.
 */
import { Component, computed, inject, input, output, type OnInit } from '@angular/core';
import { FormControl, Validators, type AbstractControl, type FormGroup } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { injectRememberPage } from '@frame/navigation/inject-page';
import { ModalController, oneAtATime } from '@frame/ui/overlays';
import { escapeHtml, MarkupAlertService, PlaForms, PlaSharedModule } from '@tovira/ui';
import { merge, startWith } from 'rxjs';
import { NO_FILING_STATUS, type FederalTaxSettings, type FilingStatus } from '../model-my-pay-api';
import { ModelSelectComponent } from '../model-select.component';
import {
  claimedDependentsTotal,
  createW4Form,
  formValueOf,
  MAX_CLAIMED_AMOUNT,
  type DependentOperands,
} from './w4-form';
import { YesNoQuestionComponent } from './yes-no-question.component';

/**
 * Answers that lose their meaning when the exemption or the filing status changes; null stands for
 * a yes/no question not answered yet. The filing status and hasTwoJobs are left out because the
 * two callers treat them differently.
 */
const CLEARED = {
  qualifyingChildren: 0,
  otherDependents: 0,
  otherTaxCredits: 0,
  dependentAmount: 0,
  otherIncome: 0,
  deductionAmount: 0,
  additionalWithholding: 0,
  hasIncomeUnder: null,
  hasMultipleJobs: null,
};

/** The W-4 of 2020 and later, also for states that use it. */
@Component({
  selector: 'pla-model-my-pay-post-2020-federal-state-form',
  imports: [ModelSelectComponent, PlaForms, PlaSharedModule, YesNoQuestionComponent],
  templateUrl: './post-2020-form.component.html',
  styleUrl: '../model-form.css',
})
export class ModelMyPayPost2020FederalStateFormComponent implements OnInit {
  private readonly alerts = inject(MarkupAlertService);
  private readonly modals = inject(ModalController);
  private readonly translation = inject(TranslationService);
  private readonly rememberPage = injectRememberPage();

  readonly isState = input(false);
  readonly filingStatuses = input.required<readonly FilingStatus[]>();
  /**
   * When this is absent the form keeps the defaults of createW4Form, with the income tax question
   * unanswered.
   */
  readonly taxSettings = input<Partial<FederalTaxSettings> | null>();
  readonly federalW4Pdf = input<ArrayBuffer | null>();
  /** Errors are marked only while this is true. */
  readonly validateW4Form = input(false);
  readonly resetFormValidation = output();

  readonly form = createW4Form();
  protected readonly controls = this.form.controls;
  protected readonly maxAmount = MAX_CLAIMED_AMOUNT;
  protected readonly statusOptions = computed(() =>
    this.filingStatuses().map(({ filingStatusCode, text }) => ({ value: filingStatusCode, label: { value: text } })),
  );

  readonly showViewOnlyW4Pdf = oneAtATime(async () => {
    // Taken before the import, because the employee may leave the page while it is loading; the
    // check after it then stops the modal from opening over another page.
    const isPageShown = this.rememberPage();
    const { ModelMyPayPdfViewerModal } = await import('./pdf-viewer.modal');
    if (!isPageShown()) return;
    const pdfTitle = 'mobile.pay.keyword.w_4';
    const modal = await this.modals.create({
      component: ModelMyPayPdfViewerModal,
      componentProps: { pdfTitle, pdfArray: this.federalW4Pdf() },
      cssClass: 'fullscreen-modal',
      htmlAttributes: { 'aria-label': this.translation.instant(pdfTitle) },
    });
    await modal.present();
  });

  /**
   * The comparison with false is strict: null means the exemption question is still open, and that
   * must hide the later questions just as an exemption does.
   */
  get showMoreThanOneJob(): boolean {
    return this.controls.exemptFromIncomeTax.value === false && !!this.controls.selectorFilingStatus.value;
  }

  /**
   * Compares with null because "No" is an answer too and must reveal the next part.
   */
  get showClaimDependentsAndOtherAdjustments(): boolean {
    return this.showMoreThanOneJob && this.controls.hasMultipleJobs.value !== null;
  }

  get showSpouseText(): boolean {
    return !!this.chosenStatus()?.hasSpouse;
  }

  ngOnInit(): void {
    const {
      exemptFromTaxes,
      exemptFromIncomeTax,
      hasMultipleJobs,
      hasTwoJobs,
      hasIncomeUnder,
      qualifyingChildren,
      otherDependents,
      otherTaxCredits,
    } = this.controls;
    const settings = this.taxSettings();
    // Has to come before the subscriptions below. Otherwise loading a saved exemption would run
    // exemptFromFedTax, which blanks the filing status that was just filled in.
    if (settings) this.form.patchValue(formValueOf(settings, this.filingStatuses()));
    // The cast is needed because followsFederal is not part of the typed form; the control exists
    // just for states and starts out as true.
    if (this.isState()) (this.form as FormGroup).addControl('followsFederal', new FormControl(true));
    this.setValidators();
    this.setFilingStatusCode();
    // Switching the general exemption off also clears its two parts, so a hidden choice can't
    // remain set.
    exemptFromTaxes.valueChanges.subscribe(
      isOn => isOn || this.form.patchValue({ socTaxExempt: false, medicareTaxExempt: false }),
    );
    exemptFromIncomeTax.valueChanges.subscribe(isExempt => this.exemptFromFedTax(!!isExempt));
    // Fields that an answer hides must no longer count.
    hasMultipleJobs.valueChanges.subscribe(answer => answer === false && hasTwoJobs.setValue(false));
    // The strict check ignores the null that CLEARED sets. Zeroing both counts fires their
    // valueChanges, so the total below is updated too: 2 children plus 300 of other credits falls
    // to 300.
    hasIncomeUnder.valueChanges.subscribe(
      answer => answer === false && this.form.patchValue({ qualifyingChildren: 0, otherDependents: 0 }),
    );
    merge(qualifyingChildren.valueChanges, otherDependents.valueChanges, otherTaxCredits.valueChanges).subscribe(() =>
      this.updateDependentAmount(),
    );
  }

  /**
   * Keeps federalFilingStatus in step with the two controls it is derived from. The startWith
   * makes it run once immediately, so the code is also right for loaded settings that nobody
   * edits.
   */
  setFilingStatusCode(): void {
    const { selectorFilingStatus, hasTwoJobs, federalFilingStatus } = this.controls;
    merge(selectorFilingStatus.valueChanges, hasTwoJobs.valueChanges)
      .pipe(startWith(null))
      .subscribe(() => {
        // If the chosen status 'M' has the two-jobs code 'M2', the result is 'M2' when hasTwoJobs
        // is true and 'M' otherwise. With no status chosen it is NO_FILING_STATUS.
        const twoJobsCode = hasTwoJobs.value && this.chosenStatus()?.twoJobsFilingStatusCode;
        federalFilingStatus.setValue(twoJobsCode || selectorFilingStatus.value || NO_FILING_STATUS);
      });
  }

  /**
   * Applies the answer to the income tax question. An exemption empties the filing status and all
   * answers that follow from it, while a "No" leaves them as they are.
   */
  exemptFromFedTax(isExempt: boolean): void {
    const { exemptFromIncomeTax, selectorFilingStatus, hasMultipleJobs } = this.controls;
    // Without emitEvent set to false, this would fire the subscription in ngOnInit that calls this
    // method, and the two would call each other endlessly.
    exemptFromIncomeTax.setValue(isExempt, { emitEvent: false });
    exemptFromIncomeTax.markAsDirty();
    if (isExempt) {
      this.form.patchValue({ ...CLEARED, selectorFilingStatus: '', hasTwoJobs: false });
      selectorFilingStatus.markAsPristine();
      hasMultipleJobs.markAsPristine();
    }
    // Runs last because it reads the values changed above; after an exemption neither question is
    // required.
    this.setValidators();
  }

  /**
   * Keeps the newly chosen status but restarts the questions after it. Setting hasTwoJobs to null
   * makes the derived code fall back to the status's own code. The reset event keeps the question
   * about multiple jobs, now empty and required again, from being marked as an error straight
   * away.
   */
  onFilingStatusChange(): void {
    this.form.patchValue({ ...CLEARED, hasTwoJobs: null });
    this.controls.hasMultipleJobs.markAsPristine();
    this.setValidators();
    this.resetFormValidation.emit();
  }

  getDependentAmountOperandFields(): DependentOperands & { allValuesNullOrUndefined: boolean } {
    // getRawValue reads each control directly. The group's own value is refreshed after a child's
    // valueChanges has fired, so using it here would miss the number just entered.
    const { qualifyingChildren, otherDependents, otherTaxCredits } = this.form.getRawValue();
    const operands = { qualifyingChildren, otherDependents, otherTaxCredits };
    // The loose comparison matches both null and undefined, while an entered 0 counts as a value.
    return { ...operands, allValuesNullOrUndefined: Object.values(operands).every(value => value == null) };
  }

  showFedIncomeTaxInfo(): void {
    this.explain('mobile.pay.modelMyPay.areSubjectToFedTax', [
      'mobile.pay.modelMyPay.lastYearNoFedTaxWitheld',
      'mobile.pay.modelMyPay.thisYearNoFedTaxWitheld',
    ]);
  }

  showStateIncomeTaxInfo(): void {
    this.explain('mobile.pay.modelMyPay.areSubjectToStateTax', [
      'mobile.pay.modelMyPay.lastYearNoStateTaxWithheld',
      'mobile.pay.modelMyPay.thisYearNoStateTaxWithheld',
    ]);
  }

  protected isMarked(control: AbstractControl): boolean {
    return this.validateW4Form() && !!control.errors;
  }

  private chosenStatus(): FilingStatus | undefined {
    return this.filingStatuses().find(
      ({ filingStatusCode }) => filingStatusCode === this.controls.selectorFilingStatus.value,
    );
  }

  private setValidators(): void {
    // Angular doesn't recheck a control when its validators are replaced, so
    // updateValueAndValidity is needed for errors to appear or vanish.
    const require = (control: AbstractControl, isRequired: boolean) => {
      control.setValidators(isRequired ? Validators.required : null);
      control.updateValueAndValidity();
    };
    // A question is required just while it applies: the filing status once the employee has said
    // they are not exempt, and the question about jobs once a status has been chosen as well.
    require(this.controls.selectorFilingStatus, this.controls.exemptFromIncomeTax.value === false);
    require(this.controls.hasMultipleJobs, this.showMoreThanOneJob);
  }

  /**
   * Replaces the amount with the sum of its three parts, at the rates for the current year on the
   * device's clock. Any total set before is overwritten, which is why formValueOf moves a bare
   * total into one of the parts.
   */
  private updateDependentAmount(): void {
    const operands = this.getDependentAmountOperandFields();
    const { dependentAmount } = this.controls;
    dependentAmount.setValue(
      operands.allValuesNullOrUndefined ? 0 : claimedDependentsTotal(operands, new Date().getFullYear()),
    );
  }

  private explain(question: string, conditions: string[]): void {
    const text = (key: string) => this.translation.instant(key);
    const paragraphs = [
      text('mobile.pay.modelMyPay.selectNoIfBothAreTrue'),
      ...conditions.map(key => `- ${text(key)}`),
    ];
    // The message is markup, so each translated text is escaped before it is wrapped in a
    // paragraph; a "<" in a translation would otherwise be read as a tag.
    void this.alerts.show({
      header: text(question),
      message: paragraphs.map(paragraph => `<p>${escapeHtml(paragraph)}</p>`).join(''),
    });
  }
}
