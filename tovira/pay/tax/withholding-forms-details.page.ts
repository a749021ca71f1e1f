/*
 * Shows one submitted form, found in the store by the id from the route, with its amounts and, if
 * it has one, its PDF. The form is looked up in the history first and then among the current
 * forms. If neither has it, the page loads them all, and the signals fill in the page when the
 * answers arrive. The country has to be known too before anything is shown.
 */
import { Component, computed, inject, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import { PayMoneyPipe } from '../shared/pay-money.pipe';
import { PayPdfService } from '../shared/pay-pdf.service';
import { injectCountryCode } from './tax-country';
import type { WithholdingForm } from './tax-forms-api';
import { LoadHistoryPdf, LoadWithholdingForms } from './tax-forms.actions';
import * as Select from './tax-forms.slice';

/**
 * Pairs each field with its label, in the order of the rows on the page. `as const` keeps the
 * field names literal, so the compiler checks them against WithholdingForm.
 */
const AMOUNTS = [
  ['totalClaimAmount', 'mobile.forms.totalClaimAmount'],
  ['dependentAmount', 'pellora.ClaimedDependentsTotal'],
  ['otherIncome', 'pellora.OtherIncome'],
  ['deductionAmount', 'pellora.DeductionAmount'],
  ['additionalAmount', 'mobile.forms.additionalAmount'],
] as const;

/** What a submitted form declares. */
@Component({
  selector: 'pla-withholding-forms-details-page',
  imports: [PayMoneyPipe, PlaSharedModule],
  template: `
    <ion-header>
      <pla-app-bar
        [defaultHref]="isUsa() ? '/withholding-forms-usa' : '/withholding-forms-canada'"
        [pageTitle]="formDetails()?.formLabel ?? 'pellora.MobilePayTax' | translate" />
    </ion-header>
    <ion-content>
      <pla-infinite-list
        lblEmptyToken="mobile.forms.noFormsAvailable"
        lblErrorToken="mobile.tax.formsDidntLoad"
        [wrapInCard]="false"
        [items]="countryCode() && formDetails()"
        [loading]="loading() || !countryCode()"
        [error]="error()"
        (reload)="load()">
        @if (formDetails(); as form) {
          <pla-section-heading [label]="form.formName" />
          <div class="pla-surface pla-divided">
            <pla-detail [label]="'mobile.forms.dateSubmitted' | translate">{{
              form.effectiveDate | plaDate
            }}</pla-detail>
            @if (form.filingStatus) {
              <pla-detail [label]="'mobile.forms.filingStatus' | translate">{{ form.filingStatus }}</pla-detail>
            }
            @if (form.isExempt) {
              <pla-detail [label]="'mobile.forms.exempt' | translate">{{ 'pellora.Yes' | translate }}</pla-detail>
            }
            @if (form.allowancesCount !== undefined && form.allowancesCount !== null) {
              <pla-detail [label]="'pellora.Allowances' | translate">{{ form.allowancesCount }}</pla-detail>
            }
            @for (row of amounts(); track row.label) {
              <pla-detail [label]="row.label | translate">{{
                row.amount | payMoney: { currencyCode: isUsa() ? 'USD' : 'CAD' } | async
              }}</pla-detail>
            }
          </div>
          @if (form.formEngineRoute) {
            <div class="pla-buttons">
              <zuv-button (zuvMenuTrigger)="viewPdf(form)">{{ 'mobile.forms.viewPdf' | translate }}</zuv-button>
            </div>
          } @else {
            <p class="pla-note">{{ 'mobile.forms.noPdf' | translate }}</p>
          }
        }
      </pla-infinite-list>
    </ion-content>
  `,
})
export class WithholdingFormsDetailsPage implements OnInit {
  private readonly store = inject(Store);
  private readonly pdfs = inject(PayPdfService);
  /**
   * Read once, when the page is created, and the selector below is built with it. Another id
   * therefore needs a new page instance.
   */
  private readonly formId = inject(ActivatedRoute).snapshot.paramMap.get('formId') ?? '';

  protected readonly countryCode = toSignal(injectCountryCode());
  private readonly historyEntry = this.store.selectSignal(
    Select.getWithholdingFormHistoryEntry({ formId: this.formId }),
  );
  private readonly currentForms = this.store.selectSignal(Select.getAllCurrentWithholdingForms);
  /** A form in force may not be in the history, such as one that the HR department has entered. */
  protected readonly formDetails = computed(
    () => this.historyEntry() ?? this.currentForms().find(({ formId }) => formId === this.formId),
  );
  /**
   * The form's own family comes first, since an employee may work in both countries: a td1 form
   * shows its amounts in CAD even if their company is in the USA. The company's country only
   * decides while there is no form.
   */
  protected readonly isUsa = computed(() =>
    this.formDetails() ? this.formDetails()!.family === 'w4' : this.countryCode() === 'USA',
  );
  /**
   * Progress and error are those of the history only, although the form may come from the current
   * forms, which load separately.
   */
  protected readonly loading = this.store.selectSignal(Select.getWithholdingFormsHistoryLoading);
  protected readonly error = this.store.selectSignal(Select.getWithholdingFormsHistoryError);
  /**
   * The check is for a number and not for a truthy value, so a declared 0 gets its row: with
   * `otherIncome` 0 and `dependentAmount` null, only the first is listed.
   */
  protected readonly amounts = computed(() =>
    AMOUNTS.map(([field, label]) => ({ label, amount: this.formDetails()?.[field] })).filter(
      ({ amount }) => typeof amount === 'number',
    ),
  );

  /**
   * Someone who comes from a list has the form in the store already, so no request is made.
   * Opening the page by its address finds an empty store and loads the forms.
   */
  ngOnInit(): void {
    if (!this.formDetails()) this.load();
  }

  /**
   * Hands over a stream of the PDF's state and a function that requests it, so this method itself
   * loads nothing.
   */
  viewPdf({ formId, formName, effectiveDate, family }: WithholdingForm): void {
    void this.pdfs.show({
      title: formName,
      date: effectiveDate,
      pdf$: this.store.select(Select.getWithholdingFormHistoryPdf({ historyId: formId })),
      // The same `formId` is used here and in the selector above. With different ids the PDF would
      // be filed where `pdf$` doesn't look.
      load: () => this.store.dispatch(LoadHistoryPdf({ id: formId, family })),
    });
  }

  /**
   * Also the list's retry. The action has no id, so it fetches all the forms again, not just this
   * one.
   */
  protected load(): void {
    this.store.dispatch(LoadWithholdingForms());
  }
}
