/*
 * Shows a change in pay as a sign, an amount without its sign and an arrow, and sets a class on
 * the host for the direction. Everything is derived from one signal that holds the last usable
 * number, so sign, arrow and amount agree with each other.
 */
import { Component, computed, input, linkedSignal } from '@angular/core';
import { PlaSharedModule } from '@tovira/ui';

@Component({
  selector: 'pla-model-my-pay-amount-change',
  imports: [PlaSharedModule],
  template: `
    @if (absoluteValue() !== null) {
      <span class="pla-number">{{ sign() }} {{ absoluteValue() | plaCurrency | async }}</span>
      <zuv-icon color="currentColor" aria-hidden="true" [name]="icon()" />
    }
  `,
  host: { '[class.positive]': 'positive()', '[class.negative]': 'negative()' },
  styles: `
    :host {
      display: inline-flex;
      align-items: center;
      gap: var(--zuv_ref_spacing_04);
    }
  `,
})
export class ModelMyPayAmountChangeComponent {
  /**
   * Null has to be sorted out first, because Number(null) would be 0 and look like no change.
   */
  readonly value = input(null, {
    transform: (value: number | string | null | undefined) => (value == null ? null : Number(value)),
  });

  /** Without a number the last one stays. */
  private readonly shown = linkedSignal<number | null, number | null>({
    source: this.value,
    // After 12, a value of null or NaN still shows 12. Before the first number the result is null
    // and the template stays empty.
    computation: (value, previous) => (Number.isFinite(value) ? value : (previous?.value ?? null)),
  });
  /**
   * The fallback of -1 here and of 0 below means that neither class is set without a number. A
   * change of 0 counts as positive and gets a plus.
   */
  readonly positive = computed(() => (this.shown() ?? -1) >= 0);
  readonly negative = computed(() => (this.shown() ?? 0) < 0);
  readonly absoluteValue = computed(() => (this.shown() === null ? null : Math.abs(this.shown()!)));
  readonly sign = computed(() => (this.negative() ? '-' : '+'));
  readonly icon = computed(() => (this.negative() ? 'arrow-down' : 'arrow-up'));
}
