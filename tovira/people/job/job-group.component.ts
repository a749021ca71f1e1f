/*
 * Supplies the selectors for job group, job, manager, organisation levels and the coded lists. The
 * `get...Config` methods read the form when they are called, to preselect its current values, and
 * write to it only when the user applies a choice. Choosing another job group empties the job,
 * because the jobs offered depend on the group. The manager selector differs from the rest: its
 * options come from a people search that loads in pages and is reset after use.
 */
import { Component, computed, inject, input, signal } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import type { FormControl } from '@angular/forms';
import type { LocalizedString } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { PeopleSearch, isSamePersonById, type Code } from '@tovira/core/people';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import {
  SelectorMode,
  type OptionSelectorConfiguration,
  type OptionsSource,
  type SelectorOption,
} from '@tovira/ui/option-selector';
import type { JobGroup, OrgLevel } from './job-api';
import {
  codeChoice,
  defaultJobGroup,
  getFilteredJobs,
  managerOption,
  optionOf,
  type JobSalaryData,
  type JobSalaryForm,
} from './job-salary-form';

/**
 * Counted after trimming, so a single letter with spaces around it is still too short.
 */
const SHORTEST_MANAGER_SEARCH = 2;
const SEARCH: LocalizedString = { translationKey: 'pellora.Search' };

/** The job part of the job and salary form. */
@Component({
  selector: 'pla-job-group',
  imports: [PlaForms, PlaSharedModule],
  templateUrl: './job-group.component.html',
})
export class JobGroupComponent {
  private readonly translation = inject(TranslationService);

  readonly jobForm = input.required<JobSalaryForm['controls']['job']>();
  readonly data = input.required<JobSalaryData>();

  /** The gateway describes these two by translation keys. */
  protected readonly hourlySalariedConfig = computed(() =>
    codeChoice(this.data().hourlySalariedList, translationKey => ({ translationKey })),
  );
  protected readonly fullPartTimeConfig = computed(() =>
    codeChoice(this.data().fullPartTimeList, translationKey => ({ translationKey })),
  );
  protected readonly employeeTypeConfig = computed(() => codeChoice(this.data().employeeTypes));
  /**
   * `getConfig` is a function so that the preselected value is the one in the form at the time of
   * the call, not at the time the data arrived.
   */
  protected readonly orgLevels = computed(() =>
    this.data().orgLevels.map(level => ({ ...level, getConfig: () => this.getOrgLevelConfig(level) })),
  );

  private readonly managerSearch = new PeopleSearch();
  private readonly managerSearchInput = signal('');
  /**
   * Without a query, the only option is the manager from the loaded data, if there is one. With a
   * query, people who have left and the employee themselves are removed, as nobody can be their
   * own manager. This happens after the search, so a page of results can yield fewer options than
   * it contains.
   */
  private readonly managerOptions = computed(() => {
    const { manager, profile } = this.data();
    if (!this.managerSearchInput()) return manager ? [managerOption(manager)] : [];
    return this.managerSearch
      .results()
      .filter(({ id, terminationInfo }) => !terminationInfo && !isSamePersonById(id, profile.id))
      .map(managerOption);
  });
  /**
   * Must stay below `managerSearch` and `managerOptions`, which it reads while it is being
   * created. It is a field because `toObservable` needs an injection context.
   */
  private readonly managerDataSource = this.createManagerSource();

  /**
   * Unlike the other selectors, this one doesn't set its control directly: the change has to go
   * through `onJobGroupChanged`, which also clears the job.
   */
  readonly getJobGroupConfig = () =>
    this.codeSelector(
      this.jobForm().controls.jobGroup,
      [defaultJobGroup, ...this.data().jobGroups],
      { translationKey: 'pellora.JobGroup' },
      options => this.onJobGroupChanged(options),
    );

  /**
   * The jobs are filtered by the group chosen at the time of the call, so a configuration obtained
   * before a change of group still lists the old jobs.
   */
  readonly getJobConfig = () => {
    const { job, jobGroup } = this.jobForm().controls;
    const jobs = getFilteredJobs(this.data().jobs, jobGroup.value[0]?.value.code);
    return this.codeSelector(job, jobs, { translationKey: 'pellora.NewJob' }, options => job.setValue(options));
  };

