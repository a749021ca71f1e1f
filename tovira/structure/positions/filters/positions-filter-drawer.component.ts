/*
 * Lets the user filter positions by status, org level, FTE and effective dates. What the user
 * edits lives in signals and in the date picker, apart from the applied filters. Applying checks
 * the ranges, copies the edits into the applied state and reports them; restoring copies the
 * applied state back over the edits. A reset empties both and reports at once. Each report sends
 * the number of filters first and then their values.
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
  type OnChanges,
  type OnInit,
  type SimpleChanges,
} from '@angular/core';
import {
  ZuvAccordion,
  ZuvAccordionPanel,
  ZuvCheckbox,
  ZuvCheckboxGroup,
  ZuvChip,
  ZuvChipGroup,
  ZuvInput,
  ZuvInputContainer,
  ZuvLabel,
  ZuvTaskDrawer,
} from '@bindings/generated/elements';
import { TranslatePipe, TranslationService } from '@frame/language';
import type { PositionQuery, StaffingStatus } from '../../core';
import type { OrgLevelOption, PositionFilterValues } from '../list-events';
import { POSITION_STATUSES } from '../table/position-status';
import { DateRangeFilterComponent } from './date-range-filter.component';
import { AbovePageDirective, checkedValues, countRanges, filtersOf, type Bounds } from './drawer';

/** The chosen labels of the statuses, and the codes of the org levels. */
type Choices = Record<'status' | 'orgLevel', string[]>;

const NO_CHOICES: Choices = { status: [], orgLevel: [] };
/**
 * Shared by the initial state and by each reset, so it must not be changed in place. The methods
 * below build new objects and arrays instead.
 */
const NO_FILTERS = { choices: NO_CHOICES, fte: {} as Bounds, dates: {} as Bounds };
/**
 * Also sets the order of the checkboxes and of the reported status codes; PROPOSED joins at the
 * end when effective dating is on.
 */
const STATUSES: StaffingStatus[] = ['FILLED', 'OPEN', 'OVERSTAFFED', 'PARTIALLY_FILLED'];

/** The FTE in the format of the gateway. The user may have typed a decimal comma. */
const fteOf = (text: string) => text.trim().replace(',', '.') || undefined;

/**
 * Each bound may be missing; a missing start counts as 0 and a missing end as infinity. "0.5" to
 * "1" passes and so does ".5", but "2" to "1" fails, as do "1." and "-1", because the pattern
 * wants a digit at the end and allows no sign.
 */
const isFteRange = ({ start, end }: Bounds) =>
  [start, end].every(fte => !fte || /^\d*\.?\d+$/.test(fte)) && Number(start ?? 0) <= Number(end ?? Infinity);

/** The filters of a position table. Closing it without Apply restores the filters that were last applied. */
@Component({
  selector: 'bs-pa-positions-filter-drawer',
  imports: [
    AbovePageDirective,
    DateRangeFilterComponent,
    TranslatePipe,
    ZuvAccordion,
    ZuvAccordionPanel,
    ZuvCheckbox,
    ZuvCheckboxGroup,
    ZuvChip,
    ZuvChipGroup,
    ZuvInput,
    ZuvInputContainer,
    ZuvLabel,
    ZuvTaskDrawer,
  ],
  templateUrl: './positions-filter-drawer.component.html',
  styleUrl: './drawer.css',
})
export class PositionsFilterDrawerComponent implements OnChanges, OnInit {
  private readonly translation = inject(TranslationService);

  /** The query with which the page opens: its filters have been applied already. */
  readonly query = input.required<PositionQuery>();
  /** Every new value opens or closes the drawer. */
  readonly openFilterDrawer = input<boolean>();
  readonly resetFilterFlag = input(false);
  readonly showOrgLevelSection = input(false);
  readonly orgLevelOptions = input<OrgLevelOption[]>([]);
  readonly enableEffectiveDateFeature = input(false);
  readonly emitSelectedFilterValues = output<PositionFilterValues>();
  readonly applyFilterSelectedCountEvent = output<number>();

  private readonly drawer = viewChild<unknown, ElementRef<HTMLZuvTaskDrawerElement>>('drawer', { read: ElementRef });
  private readonly dateRangePickerEl = viewChild(DateRangeFilterComponent);

  /**
   * The translated label serves as the value of a checkbox, so status choices are held as labels
   * and are turned back into codes in report.
   */
  protected readonly filterOptions = computed(() =>
    (this.enableEffectiveDateFeature() ? [...STATUSES, 'PROPOSED' as const] : STATUSES).map(key => ({
      key,
      value: this.translation.instant(POSITION_STATUSES[key].label),
    })),
  );
  /** The current choices, which may not have been applied yet. */
  protected readonly filterGroup = signal(NO_CHOICES);
  /** The applied filters, without those that the user has dismissed since. */
  protected readonly chips = signal(NO_CHOICES);
  /**
   * Holds the text as the user typed it. Spaces and a decimal comma are dealt with in apply, and
   * only the applied copy has the gateway's format.
   */
  protected readonly fteFromRange = signal('');
  protected readonly fteToRange = signal('');
  /**
   * Contains the signals themselves, so writing through this list changes fteFromRange and
   * fteToRange.
   */
  protected readonly fteBounds = [
    { label: 'cxhr.positionStructure.filterDrawer.fromFte', value: this.fteFromRange },
    { label: 'cxhr.positionStructure.filterDrawer.toFte', value: this.fteToRange },
  ];
  protected readonly hasFteError = signal(false);
  protected readonly hasDateError = signal(false);
  /**
   * A plain field, so nothing reacts when it changes. Code that replaces it has to update the
   * signals too, as apply and handleExistingFilterData do.
   */
  private applied = NO_FILTERS;

