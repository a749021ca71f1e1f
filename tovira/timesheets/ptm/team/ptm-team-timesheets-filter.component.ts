/*
 * Copies the team filters from the store into subjects when the form is created: one for the pay
 * cycle, one for the status and one for each group number. Tapping a row opens a selector that
 * starts from the subject's value and puts the choice back into it. Pay cycles and statuses are
 * read from the store through sourceOf, while a group brings its options along. Submitting turns
 * the subjects into store actions and closes the form.
 */
import { Component, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import type { Loadable } from '@frame/state/loadable';
import { Store } from '@ngrx/store';
import {
  ALL_STATUS_ID,
  ClearStatusFilter,
  getPtmManagerFilterGroups,
  getPtmPayCycleSummary,
  getPtmTeamFilters,
  getPtmTimesheetManagerSettings,
  LoadPayCycleSummary,
  LoadTimesheetManagerSettings,
  MAX_EMPLOYEE_GROUPS,
  OptionSelectorTheme,
  PTM_PAGE_SIZE,
  SetManagerFilterGroupOptions,
  SetPayCycleFilter,
  SetStatusFilter,
  type PtmGroupOption,
  type PtmManagerFilterGroup,
  type PtmStatusCount,
} from '@tovira/time/ptm';
import { FormSubmission, PlaForms, PlaSharedModule, isoDay } from '@tovira/ui';
import { SelectionModalService, SelectorMode, type OptionsSource } from '@tovira/ui/option-selector';
import { BehaviorSubject, map, of, type Observable } from 'rxjs';
import { STATUS_LOOKS } from '../ptm-timesheet-formats';
import { PtmOptionSelectorService, type FilterOption } from './ptm-option-selector.service';

type Status = Pick<PtmStatusCount, 'statusId'>;

/**
 * Turns a loadable from the store into the source that the selector reads. `optionsOf` is called
 * only once there is a value; until then the list is empty, and the loading and error states tell
 * why.
 */
function sourceOf<T>(
  load$: Observable<Loadable<T | null>>,
  optionsOf: (value: T) => FilterOption[],
  reload: () => void,
): OptionsSource {
  return {
    items: () => load$.pipe(map(({ value }) => (value ? optionsOf(value) : []))),
    loading: () => load$.pipe(map(({ loading }) => loading)),
    error: () => load$.pipe(map(({ error }) => error)),
    // A load brings the whole list, so there is no further page; loading more and refreshing both
    // just load again.
    hasMore: () => of(false),
    loadMore: reload,
    refreshData: reload,
  };
}

/** The manager's filters. They are only stored when the manager taps "Apply". */
@Component({
  selector: 'ptm-team-timesheets-filter',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form [title]="'mobile.filter.filters' | translate" [submitLabel]="'pellora.Apply' | translate">
      <form (submit)="apply($event)">
        <div class="pla-divided" role="list">
          <zuv-list-item (zuvListItemClicked)="showPayCycleFilters()">
            <p class="zuv-line-primary">{{ 'mobile.time.payCycle' | translate }}</p>
            <p class="zuv-line-tertiary">{{ (selectedPayCycle$ | async)?.name }}</p>
            <zuv-icon slot="right" name="menu-caret-right" flipRtl />
          </zuv-list-item>
          <zuv-list-item (zuvListItemClicked)="showStatusFilters()">
            <p class="zuv-line-primary">{{ 'mobile.time.status' | translate }}</p>
            <p class="zuv-line-tertiary">{{ nameOf(selectedStatus$ | async) }}</p>
            <zuv-icon slot="right" name="menu-caret-right" flipRtl />
          </zuv-list-item>
          @for (group of managerFilterGroups$ | async; track group.groupNumber) {
            <zuv-list-item (zuvListItemClicked)="showManagerFilterGroup(group)">
              <p class="zuv-line-primary">{{ group.groupCaption }}</p>
              @if (describe(selectedGroupOptions[group.groupNumber - 1] | async); as chosen) {
                <p class="zuv-line-tertiary">{{ chosen }}</p>
              }
              <zuv-icon slot="right" name="menu-caret-right" flipRtl />
            </zuv-list-item>
          }
        </div>
      </form>
    </pla-form>
  `,
})
export class PtmTeamTimesheetsFilterComponent {
  private readonly store = inject(Store);
  private readonly submission = new FormSubmission();
  private readonly translation = inject(TranslationService);
  private readonly selections = inject(SelectionModalService);
  private readonly optionSelectorSvc = inject(PtmOptionSelectorService);
  private readonly filters = this.store.selectSignal(getPtmTeamFilters);

  protected readonly managerFilterGroups$ = this.store.select(getPtmManagerFilterGroups);
  /**
   * Read once: a later change in the store doesn't overwrite what the manager is choosing.
   */
  protected readonly selectedPayCycle$ = new BehaviorSubject(this.filters().payCycle);
  /**
   * No status in the store becomes ALL_STATUS_ID, so the selector has an option to mark; apply()
   * translates it back.
   */
  protected readonly selectedStatus$ = new BehaviorSubject<Status>({
    statusId: this.filters().status ?? ALL_STATUS_ID,
  });
  /**
   * Group numbers start at 1 and the array at 0, so group 2 is at index 1. Groups without stored
   * options get an empty list, which gives every number up to MAX_EMPLOYEE_GROUPS a subject. The
   * template and showManagerFilterGroup rely on that.
   */
  protected readonly selectedGroupOptions = Array.from({ length: MAX_EMPLOYEE_GROUPS }, (_, index) => {
    const selected = this.filters().groupOptions.find(({ groupNumber }) => groupNumber === index + 1);
    return new BehaviorSubject(selected?.options ?? []);
  });

  protected nameOf(status: Status | null): string {
    // A null status, or an id without a look, gets the label for all statuses.
    const look = status && STATUS_LOOKS[status.statusId];
    return this.translation.instant(look?.label ?? 'mobile.ptm.timesheets.status.all');
  }

  protected describe(options: PtmGroupOption[] | null): string | undefined {
    return options?.map(({ description }) => description).join(', ');
  }

  protected showManagerFilterGroup({ groupNumber, groupCaption, options }: PtmManagerFilterGroup): void {
    const holder = this.selectedGroupOptions[groupNumber - 1];
    // The selector returns ids, but the store needs the options. Filtering the group's list keeps
    // its order: from 4, 5, 6 the ids [6, 4] give 4, 6.
    const handler = (ids: number[]) => holder.next(options.filter(({ id }) => ids.includes(id)));
    void this.selections.show({
      mode: SelectorMode.MULTI_SELECT,
      title: { value: groupCaption },
      enableSearch: options.length > PTM_PAGE_SIZE,
      options: options.map(({ id, description }) => ({ value: id, label: { value: description } })),
      selectedValues: holder.value.map(({ id }) => id),
      actions: [{ label: { translationKey: 'pellora.Done' }, isPrimary: true, handler }],
    });
  }

  protected showPayCycleFilters(): void {
    const chosen = this.selectedPayCycle$.value;
    this.optionSelectorSvc.show({
      mode: SelectorMode.SINGLE_SELECT,
      title: { translationKey: 'mobile.time.payCycle' },
      selected: chosen ? [chosen.name] : [],
      theme: OptionSelectorTheme.Simple,
      enableSearch: false,
      optionsSource: sourceOf(
        this.store.select(getPtmTimesheetManagerSettings),
        ({ payCycles }) =>
          payCycles.map(cycle => ({ value: cycle.name, label: { value: cycle.name }, raw: JSON.stringify(cycle) })),
        () => this.store.dispatch(LoadTimesheetManagerSettings()),
      ),
      // The option's value is only the name, so the cycle with its policies comes back out of
      // `raw`. If nothing was chosen, the loop doesn't run and the earlier choice stays.
      onApply: options => options.forEach(({ raw }) => this.selectedPayCycle$.next(JSON.parse(raw))),
    });
  }

  protected showStatusFilters(): void {
    // The count appears only in the selector's label; the row of the form shows the name alone.
    const optionOf = (status: PtmStatusCount): FilterOption => ({
      value: status.statusId,
      label: { value: `${this.nameOf(status)} (${status.count})` },
      raw: JSON.stringify(status),
    });
    this.optionSelectorSvc.show({
      mode: SelectorMode.SINGLE_SELECT,
      title: { translationKey: 'mobile.time.status' },
      selected: [this.selectedStatus$.value.statusId],
      theme: OptionSelectorTheme.Simple,
      enableSearch: false,
      optionsSource: sourceOf(
        this.store.select(getPtmPayCycleSummary),
        ({ statuses }) => statuses.map(optionOf),
        () => {
          // Without a stored pay cycle the summary is requested with an empty list of policies.
          const policies = this.filters().payCycle?.policies ?? [];
          this.store.dispatch(LoadPayCycleSummary({ date: this.currentDate(), policies }));
        },
      ),
      onApply: options => options.forEach(({ raw }) => this.selectedStatus$.next(JSON.parse(raw))),
    });
  }

  protected apply(event: Event): void {
    // Keeps the browser from sending the form itself, which would reload the page.
    event.preventDefault();
    // Groups without a choice are included with an empty list, so that clearing a group reaches
    // the store as well.
    const groups = this.selectedGroupOptions.map(({ value }, index) => ({ groupNumber: index + 1, options: value }));
    this.store.dispatch(SetManagerFilterGroupOptions(groups));
    const payCycle = this.selectedPayCycle$.value;
    // Without a chosen pay cycle nothing is dispatched, and the stored one remains.
    if (payCycle) this.store.dispatch(SetPayCycleFilter({ payCycle, currentDate: this.currentDate() }));
    const { statusId } = this.selectedStatus$.value;
    // ALL_STATUS_ID stands for no filter and is therefore never stored as a status.
    this.store.dispatch(statusId === ALL_STATUS_ID ? ClearStatusFilter() : SetStatusFilter(statusId));
    void this.submission.close();
  }

  private currentDate(): string {
    // The day in the filters has priority; isoDay() is used only when none is set.
    return this.filters().currentDate ?? isoDay();
  }
}
