/*
 * Displays the change history of a position with a year dropdown and a filter drawer. Checked
 * options and the dates in the pickers are edits; they take effect when apply copies them into the
 * applied signal and reports them to the parent, which does the loading. Opening the page goes the
 * other way, from the inputs to the applied filters and on to the controls. The options are
 * checked by translated label, so codes are converted on the way in and on the way out.
 */
import {
  Component,
  ElementRef,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
  type OnInit,
} from '@angular/core';
import { FormControl } from '@angular/forms';
import { ZuvCheckbox, ZuvCheckboxGroup, ZuvChip, ZuvChipGroup, ZuvTaskDrawer } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { PlaSharedModule } from '@tovira/ui';
import { PlaForms } from '@tovira/ui/forms';
import { SelectorMode } from '@tovira/ui/option-selector';
import {
  StructureRulesService,
  TenantFeature,
  type NodeSummary,
  type PositionHistory,
  type PositionHistoryQuery,
  type TenantStatus,
} from '../../core';
import { ErrorBannerComponent } from '../../shared';
import { DateRangeFilterComponent } from '../filters/date-range-filter.component';
import { AbovePageDirective, checkedValues, countRanges, type Bounds } from '../filters/drawer';
import { FilterButtonComponent } from '../filters/filter-button.component';
import { CHANGE_EVENTS } from './change-events';
import { PositionsHistoryCardComponent } from './positions-history-card.component';

/**
 * Leaves out the position and the year, which the container adds to the query itself.
 */
export type HistoryFilters = Omit<PositionHistoryQuery, 'positionId' | 'year'>;

/**
 * Stands for all years inside the dropdown only. The input and the output use an empty text for
 * that, so ngOnInit and selectYear convert between the two.
 */
const ALL_YEARS = 'all';
/**
 * Shared by the initial state and each reset; the code below replaces it and doesn't change it in
 * place.
 */
const NO_FILTERS = { show: [] as string[], transaction: {} as Bounds, effective: {} as Bounds };

@Component({
  selector: 'bs-pa-position-history',
  imports: [
    AbovePageDirective,
    DateRangeFilterComponent,
    ErrorBannerComponent,
    FilterButtonComponent,
    PlaForms,
    PlaSharedModule,
    PositionsHistoryCardComponent,
    ZuvCheckbox,
    ZuvCheckboxGroup,
    ZuvChip,
    ZuvChipGroup,
    ZuvTaskDrawer,
  ],
  templateUrl: './position-history.component.html',
  styleUrls: ['../table/list-page.css', '../filters/drawer.css'],
  styles: `
    :host {
      max-inline-size: 60rem;
      margin-inline: auto;
    }

    .controls {
      display: flex;
      align-items: center;
      gap: var(--zuv_ref_spacing_08);

      pla-select {
        inline-size: 12rem;
      }
    }
  `,
})
export class PositionHistoryComponent implements OnInit {
  private readonly sharedDataService = inject(StructureRulesService);
  private readonly translation = inject(TranslationService);

  readonly positionHistoryData = input<PositionHistory>();
  readonly nodeDataDto = input<NodeSummary>();
  readonly tenantDto = input<TenantStatus>();
  /** Shown until the history has been loaded, which has its own title. */
  readonly storedName = input('');
  readonly years = input<number[]>([]);
  /** The year with which the page opens. Empty for all years. */
  readonly year = input('');
  /** The filters with which the page opens. */
  readonly filters = input<HistoryFilters>({});
  readonly isLoading = input(false);
  readonly hasError = input(false);

  readonly refreshClickEvent = output<string>();
  readonly filterSelectionEvent = output<HistoryFilters>();
  /** Empty for all years. */
  readonly yearsDropdownSelectionEvent = output<string>();
  readonly pathClickedFromHistoryEvent = output();
  readonly resetDrawerClickedEvent = output();

  /**
   * Angular throws when a required query is read before the view exists, so this is for handlers
   * that run after rendering.
   */
  private readonly filterDrawer = viewChild.required<unknown, ElementRef<HTMLZuvTaskDrawerElement>>('filterDrawer', {
    read: ElementRef,
  });
  private readonly dateRangePickerEl = viewChild.required<DateRangeFilterComponent>('transactionDates');
  /**
   * Optional, unlike the first picker: while it is absent, apply takes an empty range for the
   * effective dates.
   */
  private readonly effectiveDateRangePicker = viewChild<DateRangeFilterComponent>('effectiveDates');

