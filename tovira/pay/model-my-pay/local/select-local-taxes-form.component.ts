/*
 * Offers a select for each kind of local tax in each group and collects the chosen codes. `groups`
 * derives names, controls and options from the inputs, and `form` arranges the same controls by
 * group and kind, so a choice in a select is at once in the form's value. When an input changes,
 * both are built anew and earlier choices are lost.
 */
import { Component, computed, input } from '@angular/core';
import { FormControl, FormRecord } from '@angular/forms';
import { TranslatePipe } from '@frame/language';
import { PlaForms } from '@tovira/ui';
import type { LocalTax } from '../model-my-pay-api';
import { ModelSelectComponent } from '../model-select.component';
import type { LocalTaxCodeMap } from '../store/model-my-pay.slice';

/**
 * The value of a select without a tax. It is filtered out on saving, so no real tax may have this
 * code.
 */
export const NO_TAX = 'None';

/** Its value has a record for each group, since two groups may hold the same kind of tax. */
@Component({
  selector: 'pla-model-my-pay-select-local-taxes-form',
  imports: [ModelSelectComponent, PlaForms, TranslatePipe],
  template: `
    <div nestedForm="selectedLocalTaxesForm" [formGroup]="form()">
      <p class="hint">
        {{
          (groups().length
            ? 'mobile.pay.modelMyPay.taxesAvailableForYourArea'
            : 'mobile.pay.modelMyPay.noTaxesAvailableForYourArea'
          ) | translate
        }}
      </p>
      @for (group of groups(); track group) {
        <h3>{{ group.name }}</h3>
        @for (kind of group.kinds; track kind) {
          <pla-model-my-pay-select [control]="kind.control" [label]="kind.name" [options]="kind.options" />
        }
      }
    </div>
  `,
  styleUrl: '../model-form.css',
})
export class ModelMyPaySelectLocalTaxesFormComponent {
  readonly selectedAddressLocalTaxCodes = input.required<LocalTaxCodeMap>();
  /** Chosen at the start. */
  readonly localTaxes = input<readonly LocalTax[]>([]);

  protected readonly groups = computed(() => {
    const map = this.selectedAddressLocalTaxCodes();
    // Codes that no select has taken yet. `delete` is true only the first time, so it finds a
    // match and uses it up in one step. With X1 chosen and offered in groups A and B, A starts
    // with X1 and B with `NO_TAX`; otherwise the form would start with a duplicate that can't be
    // saved.
    const unplaced = new Set(this.localTaxes().map(({ taxCode }) => taxCode));
    return Object.keys(map)
      .sort()
      .map(name => ({
        name,
        kinds: Object.entries(map[name]).map(([kind, codes]) => ({
          name: kind,
          // A tax that two groups offer starts in the first only.
          control: new FormControl(codes.find(({ code }) => unplaced.delete(code))?.code ?? NO_TAX),
          options: [...codes, { code: NO_TAX, translationKey: 'pellora.None' }].map(({ code, translationKey }) => ({
            value: code,
            label: { translationKey },
          })),
        })),
      }));
  });
  /**
   * The names come from the data, hence records rather than groups with fixed keys.
   */
  readonly form = computed(
    () =>
      new FormRecord(
        Object.fromEntries(
          this.groups().map(({ name, kinds }) => [
            name,
            new FormRecord(Object.fromEntries(kinds.map(kind => [kind.name, kind.control]))),
          ]),
        ),
      ),
  );
}