  readonly getManagersConfig = (): OptionSelectorConfiguration => {
    const control = this.jobForm().controls.manager;
    return {
      ...selector({ translationKey: 'pellora.Manager' }, options => {
        // The choice is stored first. Then the search is emptied, so that the next opening doesn't
        // start with the old results.
        control.setValue(options);
        this.searchManagers('');
      }),
      optionsSource: this.managerDataSource,
      selectedValues: control.value.map(({ value }) => value),
      searchPlaceholder: SEARCH,
      useClientSearchLogic: true,
      onSearchInput: text => this.searchManagers(text),
      // Does the same reset when the selector is closed without applying.
      onDismiss: () => this.searchManagers(''),
    };
  };

  getOrgLevelConfig({ level, label, values }: OrgLevel): OptionSelectorConfiguration {
    // Relies on the form having a control for each level in the data.
    const control = this.jobForm().controls.orgLevels.controls[level];
    // The empty code is how the form records that no value is chosen. Placed first, it lets the
    // user clear a level.
    const none = { code: '', description: this.translation.instant('pellora.None') };
    return {
      ...this.codeSelector(control, [none, ...values], { value: label ?? '' }, options => control.setValue(options)),
      searchPlaceholder: SEARCH,
    };
  }

  onJobGroupChanged(options: SelectorOption<JobGroup>[]): void {
    const { job, jobGroup } = this.jobForm().controls;
    // Expects at least one option. Applying the same group again returns here and so keeps the job
    // already chosen.
    if (options[0].value.code === jobGroup.value[0]?.value.code) return;
    jobGroup.setValue(options);
    // The old job may not exist in the new group. Besides emptying the control, `reset` marks it
    // as pristine and untouched.
    job.reset([]);
  }

  private searchManagers(text: string): void {
    // "A" becomes an empty query and brings back the current manager; " An " becomes "An".
    const query = text.trim().length < SHORTEST_MANAGER_SEARCH ? '' : text.trim();
    this.managerSearchInput.set(query);
    this.managerSearch.search(query);
  }

  private codeSelector<Item extends Code>(
    control: FormControl<SelectorOption<Item>[]>,
    items: Item[],
    title: LocalizedString,
    apply: (options: SelectorOption<Item>[]) => void,
  ): OptionSelectorConfiguration<Item> {
    return {
      ...selector(title, apply),
      options: items.map(optionOf),
      selectedValues: control.value.map(({ value }) => value.code),
      // The options hold whole items but the selection holds only codes; this reduces an item to
      // its code so that the two can be matched.
      valueComparator: ({ code }) => code,
    };
  }

  private createManagerSource(): OptionsSource<string> {
    const search = this.managerSearch;
    const [items$, loading$, hasMore$, error$] = [
      toObservable(this.managerOptions),
      toObservable(search.loading),
      toObservable(search.hasMore),
      toObservable(search.error),
    ];
    // The streams are created once and handed out on every call, so opening the selector again
    // doesn't convert the signals anew. `refreshData` repeats the query in use instead of clearing
    // it.
    return {
      items: () => items$,
      loading: () => loading$,
      hasMore: () => hasMore$,
      error: () => error$,
      loadMore: () => search.loadMore(),
      refreshData: () => search.search(this.managerSearchInput()),
    };
  }
}

function selector<Value>(
  title: LocalizedString,
  apply: (options: SelectorOption<Value>[]) => void,
): OptionSelectorConfiguration<Value> {
  // The common frame of the selectors. It has no options of its own, so callers add `options` or
  // an `optionsSource`. `apply` runs only through the Apply action, never on mere selection.
  return {
    mode: SelectorMode.SINGLE_SELECT,
    title,
    enableSearch: true,
    actions: [{ label: { translationKey: 'pellora.Apply' }, isPrimary: true, handler: apply }],
  };
}