  protected readonly filterOptions = Object.entries(CHANGE_EVENTS).map(([key, { label }]) => ({
    key,
    value: this.translation.instant(label),
  }));
  /**
   * Gets its starting value in ngOnInit; a later change of the year input doesn't move it.
   */
  protected readonly yearControl = new FormControl(ALL_YEARS);
  protected readonly yearChoice = computed(() => ({
    mode: SelectorMode.SINGLE_SELECT,
    options: [
      { value: ALL_YEARS, label: { translationKey: 'cxhr.positionStructure.viewPosition.allYears' } },
      ...this.years().map(year => ({ value: `${year}`, label: { value: `${year}` } })),
    ],
  }));
  /**
   * The loaded title wins over the stored name, which may be empty.
   */
  protected readonly positionName = computed(() => this.positionHistoryData()?.title || this.storedName());
  /**
   * A node path "HQ/Sales" and the name "Clerk" give "HQ/Sales/Clerk". It stays empty until both
   * parts are there, so no half path appears.
   */
  protected readonly positionPath = computed(() => {
    const node = this.nodeDataDto();
    return node && this.positionName() ? `${node.path}/${this.positionName()}` : '';
  });
  protected readonly positionRecords = computed(() => this.positionHistoryData()?.historyRecords ?? []);
  protected readonly enableEffectiveDateFeature = computed(() =>
    this.sharedDataService.checkForFeatureFlagEnabled(this.tenantDto()?.features, TenantFeature.effectiveDating),
  );

  /** The labels of the checked "Show" options. */
  protected readonly checked = signal<string[]>([]);
  protected readonly hasDateError = signal(false);
  /**
   * A signal, because the count on the filter button is derived from it.
   */
  private readonly applied = signal(NO_FILTERS);
  /**
   * Two event types, a transaction range with both dates and no effective dates give 3, as a range
   * counts once.
   */
  protected readonly selectionCount = computed(() => {
    const { show, transaction, effective } = this.applied();
    return show.length + countRanges(transaction, effective);
  });

  constructor() {
    // The second date picker appears once the company's features are known.
    effect(() => {
      // These two reads are the effect's only dependencies: it runs again when a picker appears,
      // and the new picker then gets the applied dates.
      const [transaction, effective] = [this.dateRangePickerEl(), this.effectiveDateRangePicker()];
      // Reading applied outside the tracking keeps a later change of the filters from refilling
      // the pickers through this effect.
      untracked(() => {
        void transaction.show(this.applied().transaction);
        void effective?.show(this.applied().effective);
      });
    });
  }

  /**
   * Waits for ngOnInit because the inputs have no values from the parent yet in the constructor.
   * It doesn't report, since the parent already loads with these filters.
   */
  ngOnInit(): void {
    this.yearControl.setValue(this.year() || ALL_YEARS);
    const { changeEventTypes, fromDate, toDate, fromEffectiveDate, toEffectiveDate } = this.filters();
    // Turns codes into labels in the order of the options. A code that matches no option is left
    // out.
    const show = this.filterOptions.filter(({ key }) => changeEventTypes?.includes(key)).map(({ value }) => value);
    this.applied.set({
      show,
      transaction: { start: fromDate, end: toDate },
      effective: { start: fromEffectiveDate, end: toEffectiveDate },
    });
    this.checked.set(show);
  }

  protected toggleDrawer(): void {
    void this.filterDrawer().nativeElement.triggerDrawer();
  }

  protected selectYear(value: string): void {
    this.yearsDropdownSelectionEvent.emit(value === ALL_YEARS ? '' : value);
  }

  /**
   * Changes only the edits; the records and the count stay as they are until apply.
   */
  protected applyFilter({ detail }: CustomEvent<{ value: string; checked: unknown }[]>): void {
    this.checked.set(checkedValues(detail));
  }

  /**
   * Works at once, without apply: the checked labels become the applied ones and are reported. The
   * date ranges stay as they were last applied.
   */
  protected removeFilter(label: string): void {
    this.checked.update(labels => labels.filter(other => other !== label));
    this.applied.update(applied => ({ ...applied, show: this.checked() }));
    this.report();
  }

  protected async apply(): Promise<void> {
    const transaction = await this.dateRangePickerEl().read();
    const effectivePicker = this.effectiveDateRangePicker();
    // An absent picker yields an empty, valid range, while null from a picker means that it shows
    // an error. Either picker can stop the apply.
    const effective = effectivePicker ? await effectivePicker.read() : {};
    this.hasDateError.set(!transaction || !effective);
    if (!transaction || !effective) return;
    this.applied.set({ show: this.checked(), transaction, effective });
    this.report();
    await this.filterDrawer().nativeElement.close();
  }

  /**
   * The applied filters must be emptied first, because showApplied copies from them. The parent
   * hears of it through its own output instead of a report with empty values.
   */
  protected reset(): void {
    this.applied.set(NO_FILTERS);
    this.showApplied();
    this.resetDrawerClickedEvent.emit();
  }

  /**
   * Puts the controls back to the applied filters, which discards edits that weren't applied. The
   * pickers are filled without waiting for them.
   */
  protected showApplied(): void {
    const { show, transaction, effective } = this.applied();
    this.checked.set(show);
    this.hasDateError.set(false);
    void this.dateRangePickerEl().show(transaction);
    void this.effectiveDateRangePicker()?.show(effective);
  }

  /**
   * Sends the applied filters with the labels turned back into codes. With nothing checked the
   * list is empty, and the container then takes the event types out of the address.
   */
  private report(): void {
    const { show, transaction, effective } = this.applied();
    this.filterSelectionEvent.emit({
      changeEventTypes: this.filterOptions.filter(({ value }) => show.includes(value)).map(({ key }) => key),
      fromDate: transaction.start,
      toDate: transaction.end,
      fromEffectiveDate: effective.start,
      toEffectiveDate: effective.end,
    });
  }
}
