/*
 * Connects the federal tax forms to the store and the API. The store holds whether the employee
 * wants to try the new form and whether errors should be marked; combined with the saved settings,
 * this selects which of two child forms is rendered. Both children report back through events,
 * which become store actions here. The W-4 PDF is loaded for the current tenant and given to
 * whichever child is shown.
 */
import { AsyncPipe } from '@angular/common';
import { Component, computed, inject, input, output } from '@angular/core';
import { tenantId$ } from '@frame/contracts';
import { Store } from '@ngrx/store';
import { catchError, filter, of, switchMap } from 'rxjs';
import { ModelMyPayApi } from '../contracts';
import type { FederalTaxSettings, FilingStatus } from '../model-my-pay-api';
import { SetValidateFederalForm, ToggleFederalTaxForm } from '../store/model-my-pay.actions';
import { ModelMyPayStore } from '../store/model-my-pay.slice';
import { ModelMyPayCurrentElectionsFormComponent } from './current-elections-form.component';
import { ModelMyPayTryNewFederalFormComponent } from './try-new-federal-form.component';

@Component({
  selector: 'pla-model-my-pay-federal-taxes',
  imports: [AsyncPipe, ModelMyPayCurrentElectionsFormComponent, ModelMyPayTryNewFederalFormComponent],
  template: `
    @if (tryNewW4()) {
      <pla-model-my-pay-try-new-federal-form
        [federal2020FilingStatuses]="federal2020FilingStatuses()"
        [federalW4PdfArray]="federalW4PdfArray$ | async"
        [validateW4FederalForm]="validateW4FederalForm()"
        (showOldForm)="swapForm()"
        (resetFormValidation)="resetFormValidation()" />
    } @else {
      <pla-model-my-pay-federal-taxes-form-updated
        [federalTaxSettings]="federalTaxSettings()"
        [pre2020federalFilingStatuses]="federalFilingStatuses()"
        [post2020federalFilingStatuses]="federal2020FilingStatuses()"
        [federalW4PdfArray]="federalW4PdfArray$ | async"
        [validateW4FederalForm]="validateW4FederalForm()"
        (showNewForm)="swapForm()"
        (resetFormValidation)="resetFormValidation()" />
    }
  `,
})
export class ModelMyPayFederalTaxesComponent {
  /**
   * Must stay above the selectSignal fields, since field initialisers run in order and those read
   * the store while the instance is being built.
   */
  private readonly store = inject(Store);
  /**
   * Failures of the PDF request are caught inside the switchMap below, so they end just the inner
   * stream, and a later tenant id still triggers a new download.
   */
  private readonly mmpApi = inject(ModelMyPayApi);

  readonly federalTaxSettings = input.required<FederalTaxSettings | null>();
  readonly federalFilingStatuses = input.required<readonly FilingStatus[]>();
  readonly federalTaxFormSwapped$ = output();

  /** Empty if the form couldn't be loaded; only the viewer shows that error. */
  readonly federalW4PdfArray$ = inject(tenantId$).pipe(
    filter(Boolean),
    switchMap(tenantId => this.mmpApi.getCurrentW4Pdf(tenantId).pipe(catchError(() => of(new ArrayBuffer(0))))),
  );
  readonly federal2020FilingStatuses = this.store.selectSignal(ModelMyPayStore.selectFederal2020FilingStatuses);
  readonly validateW4FederalForm = this.store.selectSignal(ModelMyPayStore.selectValidateW4FederalForm);
  private readonly tryNewFederalForm = this.store.selectSignal(ModelMyPayStore.selectTryNewFederalForm);
  /**
   * The store flag alone is not enough. If it is true but the saved settings already have
   * has2020FederalW4, this is false, and the other child shows the 2020 form filled with those
   * settings. The same holds when the settings are null.
   */
  readonly tryNewW4 = computed(() => {
    const settings = this.federalTaxSettings();
    return this.tryNewFederalForm() && !!settings && !settings.has2020FederalW4;
  });

  /**
   * Both child forms read the same validation flag, so it is cleared along with the swap;
   * otherwise errors asked for on one form would be marked on the other at once. The parent is
   * told last, after both actions have been dispatched.
   */
  swapForm(): void {
    this.store.dispatch(ToggleFederalTaxForm());
    this.resetFormValidation();
    this.federalTaxFormSwapped$.emit();
  }

  resetFormValidation(): void {
    this.store.dispatch(SetValidateFederalForm({ validate: false }));
  }
}
