/*
 * Chooses between two views of an employee's federal withholding. Without settings, or with
 * has2020FederalW4 set, it embeds the shared 2020 form and passes that form's reset event upwards.
 * Otherwise it lists the older elections as text, under a banner that offers the new form. The
 * decision to swap forms stays with the parent, which listens to showNewForm.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { TranslationService } from '@frame/language';
import { PlaSharedModule } from '@tovira/ui';
import type { FederalTaxSettings, FilingStatus } from '../model-my-pay-api';
import { ModelMyPayPost2020FederalStateFormComponent } from './post-2020-form.component';
import { TryNewFormBannerComponent } from './try-new-form-banner.component';

/** Shows the elections on a W-4 from before 2020, which can't be changed. */
@Component({
  selector: 'pla-model-my-pay-federal-taxes-form-updated',
  imports: [ModelMyPayPost2020FederalStateFormComponent, PlaSharedModule, TryNewFormBannerComponent],
  template: `
    @let settings = federalTaxSettings();
    @if (!settings || settings.has2020FederalW4) {
      <pla-model-my-pay-post-2020-federal-state-form
        [taxSettings]="settings"
        [filingStatuses]="post2020federalFilingStatuses()"
        [federalW4Pdf]="federalW4PdfArray()"
        [validateW4Form]="validateW4FederalForm()"
        (resetFormValidation)="handleResetFormValidation()" />
    } @else {
      <pla-try-new-form-banner (tryNewForm)="showNewForm.emit()">
        {{ 'mobile.pay.modelMyPay.thereIsANewW4Form' | translate }}<br /><br />{{
          'mobile.pay.modelMyPay.toViewUpdatesOnFedTaxTryNewForm' | translate
        }}
      </pla-try-new-form-banner>
      <h3>{{ 'mobile.pay.modelMyPay.currentElections' | translate }}</h3>
      <pla-detail [label]="'pellora.FederalFilingStatus' | translate">{{ filingStatusText() }}</pla-detail>
      <pla-detail [label]="'mobile.pay.modelMyPay.totalAllowancesClaimed' | translate">{{
        settings.allowances ?? 0
      }}</pla-detail>
      <pla-detail [label]="'mobile.pay.modelMyPay.AdditionalWithholding' | translate">{{
        settings.additionalWithholding ?? 0 | plaCurrency | async
      }}</pla-detail>
      <pla-detail [label]="'mobile.pay.modelMyPay.exemptFrom' | translate">{{
        (taxesExemptedText() | plaListFormatter) || ('pellora.None' | translate)
      }}</pla-detail>
    }
  `,
  styleUrl: '../model-form.css',
})
export class ModelMyPayCurrentElectionsFormComponent {
  private readonly translation = inject(TranslationService);

  /** Null for employees without any elections. */
  readonly federalTaxSettings = input.required<FederalTaxSettings | null>();
  /**
   * Used to find the text for the read-only filing status, while the post-2020 list below supplies
   * the choices of the embedded form. The two lists must not be swapped, because the codes are
   * looked up in one specific list.
   */
  readonly pre2020federalFilingStatuses = input.required<readonly FilingStatus[]>();
  readonly post2020federalFilingStatuses = input.required<readonly FilingStatus[]>();
  readonly federalW4PdfArray = input<ArrayBuffer | null>();
  readonly validateW4FederalForm = input(false);
  readonly showNewForm = output();
  readonly resetFormValidation = output();

  /**
   * Builds the list of taxes the employee is exempt from. With no exemption the list is empty, and
   * the template falls back to the translated "None".
   */
  readonly taxesExemptedText = computed(() => {
    // The empty object lets the destructuring work when the settings are null; all three flags are
    // then undefined.
    const { exemptFromIncomeTax, socTaxExempt, medicareTaxExempt } = this.federalTaxSettings() ?? {};
    // Each entry is either a translation key or the falsy flag itself.
    const keys = [
      exemptFromIncomeTax && 'mobile.pay.modelMyPay.federalIncomeTax',
      socTaxExempt && 'mobile.pay.modelMyPay.socialSecurity',
      medicareTaxExempt && 'mobile.pay.modelMyPay.employeeMedicare',
    ];
    // Returning an empty array makes flatMap drop the falsy entries. If just socTaxExempt is true,
    // the three entries shrink to one translated text.
    return keys.flatMap(key => (key ? this.translation.instant(key) : []));
  });
  /**
   * Undefined when no status in the list has the saved code, in which case the detail row keeps
   * its label but shows no value.
   */
  protected readonly filingStatusText = computed(
    () =>
      this.pre2020federalFilingStatuses().find(
        status => status.filingStatusCode === this.federalTaxSettings()?.filingStatus,
      )?.text,
  );

  /**
   * Hands the event on, because the validation flag is an input here and can't be changed from
   * this component.
   */
  handleResetFormValidation(): void {
    this.resetFormValidation.emit();
  }
}
