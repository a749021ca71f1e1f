import { Directive, HostListener, input } from '@angular/core';
import { ZuvValueAccessor, provideValueAccessor } from './value-accessor';

interface InputMask extends HTMLElement {
  /** The live mask; its `updateValue` takes over and formats the text of the field inside. */
  getMaskElement(): Promise<{ updateValue(): void }>;
  /** The forms of the value, among them `masked`, the text as shown. */
  getMaskedValues(): Promise<Record<string, unknown>>;
}

const FORM_VALUE = 'data-zuv-input-mask-ng-form-value';

@Directive({
  selector: 'zuv-input-mask',
  providers: [provideValueAccessor(() => ZuvInputMaskValueAccessor)],
})
export class ZuvInputMaskValueAccessor extends ZuvValueAccessor<InputMask> {
  override writeValue(value: unknown): void {
    void this.writeMasked(value ?? '');
  }

  private async writeMasked(value: unknown): Promise<void> {
    await this.update(value);
    const { masked } = await this.host.getMaskedValues();
    await this.update(masked);
    await this.reportMasked();
  }

  private async update(value: unknown): Promise<void> {
    const mask = await this.host.getMaskElement();
    const field = this.host.querySelector<HTMLInputElement>('zuv-input') ?? this.host.querySelector('input');
    if (field) field.value = value as string;
    mask.updateValue();
  }

  @HostListener('zuvChange')
  protected async reportMasked(): Promise<void> {
    const values = await this.host.getMaskedValues();
    const form = this.host.getAttribute(FORM_VALUE);
    this.onChange(form ? values[form] : values);
  }
}

/** Chooses which form of the mask's value the form control holds; without it, all of them. */
@Directive({
  selector: '[zuvInputMaskNgFormValue]',
  host: { '[attr.data-zuv-input-mask-ng-form-value]': 'zuvInputMaskNgFormValue()' },
})
export class ZuvInputMaskFormValueDirective {
  readonly zuvInputMaskNgFormValue = input('masked', { transform: (form: string) => form || 'masked' });
}
