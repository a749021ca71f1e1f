/*
 * Connects a select to a form control that belongs to the parent. The select asks withButtons for
 * its title, current selection and buttons when it needs them, and "OK" passes the selection to
 * choose. That method writes the control first and then emits, so listeners find the new value in
 * the control already.
 */
import { booleanAttribute, Component, computed, input, output } from '@angular/core';
import type { FormControl } from '@angular/forms';
import type { LocalizedString } from '@frame/contracts';
import { PlaForms, SelectorActionRole, SelectorMode, type OptionSelectorConfiguration } from '@tovira/ui';

export interface ModelOption {
  value: string;
  label: LocalizedString;
}

/** A form item with a select whose buttons are "OK" and "Cancel". */
@Component({
  selector: 'pla-model-my-pay-select',
  imports: [PlaForms],
  template: `
    <pla-form-item [required]="required()">
      <pla-select [formControl]="control()" [label]="label()" [config]="config()" [getConfigFn]="withButtons" />
    </pla-form-item>
  `,
})
export class ModelSelectComponent {
  readonly control = input.required<FormControl>();
  readonly label = input.required<string>();
  readonly options = input.required<readonly ModelOption[]>();
  /** Only marks the label. */
  readonly required = input(false, { transform: booleanAttribute });
  /** The user chose another option than before. */
  readonly changed = output<string>();

  protected readonly config = computed(() => ({ mode: SelectorMode.SINGLE_SELECT, options: this.options() }));
  /**
   * Reads the control at the time of the call. A control's value is no signal, so a computed would
   * keep an outdated selection. The arrow function keeps "this" when the select calls it.
   */
  protected readonly withButtons = (): OptionSelectorConfiguration => ({
    ...this.config(),
    title: { value: this.label() },
    selectedValues: [this.control().value],
    actions: [
      { label: { translationKey: 'pellora.Cancel' }, role: SelectorActionRole.Cancel },
      {
        label: { translationKey: 'pellora.OK' },
        isPrimary: true,
        handler: (selection: ModelOption[]) => this.choose(selection.at(0)),
      },
    ],
  });

  private choose(option: ModelOption | undefined): void {
    // Confirming nothing or the current option leaves the control pristine and emits nothing.
    if (!option || option.value === this.control().value) return;
    // Setting a value from code does not mark a control as dirty. Doing it first means that
    // subscribers to the value already see a dirty control.
    this.control().markAsDirty();
    this.control().setValue(option.value);
    this.changed.emit(option.value);
  }
}
