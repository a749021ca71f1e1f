/*
 * Lets the employee choose the local taxes of one work address in a modal and puts them into the
 * store. It loads the address's taxes when it opens; once they are there, the nested form shows
 * the selects and its value is read from `form`. Submitting checks the state and looks for
 * duplicate codes before it saves and closes. Changing the address closes the modal without saving
 * and starts a search in the same state.
 */
import { Component, computed, inject, Input, signal, type OnInit } from '@angular/core';
import { FormGroup } from '@angular/forms';
import { Store } from '@ngrx/store';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import { LoadAddressTaxes, searchWorkAddressIn, SetLocalTaxes } from '../store/model-my-pay.actions';
import { ModelMyPayStore } from '../store/model-my-pay.slice';
import { ModelMyPaySelectLocalTaxesFormComponent, NO_TAX } from './select-local-taxes-form.component';

/** A modal, so that the model's forms stay as they are below it. */
@Component({
  selector: 'pla-model-my-pay-edit-local-taxes',
  imports: [ModelMyPaySelectLocalTaxesFormComponent, PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'mobile.pay.modelMyPay.editLocalTaxes' | translate"
      [submitLabel]="'pellora.Save' | translate"
      [banner]="banner()">
      <div class="title-row">
        <pla-detail [label]="'mobile.pay.modelMyPay.workAddress' | translate">{{ selectedAddress }}</pla-detail>
        <zuv-button emphasis="low" (zuvMenuTrigger)="changeAddress()">{{
          'mobile.pay.modelMyPay.changeAddress' | translate
        }}</zuv-button>
      </div>
      <form *plaWhenLoaded="loadedTaxes" [formGroup]="form" (ngSubmit)="onSubmit()">
        <pla-model-my-pay-select-local-taxes-form [selectedAddressLocalTaxCodes]="codes()" [localTaxes]="localTaxes" />
      </form>
    </pla-form>
  `,
  styles: `
    .title-row {
      display: flex;
      flex-wrap: wrap;
      align-items: center;
      justify-content: space-between;
      margin-bottom: var(--pla-gap);
    }
    pla-detail {
      padding-inline: 0;
    }
  `,
})
export class ModelMyPayEditLocalTaxesPage implements OnInit {
  private readonly store = inject(Store);
  private readonly submission = new FormSubmission();

  @Input({ required: true }) selectedState!: string;
  @Input({ required: true }) selectedAddress!: string;

  protected readonly form = new FormGroup({});
  private readonly taxes = this.store.selectSignal(ModelMyPayStore.selectAddressTaxes);
  protected readonly loadedTaxes = {
    value: () => this.taxes().loaded,
    error: () => this.taxes().error,
    reload: () => this.load(),
  };
  protected readonly codes = this.store.selectSignal(ModelMyPayStore.selectSelectedAddressLocalTaxCodes);
  /**
   * Read once, so it stays as it was when the page was created. The selects start from it, and a
   * new list would make them build new controls and lose what was chosen.
   */
  protected readonly localTaxes = this.store.selectSignal(ModelMyPayStore.selectLocalTaxes)();
  /**
   * Null if no work address is set. `save` then treats the address as unchanged.
   */
  private readonly workAddress = this.store.selectSignal(ModelMyPayStore.selectWorkAddress)();
  private readonly problem = signal<string | null>(null);
  protected readonly banner = computed(() => {
    const id = this.problem();
    return id ? { mode: 'error' as const, messageTranslations: [{ id }] } : null;
  });

  ngOnInit(): void {
    this.load();
  }

  onSubmit(): void {
    // The default covers a form to which the nested one hasn't been added.
    const { selectedLocalTaxesForm = {} }: { selectedLocalTaxesForm?: Record<string, Record<string, string>> } =
      this.form.getRawValue();
    // Flattens groups and kinds to codes: `{ A: { City: 'X1', School: 'None' }, B: { City: 'X2' }
    // }` gives X1 and X2.
    const codes = Object.values(selectedLocalTaxesForm)
      .flatMap(kinds => Object.values(kinds))
      .filter(code => code !== NO_TAX);
    // Taxes that haven't loaded have no state, so they are refused here, too. After that, the
    // codes X1, X1 and X2 are refused as duplicates: a set of them has 2 entries instead of 3.
    if (this.taxes().value?.stateAbbreviation !== this.selectedState)
      this.problem.set('mobile.pay.modelMyPay.stateMissMatchError');
    else if (new Set(codes).size < codes.length) this.problem.set('mobile.pay.modelMyPay.taxCodesCannotBeDuplicated');
    else this.save(codes);
  }

  private load(): void {
    this.store.dispatch(LoadAddressTaxes({ address: this.selectedAddress }));
  }

  protected async changeAddress(): Promise<void> {
    // The search starts only after the modal has finished closing.
    await this.submission.close();
    this.store.dispatch(searchWorkAddressIn(this.selectedState));
  }

  private save(codes: string[]): void {
    const offered = Object.values(this.taxes().value?.groups ?? {}).flat();
    // Employer taxes of the address are added whether or not their codes were chosen.
    const chosen = offered.filter(tax => tax.isEmployerTax || codes.includes(tax.taxCode));
    // Employees may pay taxes that aren't offered for their address. These stay until they choose another address.
    const own = (this.workAddress ?? this.selectedAddress) === this.selectedAddress ? this.localTaxes : [];
    // Keeps only what the address doesn't offer, so an offered tax that is no longer chosen goes.
    // With A and B before, A and C offered and C chosen, B and C are saved.
    const others = own.filter(({ taxCode }) => !offered.some(tax => tax.taxCode === taxCode));
    // Two groups may offer the same tax; the map keeps one for each code.
    const localTaxes = [...new Map([...others, ...chosen].map(tax => [tax.taxCode, tax])).values()];
    this.store.dispatch(SetLocalTaxes({ workAddress: this.selectedAddress, localTaxes }));
    void this.submission.close(true);
  }
}
