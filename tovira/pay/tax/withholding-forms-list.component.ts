/*
 * Shows the withholding forms of the one tax level that the parent passes as `taxType`, and lets
 * the employee start a new form. The rows come from the store, which this component only reads:
 * `ofLevel` narrows each shared list to the level, so several instances can stand side by side on
 * the same state. Loading is left to others, since no action is dispatched here. The button runs
 * `update`, which goes to `openForm` either directly or after a choice.
 */
import { Component, computed, inject, input } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { isAwaited } from '@frame/state/loadable';
import { Store } from '@ngrx/store';
import { FormOpener, OptionSelectorService, PlaSharedModule, SelectorActionRole, SelectorMode } from '@tovira/ui';
import { SubmittedFormsComponent } from './submitted-forms.component';
import { TaxType, type AvailableForm } from './tax-forms-api';
import * as Select from './tax-forms.slice';

/**
 * The template reads both texts of an entry without a guard, so a new tax type needs its own entry
 * here.
 */
const TEXTS = {
  [TaxType.Federal]: { update: 'mobile.forms.updateFederalW4Form', none: 'mobile.forms.noFederalForms' },
  [TaxType.State]: { update: 'mobile.forms.addOrUpdateStateW4Form', none: 'mobile.forms.noStateForms' },
  [TaxType.Province]: { update: 'mobile.forms.addOrUpdateProvinceW4Form', none: 'mobile.forms.noProvincialForms' },
};

/** The forms of one level: a link to a new one, those in force, and the earlier ones. */
@Component({
  selector: 'pla-withholding-forms-list',
  imports: [PlaSharedModule, SubmittedFormsComponent],
  template: `
    <pla-section>
      @if (mayView()) {
        <pla-section-heading [label]="'mobile.tax.currentForms' | translate" />
        <pla-submitted-forms
          [forms]="current()"
          [loading]="isCurrentLoading()"
          [emptyText]="'mobile.tax.noCurrentForms' | translate" />
      }
      @if (mayCreate() && available().length) {
        <div class="pla-buttons">
          <zuv-button (zuvMenuTrigger)="update()">{{ texts().update | translate }}</zuv-button>
        </div>
      } @else if (mayCreate() && !isCurrentLoading()) {
        <p class="pla-note">{{ texts().none | translate }}</p>
      }
    </pla-section>
    @if (mayView()) {
      <pla-section>
        <pla-section-heading [label]="'mobile.tax.earlierForms' | translate" />
        <pla-submitted-forms
          [forms]="historical()"
          [loading]="isHistoryLoading()"
          [error]="historyFormsError()"
          [emptyText]="'mobile.tax.noEarlierForms' | translate" />
      </pla-section>
    }
  `,
})
export class WithholdingFormsList {
  private readonly store = inject(Store);
  private readonly forms = inject(FormOpener);
  private readonly selector = inject(OptionSelectorService);

  readonly taxType = input.required<TaxType>();

  private readonly flags = inject(FeatureFlagsService);
  /**
   * Undefined until the flag stream emits. The template takes that for no, so the lists stay
   * hidden until permission is known.
   */
  protected readonly mayView = toSignal(this.flags.isOn('CORE_MYSELF_WITHHOLDING_FORMS_VIEW'));
  protected readonly mayCreate = toSignal(this.flags.isOn('CORE_MYSELF_WITHHOLDING_FORMS_CREATE'));
  private readonly load = this.store.selectSignal(Select.getCurrentWithholdingForms);
  /**
   * Current and available forms arrive in the same action, so this one state serves both. It also
   * holds back the note that there are no forms until the available ones have been answered.
   */
  protected readonly isCurrentLoading = computed(() => this.load().loading || isAwaited(this.load()));
  protected readonly isHistoryLoading = this.store.selectSignal(Select.getWithholdingFormsHistoryLoading);
  protected readonly historyFormsError = this.store.selectSignal(Select.getWithholdingFormsHistoryError);
  protected readonly texts = computed(() => TEXTS[this.taxType()]);
  /**
   * `ofLevel` may run in a field initializer because it reads the required `taxType` only inside
   * the computed, after Angular has set the input.
   */
  protected readonly current = this.ofLevel(this.store.selectSignal(Select.getAllCurrentWithholdingForms));
  protected readonly available = this.ofLevel(this.store.selectSignal(Select.getAvailableWithholdingForms));
  private readonly history = this.ofLevel(this.store.selectSignal(Select.getAllWithholdingFormsHistory));
  /**
   * A form in force can be in the history too. With 7 in force and 7 and 6 in the history, only 6
   * is listed as earlier.
   */
  protected readonly historical = computed(() =>
    this.history().filter(({ formId }) => !this.current().some(form => form.formId === formId)),
  );

  /**
   * With a single form there is nothing to choose, so it opens at once. Otherwise each option
   * carries the whole form as its value, which the handler passes on without a lookup.
   */
  update(): void {
    const forms = this.available();
    if (forms.length === 1) return this.openForm(forms[0]);
    this.selector.show({
      mode: SelectorMode.SINGLE_SELECT,
      title: { translationKey: 'mobile.forms.chooseFormAddUpdate' },
      options: forms.map(form => ({ value: form, label: { value: form.formName } })),
      actions: [
        { label: { translationKey: 'pellora.Cancel' }, role: SelectorActionRole.Cancel },
        {
          label: { translationKey: 'pellora.Select' },
          isPrimary: true,
          // The selection arrives as a list even in single-select mode, hence the first entry.
          handler: ([{ value }]) => void this.openForm(value),
        },
      ],
    });
  }

  /**
   * The import runs inside the function, so the questionnaire's code is fetched only when a form
   * is opened.
   */
  private openForm(form: AvailableForm): void {
    const load = () =>
      import('./questionnaire/withholding-form-modal.component').then(file => file.WithholdingFormModalComponent);
    void this.forms.open(load, { form, family: form.family });
  }

  /**
   * Recomputes when either the store's list or `taxType` changes.
   */
  private ofLevel<Form extends { typeOfTax: TaxType }>(forms: () => readonly Form[]) {
    return computed(() => forms().filter(({ typeOfTax }) => typeOfTax === this.taxType()));
  }
}
