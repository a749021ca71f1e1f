/*
 * Offers preset amounts as chips for a form control, and tells the parent when a free input is
 * needed instead. Choosing a preset commits it and keeps a copy in a signal, from which the
 * selected chip is derived. The last chip commits null and emits, and the parent then shows an
 * input on the same control.
 */
import { Component, computed, input, output, signal } from '@angular/core';
import { provideValueAccessor } from '@bindings/forms';
import { ZuvChip, ZuvChipGroup } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { PlaNumberPipe } from '@tovira/ui';
import { KitField } from '@tovira/ui/forms/kit-field';

/** Chips for the usual amounts, and one that asks the form for a free input. */
@Component({
  selector: 'pla-preset-amount-input',
  imports: [PlaNumberPipe, TranslatePipe, ZuvChip, ZuvChipGroup],
  providers: [provideValueAccessor(() => PresetAmountInputComponent)],
  template: `
    <zuv-chip-group fittedType="centered" [label]="label() ?? ''">
      @for (preset of presetAmounts(); track preset) {
        <zuv-chip
          role="listitem"
          [attr.data-automation]="'preset-amount-' + $index"
          [dismissAriaLabel]="'pellora.Dismiss' | translate"
          [selected]="isSelected($index)"
          (click)="selectPresetAmount($index)"
          (keydown.enter)="selectPresetAmount($index)"
          (keydown.space)="$event.preventDefault(); selectPresetAmount($index)">
          {{ preset | plaNumber: '1.0-0' : money() }}
        </zuv-chip>
      }
      <zuv-chip
        role="listitem"
        [selected]="shouldShowAmountInput()"
        (click)="selectOther()"
        (keydown.enter)="selectOther()"
        (keydown.space)="$event.preventDefault(); selectOther()">
        {{ 'pellora.Other' | translate }}
      </zuv-chip>
    </zuv-chip-group>
  `,
  // The form item sets the distance, and shows its message there.
  styles: 'zuv-chip-group.zuv-has-label { margin-bottom: 0; }',
})
export class PresetAmountInputComponent extends KitField<number | null> {
  private readonly amount = signal<number | null>(null);

  readonly presetAmounts = input.required<readonly number[]>();
  readonly currencyCode = input<string>();
  readonly showingAmountInput = output<boolean>();

  /**
   * The currency style needs a currency code, and there is none while no company is chosen; hence
   * the fallback.
   */
  protected readonly money = computed(() => ({
    style: 'currency' as const,
    currency: this.currencyCode() ?? 'USD',
    currencyDisplay: 'narrowSymbol' as const,
  }));
  protected readonly shouldShowAmountInput = signal(false);

  writeValue(amount: number | null): void {
    this.amount.set(amount);
    // An amount such as 12, with presets of 5, 10, 25 and 50, has no chip and needs the free
    // input. Null opens nothing.
    if (amount !== null && !this.presetAmounts().includes(amount)) this.showAmountInput(true);
  }

  protected isSelected(index: number): boolean {
    // selectOther() leaves the copy as it was: after 10 and then the last chip it still holds 10.
    // The flag keeps the chip for 10 from staying selected.
    return !this.shouldShowAmountInput() && this.amount() === this.presetAmounts()[index];
  }

  protected selectPresetAmount(index: number): void {
    this.amount.set(this.presetAmounts()[index]);
    this.commit(this.amount());
    this.showAmountInput(false);
  }

  protected selectOther(): void {
    // Another click would wipe the amount that the user has typed.
    if (this.shouldShowAmountInput()) return;
    // Commit before the event: the free input then opens empty instead of with the last preset,
    // and the parent marks the control as pristine after this change, not before it.
    this.commit(null);
    this.showAmountInput(true);
  }

  private showAmountInput(isShown: boolean): void {
    if (isShown === this.shouldShowAmountInput()) return;
    this.shouldShowAmountInput.set(isShown);
    this.showingAmountInput.emit(isShown);
  }
}
