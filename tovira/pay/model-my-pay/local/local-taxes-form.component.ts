/*
 * Shows the local taxes of the modelled pay and leads to where they are changed. The taxes come in
 * through an input and are copied into a form control, which makes them part of the surrounding
 * form's value. Nothing is edited in place: the buttons only dispatch actions, and other taxes
 * appear once the input changes.
 */
import { Component, computed, inject, input, type OnChanges } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { Store } from '@ngrx/store';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import type { LocalTax } from '../model-my-pay-api';
import { OpenLocalTaxEditor, searchWorkAddressIn } from '../store/model-my-pay.actions';
import { ModelMyPayStore } from '../store/model-my-pay.slice';

@Component({
  selector: 'pla-model-my-pay-local-taxes-form',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <div nestedForm="localTaxesForm" [formGroup]="form">
      <div class="title-row">
        <h3>{{ 'pellora.localTaxes' | translate }}</h3>
        @if (localTaxes().length) {
          <zuv-button emphasis="low" [disabled]="isEditOpen()" (zuvMenuTrigger)="openWorkAddressSelect()">{{
            'pellora.Edit' | translate
          }}</zuv-button>
        }
      </div>
      @if (localTaxes().length) {
        <pla-detail [label]="'mobile.pay.modelMyPay.workAddress' | translate">{{ address() }}</pla-detail>
        @for (tax of localTaxesToDisplay(); track tax) {
          @let residency = (tax.isNonResident ? 'pellora.Nonresident' : 'pellora.Resident') | translate;
          <div>{{ tax.description }}</div>
          <p class="hint">{{ tax.typeDescription }} ({{ residency }})</p>
        }
      } @else if (countiesWithLocalTaxesLoading()) {
        <pla-list-spinner [wrapInCard]="false" />
      } @else if (stateHasLocalTaxes()) {
        <p class="hint">{{ 'mobile.pay.modelMyPay.NoSelectedLocalTaxes' | translate }}</p>
        <zuv-button emphasis="mid" (zuvMenuTrigger)="openWorkAddressSelect()">{{
          'mobile.pay.modelMyPay.AddLocalTax' | translate
        }}</zuv-button>
      } @else {
        <p class="hint">{{ 'mobile.pay.modelMyPay.NoLocalTaxes' | translate }}</p>
      }
    </div>
  `,
  styleUrl: '../model-form.css',
})
export class ModelMyPayLocalTaxesFormComponent implements OnChanges {
  private readonly store = inject(Store);

  readonly localTaxes = input<readonly LocalTax[]>([]);
  readonly address = input<string | null>();
  readonly stateAbbreviation = input.required<string>();
  readonly stateHasLocalTaxes = input(false);
  readonly countiesWithLocalTaxesLoading = input(false);

  readonly isEditOpen = this.store.selectSignal(ModelMyPayStore.selectIsEditOpen);
  /**
   * One control holds the whole list, so `setValue` can replace it with a list of any length.
   */
  readonly form = new FormGroup({
    taxes: new FormControl({ localTaxes: [] as readonly LocalTax[] }, { nonNullable: true }),
  });
  /**
   * Employer taxes aren't shown but stay in the form's value. The template decides by the full
   * list whether there are taxes, so the address and the Edit button also appear when all of them
   * are employer taxes.
   */
  readonly localTaxesToDisplay = computed(() => this.localTaxes().filter(({ isEmployerTax }) => !isEmployerTax));

  /**
   * Runs when any of the inputs changes. `setValue` doesn't mark the form as dirty, so taxes taken
   * over from the input don't count as a change by the employee.
   */
  ngOnChanges(): void {
    this.form.setValue({ taxes: { localTaxes: this.localTaxes() } });
  }

  /**
   * Taxes are offered by address. Without one, be it null, undefined or empty, the employee
   * searches for an address first instead of going straight to the editor.
   */
  openWorkAddressSelect(): void {
    const [selectedState, selectedAddress] = [this.stateAbbreviation(), this.address()];
    this.store.dispatch(
      selectedAddress ? OpenLocalTaxEditor({ selectedState, selectedAddress }) : searchWorkAddressIn(selectedState),
    );
  }
}