  constructor() {
    // The date picker is rendered when the drawer opens for the first time.
    effect(() => {
      const picker = this.dateRangePickerEl();
      // show reads a signal of the picker before its first await. untracked keeps that out of the
      // effect's dependencies, so only the appearance of a picker runs it again.
      if (picker) untracked(() => void picker.show(this.applied.dates));
    });
  }

  /**
   * Takes over the filters of the opening query without reporting them. The query has status codes
   * while the choices hold labels, so the codes are translated first; an unknown code is kept by
   * its own name.
   */
  ngOnInit(): void {
    const { statuses, orgLevels, fte, dates } = filtersOf(this.query());
    const labels = statuses.map(key =>
      this.translation.instant(POSITION_STATUSES[key as StaffingStatus]?.label ?? key),
    );
    this.applied = { choices: { status: labels, orgLevel: orgLevels }, fte, dates };
    this.handleExistingFilterData();
  }

  /**
   * Angular calls this for input changes, the first time before ngOnInit. The reset needs both the
   * flag and the org level section, so a drawer without that section ignores the flag.
   */
  ngOnChanges(changes: SimpleChanges): void {
    if (this.resetFilterFlag() && this.showOrgLevelSection()) this.resetDrawer();
    if (changes['openFilterDrawer'] && this.openFilterDrawer() !== undefined)
      void this.drawer()?.nativeElement.triggerDrawer();
  }

  /**
   * The event lists the whole checkbox group, so its checked values replace the list for this key.
   * The list for the other key stays as it was.
   */
  protected applyFilterCheckbox({ detail }: CustomEvent<{ value: string; checked: unknown }[]>, key: keyof Choices) {
    this.filterGroup.update(choices => ({ ...choices, [key]: checkedValues(detail) }));
  }

  /**
   * Falls back to the code while the options are still loading or when none of them matches.
   */
  protected orgLevelTitle(code: string): string {
    return this.orgLevelOptions().find(option => option.code === code)?.title ?? code;
  }

  /**
   * Removes the choice from the chip and from the checkbox together, so the two stay in agreement.
   * Nothing is reported until apply, and handleExistingFilterData brings the choice back if that
   * never comes.
   */
  protected removeChoice(key: keyof Choices, choice: string): void {
    for (const list of [this.chips, this.filterGroup])
      list.update(choices => ({ ...choices, [key]: choices[key].filter(other => other !== choice) }));
  }

  protected async apply(): Promise<void> {
    const fte = { start: fteOf(this.fteFromRange()), end: fteOf(this.fteToRange()) };
    const picker = this.dateRangePickerEl();
    // Without a picker there are no dates to check, and the empty range counts as valid. Null
    // comes only from a picker that shows an error.
    const dates = picker ? await picker.read() : {};
    this.hasFteError.set(!isFteRange(fte));
    this.hasDateError.set(!dates);
    // Both error flags are set before this point, so the user sees an FTE error and a date error
    // at the same time. The applied filters stay untouched.
    if (!dates || this.hasFteError()) return;
    this.applied = { choices: this.filterGroup(), fte, dates };
    this.chips.set(this.filterGroup());
    this.report();
    // Closing comes last because a closing drawer goes back to the applied filters, which by now
    // have to be the new ones.
    await this.drawer()?.nativeElement.close();
  }

  protected resetDrawer(): void {
    this.applied = NO_FILTERS;
    this.handleExistingFilterData();
    this.report();
  }

  /**
   * Overwrites unapplied edits with the applied filters and takes down both error marks, which
   * belonged to the discarded input.
   */
  protected handleExistingFilterData(): void {
    const { choices, fte, dates } = this.applied;
    this.filterGroup.set(choices);
    this.chips.set(choices);
    this.fteFromRange.set(fte.start ?? '');
    this.fteToRange.set(fte.end ?? '');
    this.hasFteError.set(false);
    this.hasDateError.set(false);
    void this.dateRangePickerEl()?.show(dates);
  }

  /**
   * Sends the applied filters, not the current edits. Two statuses, one org level, an FTE range
   * with only a start and no dates give a count of 4, since a range counts once whether it has one
   * bound or two.
   */
  private report(): void {
    const { choices, fte, dates } = this.applied;
    // Matches labels against the options on offer. A label that isn't among them, such as that of
    // PROPOSED while effective dating is off, drops out of both the count and the values.
    const statuses = this.filterOptions().filter(({ value }) => choices.status.includes(value));
    this.applyFilterSelectedCountEvent.emit(statuses.length + choices.orgLevel.length + countRanges(fte, dates));
    this.emitSelectedFilterValues.emit({
      statusValues: statuses.map(({ key }) => key).join(','),
      orgLevelValues: choices.orgLevel.join(','),
      fteStart: fte.start,
      fteEnd: fte.end,
      fromEffectiveDate: dates.start,
      toEffectiveDate: dates.end,
    });
  }
}
