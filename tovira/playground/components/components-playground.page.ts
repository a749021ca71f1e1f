/*
 * Binds one list of component samples to two pages. The first page hands the list, its texts and
 * the name of the child page to an index; the second hands the same list to an outlet. Both
 * components come from the samples module, so the code here holds the data and the wiring between
 * the two. Because both pages read one constant, an entry added to it reaches the index and the
 * outlet together.
 */
import { Component } from '@angular/core';
import { SampleIndexComponent, SampleOutletComponent, type Sample } from '../samples';
import { CardsPlaygroundPage } from './cards-playground.page';
import { ChipsPlaygroundPage } from './chips-playground.page';
import { GridPlaygroundPage } from './grid-playground.page';
import { ListsPlaygroundPage } from './lists-playground.page';
import { CurrencyInputPlaygroundPage, PercentInputPlaygroundPage } from './number-playground.pages';
import { OptionSelectorPlaygroundPage } from './option-selector-playground.page';
import { PersonRecordsPlaygroundPage } from './person-records-playground.page';
import { ProgressListItemPlaygroundPage } from './progress-list-item-playground.page';
import { RadioButtonPlaygroundPage } from './radio-button-playground.page';
import { SelectPlaygroundPage } from './select-playground.page';
import { TextareaPlaygroundPage } from './textarea-playground.page';

/**
 * Every page value here doubles as a navigation key: the lists page goes to the child page with
 * cards or chips as its page parameter, so renaming either key means changing those links too. The
 * classes in shows are imported statically and load along with this module. Entries are kept in
 * alphabetical order of page.
 */
const SAMPLES: Sample[] = [
  {
    page: 'cards',
    icon: 'article',
    title: 'Cards',
    description: 'With a picture, actions or rows',
    shows: CardsPlaygroundPage,
  },
  { page: 'chips', icon: 'filter', title: 'Chips', description: 'Selected and dismissed', shows: ChipsPlaygroundPage },
  {
    page: 'currency-input',
    icon: 'logo-usd',
    title: 'Currency input',
    description: 'Symbols, codes and locales',
    shows: CurrencyInputPlaygroundPage,
  },
  { page: 'grid', icon: 'apps', title: 'Grid', description: 'Fixed and fluid columns', shows: GridPlaygroundPage },
  { page: 'lists', icon: 'view-list', title: 'Lists', description: 'Nine shapes of a row', shows: ListsPlaygroundPage },
  {
    page: 'option-selector',
    icon: 'checkbox-checked',
    title: 'Option selector',
    description: 'Several choices in a modal',
    shows: OptionSelectorPlaygroundPage,
  },
  {
    page: 'percent-input',
    icon: 'pie',
    title: 'Percent input',
    description: 'Plain, localized and normalized',
    shows: PercentInputPlaygroundPage,
  },
  {
    page: 'person-records',
    icon: 'person',
    title: 'Person records',
    description: 'With and without a photo',
    shows: PersonRecordsPlaygroundPage,
  },
  {
    page: 'progress-list-item',
    icon: 'trophy-sharp',
    title: 'Progress list item',
    description: 'A person and how far they are',
    shows: ProgressListItemPlaygroundPage,
  },
  {
    page: 'radio-buttons',
    icon: 'radio-on',
    title: 'Radio buttons',
    description: 'One of two',
    shows: RadioButtonPlaygroundPage,
  },
  {
    page: 'select',
    icon: 'menu-caret-down',
    title: 'Select',
    description: 'One choice or several',
    shows: SelectPlaygroundPage,
  },
  {
    page: 'textarea',
    icon: 'edit',
    title: 'Text area',
    description: 'With a message and icons',
    shows: TextareaPlaygroundPage,
  },
];

/**
 * The childPage text is a plain string that repeats the name of the class below, so the compiler
 * won't notice if one of them is renamed alone.
 */
@Component({
  selector: 'pla-components-playground-page',
  imports: [SampleIndexComponent],
  host: { class: 'no-auth-page' },
  template: `
    <pla-sample-index
      pageTitle="Components Playground"
      heading="Components"
      childPage="ComponentsPlaygroundChildPage"
      [samples]="samples"
      >The design system's elements beside Ionic's controls, and the app's own components.</pla-sample-index
    >
  `,
})
export class ComponentsPlaygroundPage {
  /**
   * Templates can't see module constants, so the list is exposed as a field.
   */
  protected readonly samples = SAMPLES;
}

/**
 * Draws no header here, because each sample brings its own, either through the sample frame or
 * with an app bar.
 */
@Component({
  selector: 'pla-components-playground-child-page',
  imports: [SampleOutletComponent],
  host: { class: 'no-auth-page' },
  template: '<pla-sample-outlet [samples]="samples" />',
})
export class ComponentsPlaygroundChildPage {
  protected readonly samples = SAMPLES;
}
