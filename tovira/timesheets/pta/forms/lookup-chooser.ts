/*
 * Connects the option selector of the UI library with the lookup lists in the NgRx store. The
 * outer function needs an injection context and hands back a plain function, which a form can call
 * later, when a selector opens. Such a call dispatches the load of the first page, and the
 * selector then reads items, progress and errors as observables under the same key.
 */
import { inject } from '@angular/core';
import { Store } from '@ngrx/store';
import { injectPageSize } from '@tovira/core/page-size';
import {
  LoadMorePtaLookup,
  LoadPtaLookup,
  selectPtaLookupError,
  selectPtaLookupHasMore,
  selectPtaLookupItems,
  selectPtaLookupLoading,
  type PtaLookupEntryType,
  type PtaLookupField,
  type PtaNamedRecord,
  type PtaWorkSummary,
} from '@tovira/time/pta';
import { SelectorMode, type OptionSelectorConfiguration, type SelectorOption } from '@tovira/ui';
import { map } from 'rxjs';

export type PtaLookupOption = SelectorOption<string>;

const TITLES: Record<PtaLookupField, string> = {
  TimeCode: 'pta.mob_select_timecode',
  HourType: 'pta.mob_select_hourtype',
  Job: 'pta.mob_select_job',
  Project: 'pta.mob_select_project',
  Team: 'pta.mob_select_team',
  Department: 'pta.mob_select_department',
  Docket: 'pta.mob_select_docket',
};

interface Choice {
  entryType: PtaLookupEntryType;
  entryField: PtaLookupField;
  workSummary: PtaWorkSummary;
  selected?: string | null;
  /** An option above the list. */
  extra?: PtaLookupOption;
  /**
   * Gets the name of the chosen record, not its localized label.
   */
  onChoice(name: string): void;
}

/** Loads the first page of a field's lookup list, and returns the configuration of its option selector. */
export function injectLookupChooser() {
  const store = inject(Store);
  const max = injectPageSize();

  return ({ entryType, entryField, workSummary, selected, extra, onChoice }: Choice): OptionSelectorConfiguration => {
    const { id: wrksId, empId, workDate } = workSummary;
    // The employee's id is added only for absences; spreading false adds nothing for the other
    // entry types.
    const parameters = { date: new Date(workDate), wrksId, ...(entryType === 'AbsentLta' && { empId }) };
    // Index and page size stay out of the key; they go only into the first load below.
    const key = { entryType, entryField, parameters };
    // The extra option needs a list below it: without items the result stays empty.
    const toOptions = (items: PtaNamedRecord[]): PtaLookupOption[] => [
      ...(extra && items.length ? [extra] : []),
      ...items.map(({ name, locName }) => ({ label: { value: locName }, value: name })),
    ];
    store.dispatch(LoadPtaLookup({ ...key, parameters: { ...parameters, index: 0, max } }));
    return {
      mode: SelectorMode.SINGLE_SELECT,
      title: { translationKey: TITLES[entryField] },
      enableSearch: true,
      searchPlaceholder: { translationKey: 'pta.mob_search' },
      forceClientSearch: true,
      selectedValues: selected ? [selected] : undefined,
      optionsSource: {
        items: () => store.select(selectPtaLookupItems(key)).pipe(map(toOptions)),
        loading: () => store.select(selectPtaLookupLoading(key)),
        hasMore: () => store.select(selectPtaLookupHasMore(key)),
        error: () => store.select(selectPtaLookupError(key)),
        loadMore: () => store.dispatch(LoadMorePtaLookup(key)),
        refreshData: () => undefined,
      },
      actions: [
        {
          label: { translationKey: 'pta.mob_save' },
          isPrimary: true,
          // Saving without a choice gives an undefined option, and onChoice isn't called.
          handler: ([option]: (PtaLookupOption | undefined)[]) => option && onChoice(option.value),
        },
      ],
    };
  };
}
