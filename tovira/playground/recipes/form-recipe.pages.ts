/*
 * Builds the recipe pages for form controls, each of which shows a hub with buttons that open a
 * sample form in a modal. FormRecipePage holds what they share, and a page adds its name and its
 * actions. The actions are made while the page is constructed, but a modal is created only when
 * one is run. Most go through viewing, which wraps the sample form in RecipeFormViewerModal; the
 * employee page opens its form directly.
 */
import { Component, inject, type Type } from '@angular/core';
import { ModalController, oneAtATime } from '@frame/ui/overlays';
import { SAMPLE_HOST } from '../samples';
import { CheckboxRecipeForm } from './forms/checkbox-recipe.form';
import { DatePickerRecipeForm } from './forms/date-picker-recipe.form';
import { EmployeeRecipeForm } from './forms/employee-recipe.form';
import { InputRecipeForm } from './forms/input-recipe.form';
import { RadioRecipeForm } from './forms/radio-recipe.form';
import type { RecipeForm } from './forms/recipe-form';
import { SelectRecipeForm } from './forms/select-recipe.form';
import { TextareaRecipeForm } from './forms/textarea-recipe.form';
import { FormPlaygroundHubComponent, type RecipeActions } from './playground-hub.component';
import { RecipeFormViewerModal } from './recipe-form-viewer.modal';

/**
 * Shared by all pages below, so each must have controlName, DOs, DONTs and actions under exactly
 * these names.
 */
const TEMPLATE =
  '<pla-form-playground-hub [controlName]="controlName" [DOs]="DOs" [DONTs]="DONTs" [actions]="actions" />';

/**
 * Base fields are initialized before those of a subclass. That is why a subclass can call viewing
 * or opening in its own initializers, with modals already set.
 */
abstract class FormRecipePage {
  private readonly modals = inject(ModalController);

  abstract readonly controlName: string;
  abstract readonly actions: RecipeActions;
  /**
   * Empty unless a page overrides them with its own advice.
   */
  readonly DOs: string[] = [];
  readonly DONTs: string[] = [];

  /**
   * Returns a function and opens nothing yet. The component and its props are fixed now, while
   * controlName is read on opening, since a base class cannot count on a subclass field during
   * construction. Each run creates a new modal, and its promise resolves once the modal is
   * presented, not when it is closed.
   */
  protected opening(component: Type<unknown>, componentProps?: object): () => Promise<void> {
    const options = { component, componentProps, cssClass: 'tmb-form' };
    return oneAtATime(async () => {
      await (await this.modals.create({ ...options, htmlAttributes: { 'aria-label': this.controlName } })).present();
    });
  }

  /**
   * The key is the action's name and the value what it runs. The form class itself is passed on as
   * formRecipe, not an instance.
   */
  protected viewing(formRecipe: Type<RecipeForm>): RecipeActions {
    return { 'Open Modal': this.opening(RecipeFormViewerModal, { formRecipe }) };
  }
}

@Component({
  selector: 'pla-checkbox-recipe-page',
  imports: [FormPlaygroundHubComponent],
  host: SAMPLE_HOST,
  template: TEMPLATE,
})
export class CheckboxRecipePage extends FormRecipePage {
  readonly controlName = 'Checkbox';
  readonly actions = this.viewing(CheckboxRecipeForm);
}

@Component({
  selector: 'pla-date-picker-recipe-page',
  imports: [FormPlaygroundHubComponent],
  host: SAMPLE_HOST,
  template: TEMPLATE,
})
export class DatePickerRecipePage extends FormRecipePage {
  readonly controlName = 'Date Picker';
  readonly actions = this.viewing(DatePickerRecipeForm);
}

@Component({
  selector: 'pla-input-recipe-page',
  imports: [FormPlaygroundHubComponent],
  host: SAMPLE_HOST,
  template: TEMPLATE,
})
export class InputRecipePage extends FormRecipePage {
  readonly controlName = 'Input';
  readonly actions = this.viewing(InputRecipeForm);
}

@Component({
  selector: 'pla-radio-recipe-page',
  imports: [FormPlaygroundHubComponent],
  host: SAMPLE_HOST,
  template: TEMPLATE,
})
export class RadioRecipePage extends FormRecipePage {
  readonly controlName = 'Radio Button';
  readonly actions = this.viewing(RadioRecipeForm);
}

@Component({
  selector: 'pla-select-recipe-page',
  imports: [FormPlaygroundHubComponent],
  host: SAMPLE_HOST,
  template: TEMPLATE,
})
export class SelectRecipePage extends FormRecipePage {
  readonly controlName = 'Select';
  readonly actions = this.viewing(SelectRecipeForm);
}

@Component({
  selector: 'pla-textarea-recipe-page',
  imports: [FormPlaygroundHubComponent],
  host: SAMPLE_HOST,
  template: TEMPLATE,
})
export class TextareaRecipePage extends FormRecipePage {
  readonly controlName = 'Text Area';
  readonly actions = this.viewing(TextareaRecipeForm);
}

@Component({
  selector: 'pla-employee-recipe-page',
  imports: [FormPlaygroundHubComponent],
  host: SAMPLE_HOST,
  template: TEMPLATE,
})
export class EmployeeRecipePage extends FormRecipePage {
  readonly controlName = 'Employee';
  /**
   * Uses opening because EmployeeRecipeForm has no handleSubmit and so does not fit the RecipeForm
   * type that viewing asks for.
   */
  readonly actions = {
    'Open Smart Form': this.opening(EmployeeRecipeForm),
    'Open Basic Form': this.opening(EmployeeRecipeForm),
  };
}
