/*
 * Lists the changes made to a period's entries and punches, grouped by the day of the edit, with
 * old and new values side by side. The history and the chosen filters live in the store; the list
 * is computed from both, so choosing a filter narrows it without loading again. The same test
 * decides which changes stay in the list and which of their fields are drawn. The remaining
 * methods turn raw values into texts in the time zone of the change.
 */
import { Component, Input, computed, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { Store } from '@ngrx/store';
import {
  HistoryField,
  vaqApiLoadTimesheetChanges,
  vaqSetChangesFilters,
  VaqTimeHelperService,
  type VaqChoice,
  type VaqHistoryValue,
  type VaqTimesheetChange,
} from '@tovira/time/vaq';
import { PlaDatePipe, PlaForms, PlaSharedModule, dayOfInstant } from '@tovira/ui';
import type { FilterBarConfig } from '@tovira/ui/filter-bar';
import { SelectorMode } from '@tovira/ui/option-selector';
import { map } from 'rxjs';
import { injectEmployeeName } from '../core/employee-name';
import { VaqEntryTextsService, type DurationOption } from '../core/vaq-entry-texts.service';
import { VaqCodeFilterOptions, VaqFieldFilterOptions, VaqUpdatedByFilterOptions } from '../core/vaq-filter-options';
import * as Select from '../core/vaq-timesheet.selectors';

type Change = VaqTimesheetChange;

const TYPES: Record<Change['type'], string> = {
  ADDED: 'vaq.ta.page.employee.timesheet.editHistory.type.added',
  CHANGED: 'vaq.ta.page.employee.timesheet.editHistory.type.changed',
  DELETED: 'vaq.ta.page.employee.timesheet.editHistory.type.deleted',
};

/** Groups changes by the day on which they were made, in the device's time zone. */
function groupByDay(history: readonly Change[]) {
  // A Map keeps the order of insertion, so days appear in the order in which the history first
  // names them. Changes A on Monday, B on Tuesday and C on Monday give Monday with A and C, then
  // Tuesday with B.
  const groups = new Map<string, Change[]>();
  for (const change of history) {
    // The day of the edit, which can differ from the change's own date. That date belongs to the
    // entry and is shown in its detail line.
    const date = dayOfInstant(change.currentEdit.createdTimestamp);
    groups.set(date, [...(groups.get(date) ?? []), change]);
  }
  return [...groups].map(([date, entries]) => ({ date, entries }));
}

/** Who changed what in a period's entries and punches. */
@Component({
  selector: 'vaq-timesheet-changes',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      hideSubmitButton
      [displayFormActions]="false"
      [title]="'vaq.ta.page.employee.timesheet.editHistory' | translate"
      [subtitle]="[employeeName(), { startDate, endDate } | plaDateRange]">
      @if (currentTimesheetHistoryItems()?.length) {
        <pla-filter-bar [filterGroup]="filterGroup" />
      }
      <pla-infinite-list
        lblEmptyToken="vaq.ta.page.employee.timesheet.summary.noDataAvailable"
        [wrapInCard]="false"
        [items]="histories()"
        [state]="state()"
        (reload)="reload()">
        @for (group of histories(); track group.date) {
          <pla-section-heading [label]="getHeaderDate(group.date)" />
          @for (change of group.entries; track $index) {
            <div class="pla-surface pla-divided">
              <pla-detail [label]="(types[change.type] | translate) + ', ' + change.updatedBy">
                <strong>{{ change.date | plaDate: 'materialDate' }}</strong> {{ getTimeEntryDetail(change) }}
              </pla-detail>
              @for (changed of change.changedValues; track changed.field) {
                @if (displayCurrentItem(change, changed.field)) {
                  @let before = getDisplayValue(changed.oldValue, changed.field, change);
                  @let after = getDisplayValue(changed.newValue, changed.field, change);
                  <pla-detail inline [label]="fields.labelOf(changed.field)">
                    @if (before !== null) {
                      <del>{{ before }}</del>
                    }
                    @if (after !== null) {
                      <ins>{{ after }}</ins>
                    }
                  </pla-detail>
                }
              }
            </div>
          }
        }
      </pla-infinite-list>
    </pla-form>
  `,
  styleUrl: '../core/modal-list.css',
  styles: `
    del {
      color: var(--pla-quiet);
    }
    ins {
      margin-inline-start: var(--zuv_ref_spacing_08);
      text-decoration: none;
    }
  `,
})
export class VaqTimesheetChangesComponent {
  private readonly store = inject(Store);
  private readonly vaqTimeHelperService = inject(VaqTimeHelperService);
  private readonly texts = inject(VaqEntryTextsService);
  private readonly translation = inject(TranslationService);
  private readonly dates = inject(PlaDatePipe);
  private readonly timesheetConfig = this.store.selectSignal(Select.selectConfigGroup);
  private readonly allLaborMetrics = this.store.selectSignal(Select.selectAllLaborMetrics);
  private readonly isManager = this.store.selectSignal(Select.selectIsManager);
  /**
   * The same filters as an observable and as a signal: the filter bar takes its current values
   * from the observable, and the computed list reads the signal.
   */
  private readonly viewChangesFilters$ = this.store.select(Select.selectChangesFilters);
  private readonly filters = this.store.selectSignal(Select.selectChangesFilters);
  protected readonly employeeName = injectEmployeeName();

  /**
   * Set when the form is opened and needed again by reload, which has to ask for the same period.
   */
  @Input({ required: true }) startDate!: string;
  @Input({ required: true }) endDate!: string;
  @Input() durationTimeFormatDisplayOption?: DurationOption;

  protected readonly types = TYPES;
  /**
   * Serves twice: as the options of the field filter and as the source of the labels for changed
   * fields.
   */
  protected readonly fields = inject(VaqFieldFilterOptions);
  protected readonly state = this.store.selectSignal(Select.selectHistoryState);
  /**
   * The unfiltered history. The filter bar depends on it and not on the filtered list, so it stays
   * available for clearing filters that leave nothing.
   */
  protected readonly currentTimesheetHistoryItems = this.store.selectSignal(Select.selectHistory);
  /**
   * A change stays if at least one of its changed fields passes, so no card appears without rows.
   * A change without changed values is dropped as well.
   */
  protected readonly histories = computed(() =>
    groupByDay(
      (this.currentTimesheetHistoryItems() ?? []).filter(change =>
        change.changedValues.some(({ field }) => this.displayCurrentItem(change, field)),
      ),
    ),
  );
  /**
   * The names fields, updatedBy and codes link three places: the filters, their current values in
   * the store and the argument of save. Renaming one means renaming it in all of them.
   */
  protected readonly filterGroup: FilterBarConfig = {
    filters: [
      {
        name: 'fields',
        label: { translationKey: 'vaq.ta.page.employee.timesheet.editHistory.field' },
        dataSource: this.fields,
      },
      {
        name: 'updatedBy',
        label: { translationKey: 'vaq.ta.page.employee.timesheet.editHistory.updatedBy' },
        dataSource: inject(VaqUpdatedByFilterOptions),
      },
      {
        name: 'codes',
        label: { translationKey: 'vaq.ta.domain.timeCode.entity' },
        dataSource: inject(VaqCodeFilterOptions),
      },
    ].map(filter => ({ ...filter, type: SelectorMode.MULTI_SELECT, clearable: true })),
    currentValues: Object.fromEntries(
      (['fields', 'updatedBy', 'codes'] as const).map(name => [
        name,
        { fromObservable: this.viewChangesFilters$.pipe(map(chosen => chosen[name])) },
      ]),
    ),
    // Updates the store, from where the choice comes back both to the filter bar and to the
    // computed list.
    save: ({ fields, updatedBy, codes }) => this.store.dispatch(vaqSetChangesFilters({ fields, updatedBy, codes })),
  };

  protected reload(): void {
    // The filters are not part of the request. They are applied afterwards to whatever the store
    // receives.
    this.store.dispatch(
      vaqApiLoadTimesheetChanges({ startDate: this.startDate, endDate: this.endDate, isManager: this.isManager() }),
    );
  }

  protected getHeaderDate(date: string) {
    return this.dates.transform(date, 'fullDate');
  }

  protected displayCurrentItem({ updatedBy, currentEdit }: Change, field: string): boolean {
    // An empty selection lets everything through. Otherwise one match is enough, and a missing
    // value is compared as an empty text.
    const passes = (chosen: string[], value = '') => !chosen.length || chosen.includes(value);
    const filters = this.filters();
    // The three filters must pass together. With duration as the chosen field and nothing else, a
    // change of start time and duration keeps its card but shows just the duration row.
    return (
      passes(filters.fields, field) &&
      passes(filters.updatedBy, updatedBy) &&
      passes(filters.codes, currentEdit.timeCode?.code)
    );
  }

  protected getTimeEntryDetail({ date, currentEdit, timeZone }: Change): string {
    const { punch, timestamp, startTime, endTime, timeCode, duration } = currentEdit;
    // A missing instant gives an empty text, so an entry with one open end can still be shown as a
    // range.
    const time = (instant?: string) => (instant ? this.texts.timeOn(date, instant, timeZone) : '');
    // Punches come first, as they are described by one time and their type. A type without a known
    // name is handed to the translation as it is.
    if (punch) {
      const name = this.translation.instant(this.vaqTimeHelperService.getPunchType(punch.type) ?? punch.type);
      return timestamp ? `${time(timestamp)}, ${name}` : '';
    }
    const config = this.timesheetConfig();
    // Without a time code, or before the configuration has loaded, the code stays empty.
    const code =
      timeCode && config ? this.vaqTimeHelperService.laborMetricDisplayFilter(timeCode, config.payTypeDisplayType) : '';
    // One of the two times is enough for a range. Entries without times fall through to their
    // duration, and a duration of zero gives an empty text.
    if (startTime || endTime) return `${this.vaqTimeHelperService.range(time(startTime), time(endTime))}, ${code}`;
    return duration ? `${this.texts.duration(duration, this.durationTimeFormatDisplayOption)}, ${code}` : '';
  }

  protected getDisplayValue(value: VaqHistoryValue, field: string, { date, timeZone }: Change): string | number | null {
    // Null tells the template to leave out the element, so an added value shows no deleted text
    // and a removed one shows no inserted text.
    if (value === undefined || value === '') return null;
    if (typeof value === 'object') {
      // Labor metrics are recognised by their name key, which history uses as the field name.
      // Until the metrics have loaded, a choice shows its description without the code.
      const isMetric = this.allLaborMetrics()?.some(({ nameKey }) => nameKey === field);
      const labelCode = ({ description, code }: VaqChoice) => (isMetric ? `${description} - ${code}` : description);
      // Handles a single choice and a list alike: flat unwraps the list. Two metric choices
      // become, for example, "Paint - P1, Wood - W2".
      return [value].flat().map(labelCode).join(', ');
    }
    // A duration of zero also counts as no value. Number is needed because the history value may
    // be a text.
    if (field === HistoryField.duration)
      return value ? this.texts.duration(Number(value), this.durationTimeFormatDisplayOption) : null;
    // The field name decides whether the value is an instant, since the value itself does not show
    // it. Punch fields are named by their punch type.
    const isTime =
      field === HistoryField.startTime ||
      field === HistoryField.endTime ||
      this.vaqTimeHelperService.isValidPunch(field);
    // Instants are shown in the time zone of the change, relative to its date. Values of other
    // fields are returned unchanged.
    return isTime ? this.texts.timeOn(date, String(value), timeZone) : value;
  }
}
