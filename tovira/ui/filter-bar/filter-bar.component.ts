/*
 * Turns a filter configuration into a row of chips and reports the user's choices back to it. For
 * each filter, the current values and the options are merged into one state, from which the
 * template renders. Applying a choice in the option selector and clearing a chip both end in
 * `save`, which hands over the values but leaves the states alone: a chip changes when
 * `currentValues` emits.
 */
import { Component, booleanAttribute, inject, input } from '@angular/core';
import { toObservable, toSignal } from '@angular/core/rxjs-interop';
import { ZuvButton, ZuvIcon } from '@bindings/generated/elements';
import { TranslatePipe, TranslationService } from '@frame/language';
import { NEVER, combineLatest, map, of, startWith, switchMap, type Observable } from 'rxjs';
import { LabelledPipe } from '../formats/labelled.pipe';
import { OptionSelectorService } from '../option-selector/option-selector.service';
import {
  SelectorActionRole,
  SelectorMode,
  type OptionValue,
  type SelectorOption,
} from '../option-selector/selector-configuration';
import type { Filter, FilterBarConfig } from './filter-definition';

interface FilterState {
  filter: Filter;
  values: readonly OptionValue[];
  options: readonly SelectorOption[];
}

/**
 * Both sources begin with a value at once, because `combineLatest` waits for each of its inputs:
 * otherwise one slow source would hold back the whole bar. A filter without an entry in
 * `currentValues` or without a data source simply keeps that first value.
 */
function stateOf({ currentValues }: FilterBarConfig, filter: Filter): Observable<FilterState> {
  return combineLatest([
    (currentValues[filter.name]?.fromObservable ?? NEVER).pipe(startWith(null)),
    (filter.dataSource?.items() ?? NEVER).pipe(startWith(filter.options)),
  ]).pipe(map(([values, options]) => ({ filter, values: values ?? [], options: options ?? [] })));
}

/** Shows a chip for each filter with its current value. A tap on it opens the options. */
@Component({
  selector: 'pla-filter-bar',
  imports: [LabelledPipe, TranslatePipe, ZuvButton, ZuvIcon],
  host: { role: 'group', 'data-no-swipe': '' },
  template: `
    @for (state of states(); track state.filter.name) {
      @let name = textOf(state.filter); @let chosen = chosenText(state);
      <div>
        <zuv-button
          size="small"
          noMinWidth
          [emphasis]="state.values.length ? 'high' : 'mid'"
          [attr.aria-label]="chosen ? (name | plaLabelled: chosen) : name"
          (zuvMenuTrigger)="choose(state)">
          {{ chosen || name
          }}{{ state.values.length > 1 || (state.values.length && !chosen) ? ' (' + state.values.length + ')' : '' }}
          <zuv-icon slot="child-icon" name="menu-caret-down" />
        </zuv-button>
        @if (dismissible() && state.filter.clearable && state.values.length) {
          <zuv-button
            emphasis="low"
            iconOnly
            [attr.aria-label]="('pellora.RemoveButton' | translate) + ' ' + name"
            (zuvMenuTrigger)="remove(state.filter)">
            <zuv-icon slot="icon-only" name="close" />
          </zuv-button>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: flex;
      flex-wrap: wrap;
      gap: var(--zuv_ref_spacing_04) var(--zuv_ref_spacing_08);
      box-sizing: border-box;
      max-width: var(--pla-column);
      margin-inline: auto;
      padding: var(--zuv_ref_spacing_08) var(--pla-gap);
    }

    :host-context(ion-content) {
      padding-top: var(--pla-gap);
    }

    div {
      display: flex;
      align-items: center;
      max-width: 100%;
    }
  `,
})
export class FilterBarComponent {
  private readonly selector = inject(OptionSelectorService);
  private readonly translation = inject(TranslationService);

  readonly filterGroup = input<FilterBarConfig | null>();
  /** Filters that are `clearable` have a button to clear them. */
  readonly dismissible = input(true, { transform: booleanAttribute });

  /**
   * `switchMap` drops the former group's streams, so their late values can't reach the new chips.
   * `combineLatest` of an empty list completes without emitting, which would leave the old chips
   * in place; hence the explicit empty list.
   */
  protected readonly states = toSignal(
    toObservable(this.filterGroup).pipe(
      switchMap(group =>
        group?.filters.length ? combineLatest(group.filters.map(filter => stateOf(group, filter))) : of([]),
      ),
    ),
    { initialValue: [] },
  );

  /**
   * Saves an empty list instead of leaving the name out, so the receiver can tell that the filter
   * was cleared.
   */
  remove(filter: Filter): void {
    this.save(filter, []);
  }

  protected textOf({ label }: Filter | SelectorOption): string {
    return this.translation.fromLocalizedStringInstant(label) ?? '';
  }

  /** The label of a single value. For several values, the chip shows only their number. */
  protected chosenText({ values, options }: FilterState): string {
    // With no value or several, this is `false`. A single value without a matching option, perhaps
    // because the options are still loading, gives an empty text, and the chip then shows the
    // filter's name with "(1)".
    const option = values.length === 1 && options.find(({ value }) => value === values[0]);
    return option ? this.textOf(option) : '';
  }

  /**
   * A data source takes precedence over fixed options. Those are copied one by one, so that a
   * property the selector sets on an option doesn't end up in the filter's definition.
   */
  protected choose({ filter, values }: FilterState): void {
    const isSingle = filter.type === SelectorMode.SINGLE_SELECT;
    this.selector.show({
      mode: filter.type,
      title: filter.label,
      ...(filter.dataSource
        ? { optionsSource: filter.dataSource }
        : { options: filter.options?.map(option => ({ ...option })) }),
      selectedValues: values,
      actions: [
        { label: { translationKey: 'pellora.Cancel' }, role: SelectorActionRole.Cancel },
        {
          label: { translationKey: 'pellora.Apply' },
          isPrimary: true,
          handler: (selection: OptionValue[]) => this.save(filter, isSingle ? [selection[0].value] : selection),
        },
      ],
    });
  }

  /**
   * Sends the complete set, with the changed filter last so that it overrides its old entry: from
   * `{ a: [1], b: [2] }`, clearing `a` gives `{ a: [], b: [2] }`.
   */
  private save(changed: Filter, values: OptionValue[]): void {
    const current = Object.fromEntries(this.states().map(state => [state.filter.name, [...state.values]]));
    this.filterGroup()?.save({ ...current, [changed.name]: values });
  }
}
