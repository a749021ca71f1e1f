/*
 * Shows checkboxes in two groups and two on their own, all in one reactive form. The groups share
 * a validator that wants at least one tick, and its error key picks the message in the template.
 * Submission goes through handleSubmit of RecipeForm.
 */
import { Component } from '@angular/core';
import { FormControl, FormGroup, type ValidatorFn } from '@angular/forms';
import { ZuvCheckboxGroup } from '@bindings/generated/elements';
import { PlaForms } from '@tovira/ui';
import { RecipeForm } from './recipe-form';

type Ticks = { checked?: boolean }[] | null;

/**
 * An empty list and null, which a plain FormControl takes on reset, both count as nothing ticked.
 * The key noneChecked must match the one in the template's messages, or the text will not be
 * found.
 */
const checkboxGroupValidator: ValidatorFn = ({ value }) =>
  (value as Ticks)?.some(({ checked }) => checked) ? null : { noneChecked: true };

@Component({
  selector: 'pla-checkbox-recipe-form',
  imports: [PlaForms, ZuvCheckboxGroup],
  template: `
    <pla-form title="Checkbox Form" subtitle="Recipe Example">
      <form [formGroup]="form" (ngSubmit)="handleSubmit()">
        <pla-form-item [messages]="{ noneChecked: 'Choose at least one.' }">
          <zuv-checkbox-group formControlName="foodAllergies" label="Food allergies">
            @for (allergy of allergies; track $index) {
              <zuv-checkbox [value]="allergy">{{ allergy }}</zuv-checkbox>
            }
          </zuv-checkbox-group>
        </pla-form-item>
        <pla-form-item [messages]="{ noneChecked: 'Choose at least one.' }">
          <zuv-checkbox-group formControlName="checkboxGroup2" label="Options">
            @for (option of options; track $index) {
              <zuv-checkbox [value]="option.identifier">{{ option.label }}</zuv-checkbox>
            }
          </zuv-checkbox-group>
        </pla-form-item>
        <pla-form-item
          ><zuv-checkbox formControlName="soloCheckbox">Alone, and off at first</zuv-checkbox></pla-form-item
        >
        <pla-form-item
          ><zuv-checkbox formControlName="soloCheckbox2">Alone, and on at first</zuv-checkbox></pla-form-item
        >
      </form>
    </pla-form>
  `,
})
export class CheckboxRecipeForm extends RecipeForm {
  readonly allergies = ['None', 'Peanuts', 'Shellfish'];
  /**
   * Must stand before form, whose initializer reads it.
   */
  readonly options = [
    { label: 'Option 1', checked: true, identifier: 'opt1' },
    { label: 'Option 2', checked: false, identifier: 'opt2' },
    { label: 'Option 3', checked: true, identifier: 'opt3' },
  ];
  /**
   * The form starts invalid, because foodAllergies is empty. checkboxGroup2 starts valid, with
   * opt1 and opt3 ticked. Its entries are new objects, each with a value equal to the identifier
   * that the template gives the checkbox, for example 'opt1'. The single checkboxes have no
   * validator, so off is a valid answer.
   */
  readonly form = new FormGroup({
    foodAllergies: new FormControl<Ticks>([], checkboxGroupValidator),
    checkboxGroup2: new FormControl<Ticks>(
      this.options.map(option => ({ ...option, value: option.identifier })),
      checkboxGroupValidator,
    ),
    soloCheckbox: new FormControl(false),
    soloCheckbox2: new FormControl(true),
  });
}
