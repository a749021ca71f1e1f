/*
 * Shows the current withholding forms from the store under a title that depends on the country,
 * and links to the page with all of them. The card starts the load itself when it is created, then
 * passes the forms, progress and error on to the list component, whose retry dispatches the same
 * action.
 */
import { Component, computed, inject, input, type OnInit } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FeatureFlagsService } from '@frame/feature-flags';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PlaSharedModule, viewAllAction } from '@tovira/ui';
import { SubmittedFormsComponent } from './submitted-forms.component';
import { LoadWithholdingForms } from './tax-forms.actions';
import * as Select from './tax-forms.slice';

/** The withholding forms in force, with links to all of them and to a new one. */
@Component({
  selector: 'pla-withholding-forms-card',
  imports: [PlaSharedModule, SubmittedFormsComponent],
  template: `
    <pla-section>
      <pla-section-heading [label]="formTitle() | translate" [actions]="load().loaded ? actions : []" />
      @if (mayView()) {
        <pla-submitted-forms
          [forms]="forms()"
          [loading]="load().loading"
          [error]="load().error"
          [emptyText]="'mobile.tax.noFormsAvailable' | translate: { formTitle: formTitle() | translate }" />
      }
    </pla-section>
  `,
})
export class WithholdingFormsCard implements OnInit {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);

  readonly countryCode = input.required<string>();

  /**
   * Undefined until the flag is known, which hides the list just as false does. The heading and
   * its link don't depend on it.
   */
  protected readonly mayView = toSignal(inject(FeatureFlagsService).isOn('CORE_MYSELF_WITHHOLDING_FORMS_VIEW'));
  protected readonly formTitle = computed(() =>
    this.countryCode() === 'USA' ? 'mobile.tax.titleW4' : 'mobile.tax.titleTD1',
  );
  protected readonly forms = this.store.selectSignal(Select.getAllCurrentWithholdingForms);
  /**
   * The heading gets its actions only when `loaded` is set, so the link isn't there during the
   * first load.
   */
  protected readonly load = this.store.selectSignal(Select.getCurrentWithholdingForms);

  /**
   * The country is read at the tap, inside the arrow function. Reading a required input while the
   * fields are being initialised would throw.
   */
  protected readonly actions = [
    viewAllAction(() => this.navigateToWithholdingForms(), 'mobile.tax.viewAllWithholdingForms'),
  ];

  ngOnInit(): void {
    this.store.dispatch(LoadWithholdingForms());
  }

  navigateToWithholdingForms(): void {
    this.navigation.forward(this.countryCode() === 'USA' ? 'WithholdingFormsUSAPage' : 'WithholdingFormsCanadaPage');
  }
}
