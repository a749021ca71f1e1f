/*
 * Builds the configuration of a single-select list from codes and passes the user's choice to a
 * form control. The configuration is computed from the inputs, and the current selection is added
 * each time it is requested. Confirming in the selector runs the handler, which updates the
 * control first and then tells the parent.
 */
import { ChangeDetectorRef, Component, booleanAttribute, computed, inject, input, output } from '@angular/core';
import type { FormControl } from '@angular/forms';
import { CodeDescriptionOptionMapper, type CodeDescription } from '@tovira/core/options/code-description-option-mapper';
import {
  PlaForms,
  SelectorActionRole,
  SelectorMode,
  type OptionSelectorConfiguration,
  type SelectorOption,
} from '@tovira/ui';

/**
 * Counts the codes, including an added stored one, but not the option that clears the field.
 */
const SEARCHED_FROM = 12;
export const codeOptions = new CodeDescriptionOptionMapper({ displayCodeInLabel: false });

/** A form item in which one code of a list is chosen. Unless it is required, the first option clears it. */
@Component({
  selector: 'pla-code-select',
  imports: [PlaForms],
  template: `
    <pla-form-item>
      <pla-select
        [formControl]="control()"
        [label]="label()"
        [required]="required()"
        [config]="config()"
        [getConfigFn]="getConfig" />
    </pla-form-item>
  `,
})
export class CodeSelectComponent {
  private readonly changes = inject(ChangeDetectorRef);

  readonly control = input.required<FormControl<string>>();
  readonly label = input.required<string>();
  readonly codes = input.required<readonly CodeDescription[] | null | undefined>();
  /** The stored code, which may no longer be in the list. */
  readonly stored = input<CodeDescription | null>();
  readonly required = input(false, { transform: booleanAttribute });
  /** The user has chosen another code. */
  readonly changed = output<string>();

  protected readonly config = computed((): OptionSelectorConfiguration => {
    const [codes, stored] = [this.codes() ?? [], this.stored()];
    const isMissing = stored?.code && !codes.some(({ code }) => code === stored.code);
    // A stored code that the list lacks is added at the end, so the field can still show its
    // description. Codes that are null or undefined count as an empty list.
    const options: SelectorOption[] = codeOptions.mapItems(isMissing ? [...codes, stored] : codes);
    // A list that contains the code "Z" gets no extra option for clearing, even if the field is
    // not required.
    const hasOwnNone = options.some(({ value }) => value === 'Z');
    const reset =
      this.required() || hasOwnNone ? [] : [{ value: '', label: { translationKey: 'mobile.people.noChoice' } }];
    return {
      mode: SelectorMode.SINGLE_SELECT,
      title: { value: this.label() },
      options: [...reset, ...options],
      enableSearch: options.length >= SEARCHED_FROM,
      actions: [
        { label: { translationKey: 'mobile.common.cancel' }, role: SelectorActionRole.Cancel },
        {
          label: { translationKey: 'mobile.common.ok' },
          isPrimary: true,
          // Confirming without a selected option passes an empty array, which chooses '' and so
          // clears the control.
          handler: ([option]: SelectorOption[]) => this.choose(option?.value ?? ''),
        },
      ],
    };
  });
  /**
   * The control's value is no signal, so the computed configuration would not notice its changes.
   * It is read anew on each call.
   */
  protected readonly getConfig = () => ({ ...this.config(), selectedValues: [this.control().value] });

  private choose(code: string): void {
    // Confirming the same code again neither makes the form dirty nor emits.
    if (code === this.control().value) return;
    // Setting a value in code leaves a control pristine, so it is marked here, and before the
    // value is set, so that subscribers to the value already see it as dirty.
    this.control().markAsDirty();
    this.control().setValue(code);
    this.changed.emit(code);
    // The option was tapped in an overlay, which doesn't make Angular refresh the form.
    this.changes.markForCheck();
  }
}
