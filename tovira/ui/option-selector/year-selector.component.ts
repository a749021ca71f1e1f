/*
 * Shows the selected year on a button and offers the given years in a single selection. The
 * component doesn't store the choice: it only emits it, and the button changes once the parent
 * passes a new `selectedYear`.
 */
import { Component, inject, input, output } from '@angular/core';
import { ZuvButton, ZuvIcon } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { OptionSelectorService } from './option-selector.service';
import { SelectorActionRole, SelectorMode, type SelectorOption } from './selector-configuration';

/** The selected year. A tap opens the list of years. */
@Component({
  selector: 'pla-year-selector',
  imports: [TranslatePipe, ZuvButton, ZuvIcon],
  template: `
    <zuv-button
      emphasis="mid"
      [attr.aria-label]="('pellora.Year' | translate) + ' ' + (selectedYear() ?? '')"
      [disabled]="!years()?.length"
      (zuvMenuTrigger)="choose()">
      {{ selectedYear() ?? ('pellora.Year' | translate) }}
      <zuv-icon slot="child-icon" name="menu-caret-down" />
    </zuv-button>
  `,
  styles: ':host { display: inline-block; }',
})
export class YearSelectorComponent<Year extends number | string = number> {
  private readonly selector = inject(OptionSelectorService);

  /**
   * While this is missing or empty, the button is disabled.
   */
  readonly years = input<readonly Year[] | null>();
  /**
   * Without a year, the button shows the translated word for it. The options have no comparator,
   * so the type matters as well: the text '2024' wouldn't select the number 2024.
   */
  readonly selectedYear = input<Year | null>();
  readonly yearSelected = output<Year>();

  protected choose(): void {
    this.selector.show({
      mode: SelectorMode.SINGLE_SELECT,
      title: { translationKey: 'pellora.Year' },
      options: (this.years() ?? []).map(year => ({ value: year, label: { value: String(year) } })),
      selectedValues: [this.selectedYear()],
      actions: [
        { label: { translationKey: 'pellora.Cancel' }, role: SelectorActionRole.Cancel },
        {
          label: { translationKey: 'pellora.Done' },
          // Takes the year out of the list with the one selected option. It is the original value,
          // so a number is emitted as a number, although its label is a text.
          handler: ([{ value }]: SelectorOption<Year>[]) => this.yearSelected.emit(value),
        },
      ],
    });
  }
}
