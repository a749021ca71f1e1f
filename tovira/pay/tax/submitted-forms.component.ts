/*
 * Renders withholding forms handed in by a parent component, along with that load's progress and
 * error, and turns a tap into navigation to the details page. It reads no forms from the store.
 * Its one use of the store is the retry, whose result has to come back through the inputs.
 */
import { Component, inject, input } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { Store } from '@ngrx/store';
import { PlaSharedModule } from '@tovira/ui';
import type { WithholdingForm } from './tax-forms-api';
import { LoadWithholdingForms } from './tax-forms.actions';

/** Submitted withholding forms; a tap opens one. */
@Component({
  selector: 'pla-submitted-forms',
  imports: [PlaSharedModule],
  template: `
    @if (!forms().length && !loading() && !error()) {
      <div class="pla-surface">
        <p class="pla-note">{{ emptyText() }}</p>
      </div>
    } @else {
      <pla-infinite-list
        messageWrapInCard
        lines="full"
        lblErrorToken="mobile.tax.formsDidntLoad"
        [items]="forms()"
        [loading]="loading()"
        [error]="error()"
        (reload)="handleRetry()">
        @for (form of forms(); track form.formId) {
          <zuv-list-item (zuvListItemClicked)="navigateToForm(form)">
            <p class="zuv-line-primary">{{ form.formName }}</p>
            <p class="zuv-line-tertiary">
              {{ 'mobile.forms.formSubmittedDate' | translate: { submittedDate: form.effectiveDate | plaDate } }}
            </p>
            <zuv-icon slot="right" name="menu-caret-right" flipRtl />
          </zuv-list-item>
        }
      </pla-infinite-list>
    }
  `,
})
export class SubmittedFormsComponent {
  private readonly store = inject(Store);
  private readonly navigation = inject(NavigationDataService);

  readonly forms = input.required<readonly WithholdingForm[]>();
  readonly loading = input(false);
  readonly error = input<unknown>();
  /**
   * Shown only when there are no forms and the load is neither running nor failed. In the other
   * cases the list component takes over, with its spinner or error.
   */
  readonly emptyText = input('');

  navigateToForm({ formId }: WithholdingForm): void {
    // Only the id travels: the details page finds the form in the store by it, and loads the forms
    // if it isn't there.
    this.navigation.forward('WithholdingFormsDetailsPage', { params: { formId } });
  }

  handleRetry(): void {
    this.store.dispatch(LoadWithholdingForms());
  }
}
