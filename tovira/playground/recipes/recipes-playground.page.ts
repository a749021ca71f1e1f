/*
 * Describes the recipe samples and defines the two pages that use them: an index to choose from
 * and a child page that shows the choice. Both read the same array, so a new entry appears in the
 * index and can be opened without further changes here. What links them is the entry's `page`,
 * which the index sends as a route parameter and the outlet looks up.
 */
import { Component } from '@angular/core';
import { SampleIndexComponent, SampleOutletComponent, type Sample } from '../samples';
import * as Forms from './form-recipe.pages';
import { ChipRecipePage } from './pages/chip-recipe.page';
import { DetailRecipePage } from './pages/detail-recipe.page';
import { EmployeeListRecipePage } from './pages/employee-list-recipe.page';
import { PayHubRecipePage } from './pages/pay-hub-recipe.page';

/**
 * The order here is the order on screen. Each `page` must be unique, since the index tracks its
 * rows by it and the outlet takes the first match: "pay-hub" leads to `PayHubRecipePage`.
 */
const SAMPLES: Sample[] = [
  {
    page: 'pay-hub',
    icon: 'hierarchy',
    title: 'Hub page',
    description: 'The first page of an area',
    shows: PayHubRecipePage,
  },
  {
    page: 'detail',
    icon: 'view-list',
    title: 'Detail page',
    description: 'One record, row by row',
    shows: DetailRecipePage,
  },
  {
    page: 'employee-list',
    icon: 'search-list',
    title: 'Employee list',
    description: 'A list with a search, page after page',
    shows: EmployeeListRecipePage,
  },
  { page: 'chips', icon: 'filter', title: 'Chips', description: 'Filters that can be removed', shows: ChipRecipePage },
  {
    page: 'employee-form',
    icon: 'article',
    title: 'Employee form',
    description: 'A longer form in a modal',
    shows: Forms.EmployeeRecipePage,
  },
  {
    page: 'radio',
    icon: 'radio-on',
    title: 'Radio buttons',
    description: 'One of a few',
    shows: Forms.RadioRecipePage,
  },
  {
    page: 'checkbox',
    icon: 'checkbox-checked',
    title: 'Checkboxes',
    description: 'Alone and in groups',
    shows: Forms.CheckboxRecipePage,
  },
  {
    page: 'date-picker',
    icon: 'calendar',
    title: 'Date picker',
    description: 'A day, typed or picked',
    shows: Forms.DatePickerRecipePage,
  },
  {
    page: 'input',
    icon: 'edit',
    title: 'Text input',
    description: 'Names, passwords and numbers',
    shows: Forms.InputRecipePage,
  },
  {
    page: 'select',
    icon: 'indent-increase',
    title: 'Select',
    description: 'One of many',
    shows: Forms.SelectRecipePage,
  },
  {
    page: 'textarea',
    icon: 'spellcheck',
    title: 'Text area',
    description: 'A longer text',
    shows: Forms.TextareaRecipePage,
  },
];

/**
 * `childPage` is a page id given as text, not a reference to the class below, so renaming that
 * class doesn't change it. It has to lead to the page with the outlet.
 */
@Component({
  selector: 'pla-recipes-playground-page',
  imports: [SampleIndexComponent],
  host: { class: 'no-auth-page' },
  template: `
    <pla-sample-index
      pageTitle="Recipes Playground"
      heading="Recipes"
      childPage="RecipesPlaygroundChildPage"
      [samples]="samples"
      >The house patterns for forms and pages, each with its rules.</pla-sample-index
    >
  `,
})
export class RecipesPlaygroundPage {
  /**
   * Templates reach only members of their class, hence the field for the constant.
   */
  protected readonly samples = SAMPLES;
}

/**
 * Relies on a `page` parameter in its route; without a match, the outlet shows its placeholder.
 */
@Component({
  selector: 'pla-recipes-playground-child-page',
  imports: [SampleOutletComponent],
  host: { class: 'no-auth-page' },
  template: '<pla-sample-outlet [samples]="samples" />',
})
export class RecipesPlaygroundChildPage {
  protected readonly samples = SAMPLES;
}
