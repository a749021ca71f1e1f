/*
 * Lets the user narrow the list of co-workers by a few looked-up values and two switches. The form
 * starts from the filters passed in, and `submit` closes the dialog with just the ones that are
 * set. The options of the selects come from the store: `configOf` dispatches a request for one
 * filter type, and the selectors then deliver the answer. These selectors take no filter type, so
 * one list of options serves whichever select asked last.
 */
import { Component, Input, inject, type OnInit } from '@angular/core';
import { NonNullableFormBuilder } from '@angular/forms';
import { Store, createSelector } from '@ngrx/store';
import {
  LoadFilterOptions,
  selectFilterOptions,
  selectFilterOptionsError,
  selectFilterOptionsLoading,
  type PtaSwapFilters,
  type PtaSwapFilterType,
} from '@tovira/time/pta';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import { SelectorMode, type OptionSelectorConfiguration, type SelectorOption } from '@tovira/ui/option-selector';
import { of } from 'rxjs';
import { FILTER_LABELS, FilterChips, filterSelectNames } from './swap-filters';

/** Once the values are loaded, there is also an option to clear the filter. */
const selectOptions = createSelector(selectFilterOptions, (options): SelectorOption<string>[] => [
  ...(options.length ? [{ value: '', label: { translationKey: 'pellora.None' } }] : []),
  ...options.map(({ locName, locDesc }) => ({
    value: locName,
    label: { value: locName },
    subLabel: { value: locDesc },
  })),
]);

/** Filters the co-workers for a swap. Closes with the `PtaSwapFilters`. */
@Component({
  selector: 'pta-shift-swap-coworker-filter',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form [title]="'pta.schedule.filter_coworkers' | translate" [submitLabel]="'pellora.Apply' | translate">
      <form [formGroup]="form" (ngSubmit)="submit()">
        @for (select of selects; track select.name) {
          <pla-form-item>
            <pla-select
              singleSelectAlwaysModal
              [formControlName]="select.name"
              [label]="labels[select.name] | translate"
              [getConfigFn]="select.getConfig" />
          </pla-form-item>
        }
        @for (condition of conditions; track condition) {
          <pla-form-item>
            <zuv-switch [formControlName]="condition">{{ labels[condition] | translate }}</zuv-switch>
          </pla-form-item>
        }
      </form>
    </pla-form>
  `,
})
export class PtaShiftSwapCoworkerFilterComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly submission = new FormSubmission();

  @Input() filters: PtaSwapFilters = {};
  /** The day of the shift to swap. */
  @Input({ required: true }) workDate!: string;

  protected readonly labels = FILTER_LABELS;
  protected readonly conditions = [FilterChips.JOB_QUALIFIED, FilterChips.NOT_SCHEDULED];
  /**
   * The config is built when `getConfig` is called and not here, since the inputs aren't set yet
   * while the fields are initialized.
   */
  protected readonly selects = Object.values(filterSelectNames).map(name => ({
    name,
    getConfig: () => this.configOf(name),
  }));
  /**
   * The control names have to match the keys of `PtaSwapFilters`, because the values are patched
   * in and handed back by key.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({
    team: '',
    department: '',
    project: '',
    docket: '',
    jobQualified: false,
    notScheduled: false,
  });

  ngOnInit(): void {
    // `patchValue` accepts a partial object, so keys that are missing leave their controls at the
    // defaults.
    this.form.patchValue(this.filters);
  }

  protected submit(): void {
    // Drops falsy values: team "A" and `jobQualified` true with all else unset give { team: 'A',
    // jobQualified: true }. With nothing set the result is an empty object, which is still truthy,
    // so the opener applies it and thereby clears the filters.
    const chosen = Object.entries(this.form.getRawValue()).filter(([, value]) => value);
    void this.submission.close(Object.fromEntries(chosen));
  }

  /** Sends a request for each search, because the server looks up the values. */
  private configOf(filterType: PtaSwapFilterType): OptionSelectorConfiguration<string> {
    const search = (text = '') =>
      this.store.dispatch(LoadFilterOptions({ searchTokens: text.trim(), workDate: this.workDate, filterType }));
    // Without this first request the select would show whatever options the store holds, perhaps
    // those of another filter type.
    search();
    return {
      mode: SelectorMode.SINGLE_SELECT,
      enableSearch: true,
      useClientSearchLogic: true,
      onSearchInput: search,
      optionsSource: {
        items: () => this.store.select(selectOptions),
        loading: () => this.store.select(selectFilterOptionsLoading),
        error: () => this.store.select(selectFilterOptionsError),
        hasMore: () => of(false),
        loadMore: () => undefined,
        refreshData: () => search(),
      },
    };
  }
}
