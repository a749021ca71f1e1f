/*
 * Lets the user tick employees for a position and type the FTE of each. The rows in
 * searchableDataSet hold the truth; the form controls are drawn from them in batches and write
 * back what is typed. Search and sorting change which rows are drawn and in what order, then
 * rebuild the controls, so entries survive even while their row is hidden. Saving checks all
 * ticked rows, asks if the total exceeds the position's FTE, and hands back every row, ticked or
 * not.
 */
import {
  Component,
  ElementRef,
  Injector,
  Input,
  computed,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
  type OnInit,
  type Signal,
} from '@angular/core';
import { FormArray, FormControl, FormGroup, Validators } from '@angular/forms';
import {
  ZuvButton,
  ZuvCheckboxIcon,
  ZuvDataTable,
  ZuvDataTableContainer,
  ZuvInputContainer,
  ZuvMenu,
  ZuvMenuItem,
  ZuvProgressCircular,
  ZuvSearchbar,
  ZuvTh,
} from '@bindings/generated/elements';
import { CancelledError } from '@frame/http/not-sent';
import { TranslatePipe, TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { IonInfiniteScroll } from '@ionic/angular/ion-infinite-scroll';
import { PlaForms } from '@tovira/ui';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import { loadMoreWhileShort } from '@tovira/ui/list/load-more-while-short';
import type { EligibleEmployee } from '../../core';
import { ErrorBannerComponent, Refusal, makeSubmission } from '../../shared';
import {
  OVERSTAFFING_QUESTION,
  PENDING_ASSIGNMENT,
  numberOfFte,
  tickedEmployees,
  totalFte,
  typedFte,
  type AssignEmployeeRow,
  type AssignedEmployee,
} from './assigned-employee';
import { NumericInputDirective } from './numeric-input.directive';

/**
 * The order here is the order of the columns, and the keys are also the ones by which the table
 * can be sorted.
 */
const COLUMNS = [
  { key: 'employeeName', label: 'cxhr.positionStructure.IncumbentsLabel' },
  { key: 'employeeNumber', label: 'cxhr.positionStructure.employeeNumberLabel' },
  { key: 'jobType', label: 'cxhr.positionStructure.jobTypeLabel' },
  { key: 'availableFteForView', label: 'cxhr.positionStructure.availableFteLabel' },
  { key: 'empFte', label: 'cxhr.positionStructure.employeeFteLabel' },
] as const;
type ColumnKey = (typeof COLUMNS)[number]['key'];
type Direction = 'asc' | 'desc';

/** Above 0 and at most 1, with up to two decimals. */
const FTE_PATTERN = /^(0?[.,](0[1-9]|[1-9]\d?)|1([.,]0{0,2})?)$/;

/**
 * The pattern accepts 0.5, ,25 and 1.00 but not 0, 0.505 or 1.01. With 0.4 available, 0.5 fits the
 * pattern and still fails.
 */
const isShare = (typed: string, availableFte: number) => FTE_PATTERN.test(typed) && numberOfFte(typed) <= availableFte;

/** How many rows are added whenever the user comes to the end of the table. Their controls take long to draw. */
const ROWS_AT_ONCE = 30;

type RowGroup = FormGroup<{
  employee: FormControl<AssignEmployeeRow>;
  empFte: FormControl<string>;
}>;

/**
 * Makes a comparison for sorting by one column, with a second column for ties. Two employees named
 * Kim with the numbers 12 and 7 come in the order 12, 7, because numbers of employees are compared
 * as text. Descending order reverses ties as well.
 */
export function compareValues(key: ColumnKey, direction: Direction = 'asc', tieKey: ColumnKey = 'employeeNumber') {
  // The FTE columns are compared as numbers, with unreadable entries as 0. Other columns ignore
  // case and treat a missing value as empty text.
  const valueOf = (row: AssignEmployeeRow, of: ColumnKey) =>
    of === 'empFte' || of === 'availableFteForView' ? numberOfFte(row[of] ?? 0) || 0 : (row[of] ?? '').toUpperCase();
  return (a: AssignEmployeeRow, b: AssignEmployeeRow): number => {
    const decider = valueOf(a, key) === valueOf(b, key) ? tieKey : key;
    const order = valueOf(a, decider) > valueOf(b, decider) ? 1 : -1;
    return direction === 'desc' ? -order : order;
  };
}

/**
 * Gives a changed copy of the row and keeps what is left in step with the share: 0.8 available and
 * 0.3 typed leave 0.5. Text that isn't a number takes nothing. availableFte itself stays as it is,
 * so repeated changes don't add up.
 */
const withShare = (row: AssignEmployeeRow, selected: boolean, empFte: number | string): AssignEmployeeRow => ({
  ...row,
  selected,
  empFte,
  availableFteForView: roundDecimal(row.availableFte - (numberOfFte(empFte) || 0)),
});

/** Chooses the employees of a position and their FTE. Open it with `FormOpener`, which resolves to all rows. */
@Component({
  selector: 'bs-pa-assign-employee-fte-on-position',
  imports: [
    ErrorBannerComponent,
    IonInfiniteScroll,
    NumericInputDirective,
    PlaForms,
    PlaNumberPipe,
    TranslatePipe,
    ZuvButton,
    ZuvCheckboxIcon,
    ZuvDataTable,
    ZuvDataTableContainer,
    ZuvInputContainer,
    ZuvMenu,
    ZuvMenuItem,
    ZuvProgressCircular,
    ZuvSearchbar,
    ZuvTh,
  ],
  templateUrl: './assign-employee-fte-on-position.component.html',
  styleUrl: './assign-employee-fte-on-position.component.css',
})
export class AssignEmployeeFteOnPositionComponent implements OnInit {
  private readonly translate = inject(TranslationService);
  private readonly injector = inject(Injector);
  private readonly dialogs = inject(DialogService);
  private readonly numbers = inject(PlaNumberPipe);

  /** Undefined while they load. */
  @Input() eligibleEmployees: Signal<readonly EligibleEmployee[] | undefined> = signal(undefined);
  /** The employees who are saved on the position. */
  @Input() assignedEmpOnPosition: Signal<readonly AssignedEmployee[]> = signal([]);
  /** The employees who are chosen in the form. */
  @Input() assignEmployees: Signal<readonly AssignedEmployee[]> = signal([]);
  @Input() enableJobTypeColumn = false;
  @Input() openPopupMode: 'Add' | 'Edit' = 'Add';
  @Input() positionFteInput: number | string = 0;
  @Input() isFutureDated = false;

  private readonly selectAllHeader = viewChild<ZuvTh>('selectAll');
  private readonly tableEnd = viewChild<unknown, ElementRef<HTMLElement>>(IonInfiniteScroll, { read: ElementRef });

  protected readonly submission = makeSubmission();
  /** Only used for its dirty state: whether the user has changed a row. */
  protected readonly ticks = new FormGroup({});
  /**
   * Every row, in the order of the table. Keeps what the user has checked and typed, also in rows that aren't shown.
   */
  private readonly searchableDataSet = signal<AssignEmployeeRow[]>([]);
  /**
   * Controls and matches refer to rows by index, because a row object is replaced with each
   * change.
   */
  protected readonly rowByIndex = computed(() => new Map(this.searchableDataSet().map(row => [row.index, row])));
  /** The rows that match the search, by their `index`. */
  private readonly matching = signal<readonly string[]>([]);
  /** Those of them that are shown so far. */
  protected readonly empList = signal(new FormArray<RowGroup>([]));
  protected readonly hasMore = computed(() => this.empList().length < this.matching().length);
  protected readonly typedSearch = signal('');
  /**
   * Spaces and quotation marks around the search text are dropped, so "Kim" in quotes finds the
   * same rows as Kim.
   */
  private readonly employeeDataSearchValue = computed(() =>
    this.typedSearch()
      .trim()
      .replace(/^["']+|["']+$/g, ''),
  );
  /**
   * Undefined while the table has its first order: ticked employees on top, then by name.
   */
  private sort?: { key: ColumnKey; direction: Direction };

  protected readonly heading = computed(() =>
    this.openPopupMode === 'Add'
      ? 'cxhr.positionStructure.assignEmployee.addEmployeeModalHeading'
      : 'cxhr.positionStructure.assignEmployee.editEmployeeModalHeading',
  );
  protected readonly columnNames = computed(() =>
    COLUMNS.filter(({ key }) => key !== 'jobType' || this.enableJobTypeColumn),
  );
  private readonly selectedEmployees = computed(() => tickedEmployees(this.searchableDataSet()));
  protected readonly selectionCount = computed(() => this.selectedEmployees().length);
  protected readonly assignedTotal = computed(() =>
    totalFte(this.selectedEmployees(), this.translate.instant(PENDING_ASSIGNMENT)),
  );
  protected readonly positionFte = computed(() => numberOfFte(this.positionFteInput) || 0);
  /**
   * Covers all rows that match the search, also those not drawn yet, so the box in the header acts
   * on more than what is visible. The lookup finds each row because the matches are taken from the
   * same data.
   */
  private readonly selectableRows = computed(() =>
    this.matching()
      .map(index => this.rowByIndex().get(index)!)
      .filter(row => this.isSelectable(row)),
  );

  constructor() {
    effect(() => this.updateParentCheckboxMenu());
    loadMoreWhileShort(this.tableEnd, this.hasMore);
  }

  /**
   * The inputs are not set yet in the constructor, so the effect is created here. It needs the
   * injector because this is outside the injection context.
   */
  ngOnInit(): void {
    effect(
      () => {
        this.eligibleEmployees();
        // Only the eligible employees may trigger a reload. If the other signals read in there
        // were tracked, a change to them would rebuild the rows and discard what the user has
        // entered.
        untracked(() => this.loadAllEligibleEmployees());
      },
      { injector: this.injector },
    );
  }

  protected handleCheckboxChange({ value, checked }: { value: string; checked: unknown }): void {
    this.tick([value], !!checked);
  }

  protected handleSelectAllMenu(entry: string): void {
    const checked = entry === 'select';
    // Rows that already have the wanted state are left out, because ticking them again would reset
    // a typed FTE.
    const changed = this.selectableRows().filter(({ selected }) => selected !== checked);
    this.tick(
      changed.map(({ index }) => index),
      checked,
    );
  }

  protected search({ value }: { value: string }): void {
    if (value === this.typedSearch()) return;
    this.typedSearch.set(value ?? '');
    this.rebuildForm();
  }

  protected sortBy(key: ColumnKey): Direction {
    // A first click on a column sorts upwards and the next one downwards. Another column starts
    // upwards again.
    const direction = this.sort?.key === key && this.sort.direction === 'asc' ? 'desc' : 'asc';
    this.sort = { key, direction };
    // Sorts a copy, since a signal reports no change if it gets the same array back.
    this.searchableDataSet.update(rows => [...rows].sort(compareValues(key, direction)));
    this.rebuildForm();
    return direction;
  }

  protected saveFteData(): void {
    const choose = async () => {
      // Validity is checked before the total, which means little while a share is invalid. The
      // rows are checked and not the controls, as not every row has been drawn.
      if (this.searchableDataSet().some(row => this.isInvalid(row))) {
        this.showInvalidRow();
        throw new Refusal(
          'cxhr.positionStructure.assignEmployeeFteOnPosition.modalPopUpDetail.fteValidationErrorMessage',
        );
      }
      if (this.assignedTotal() > this.positionFte() && !(await this.dialogs.confirm(OVERSTAFFING_QUESTION)))
        throw new CancelledError();
      // Unticked rows are included, so the caller has to look at selected.
      return this.searchableDataSet();
    };
    void this.submission.run(choose, { saved: null });
  }

  protected isSelectable({ selected, availableFte }: AssignEmployeeRow): boolean {
    // A ticked row can be unticked even if the employee has nothing available.
    return selected || availableFte > 0;
  }

  private takesShare({ selected, availableFte, employeeNumber }: AssignEmployeeRow): boolean {
    // For other rows the FTE field is disabled and its content isn't checked. This includes ticked
    // employees whose assignment is pending.
    return selected && availableFte > 0 && employeeNumber !== this.translate.instant(PENDING_ASSIGNMENT);
  }

  private isInvalid(row: AssignEmployeeRow): boolean {
    return this.takesShare(row) && !this.isValidShare(typedFte(row.empFte, this.numbers), row);
  }

  /** A saved share stays valid: it may be more exact than the form allows, or the employee may have too many positions. */
  private isValidShare(typed: string, { index, availableFte }: AssignEmployeeRow): boolean {
    const saved = this.assignedEmpOnPosition().find(employee => employee.index === index);
    // A saved share of 0.333 passes as long as it is unchanged; 0.334 is refused by the pattern.
    return isShare(typed, availableFte) || (!!typed && numberOfFte(typed) === saved?.employeeFte);
  }

  /** Checked rows count even if a search hides them or the user hasn't scrolled to them. */
  private showInvalidRow(): void {
    this.search({ value: '' });
    // An invalid field is already on display, so the order can stay as it is.
    if (this.empList().controls.some(({ controls }) => controls.empFte.invalid)) return;
    // Moves the invalid rows to the top, so that the first batch contains at least one of them.
    this.searchableDataSet.update(rows => [
      ...rows.filter(row => this.isInvalid(row)),
      ...rows.filter(row => !this.isInvalid(row)),
    ]);
    this.rebuildForm();
  }

  private loadAllEligibleEmployees(): void {
    // The server may list an employee once for each of their jobs.
    const eligibleIds = new Set<string>();
    // Keeps the first entry of each employee. Set.add returns the set, which counts as true, so
    // the id is recorded and the entry accepted in one expression.
    const eligible = this.eligibleEmployees()?.filter(
      ({ employeeId }) => !eligibleIds.has(employeeId) && eligibleIds.add(employeeId),
    );
    const saved = new Map(this.assignedEmpOnPosition().map(employee => [employee.index, employee]));
    // The saved employees and those chosen in the form are kept apart: the chosen ones decide what
    // is ticked, the saved ones how much is available.
    const chosen = new Map(this.assignEmployees().map(employee => [employee.index, employee]));
    // Employees on the position keep their row even if they are no longer eligible. Otherwise a save would remove them.
    const others = this.assignedEmpOnPosition().filter(({ employeeId }) => !eligibleIds.has(employeeId));
    // While the eligible employees load, the table stays empty, without even the saved ones.
    const rows = (eligible ? [...eligible, ...others] : []).map(employee => {
      const { employeeId, employeeName, employeeNumber, jobType } = employee;
      // For a saved employee, the available FTE includes the share that this position already has.
      // The eligible list may give less, which would make the present share look too high.
      const { availableFte } = saved.get(employeeId) ?? employee;
      const assigned = chosen.get(employeeId);
      const row = withShare(
        {
          employeeId,
          employeeName,
          employeeNumber,
          jobType,
          index: employeeId,
          availableFte: availableFte ?? 0,
          selected: false,
          empFte: 0,
        },
        !!assigned,
        assigned?.employeeFte ?? 0,
      );
      if (this.openPopupMode === 'Add') row.availableFteForView ||= row.availableFte;
      return row;
    });
    const byName = compareValues('employeeName');
    // Subtracting the flags puts ticked rows first, and the name decides within each group.
    this.searchableDataSet.set(rows.sort((a, b) => Number(b.selected) - Number(a.selected) || byName(a, b)));
    this.sort = undefined;
    this.rebuildForm();
  }

  private rebuildForm(): void {
    const text = this.employeeDataSearchValue().toLowerCase();
    const matches = ({ employeeName, employeeNumber, jobType }: AssignEmployeeRow) =>
      [employeeName, employeeNumber, this.enableJobTypeColumn ? jobType : ''].some(value =>
        (value ?? '').toLowerCase().includes(text),
      );
    this.matching.set(
      this.searchableDataSet()
        .filter(matches)
        .map(({ index }) => index),
    );
    // Emptied before showMore, which continues after the controls that already exist.
    this.empList.set(new FormArray<RowGroup>([]));
    this.showMore();
  }

  protected showMore(): void {
    const { controls } = this.empList();
    // With 70 matches the table grows from 30 to 60 and then to 70 rows.
    const next = this.matching().slice(controls.length, controls.length + ROWS_AT_ONCE);
    const added = next.map(index => this.createEmpRecord(this.rowByIndex().get(index)!));
    // A new array makes the signal report the change, while the existing controls are reused and
    // keep their state.
    this.empList.set(new FormArray([...controls, ...added]));
  }

  private createEmpRecord(row: AssignEmployeeRow): RowGroup {
    // The control starts from the row, which is how typed values return after a search or a sort.
    const empFte = new FormControl(
      { value: typedFte(row.empFte, this.numbers), disabled: !this.takesShare(row) },
      {
        nonNullable: true,
        validators: [Validators.required, ({ value }) => (this.isValidShare(value, row) ? null : { share: true })],
      },
    );
    empFte.valueChanges.subscribe(value => {
      // Looks up the current row, because the one passed in is as old as the control.
      const now = this.rowByIndex().get(row.index);
      // An event that brings no new value must not mark the table as changed.
      if (now && String(now.empFte) !== String(value))
        this.changeRows([row.index], changed => withShare(changed, changed.selected, value));
    });
    return new FormGroup({ employee: new FormControl(row, { nonNullable: true }), empFte });
  }

  private tick(indexes: readonly string[], selected: boolean): void {
    const saved = new Map(this.assignedEmpOnPosition().map(({ index, employeeFte }) => [index, employeeFte]));
    // A newly ticked employee gets their saved share back, or 0 if there is none. Unticking sets
    // the share to 0.
    this.changeRows(indexes, row => withShare(row, selected, selected ? (saved.get(row.index) ?? 0) : 0));
    const changed = new Set(indexes);
    for (const { controls } of this.empList().controls) {
      const row = this.rowByIndex().get(controls.employee.value.index)!;
      const share = { value: typedFte(row.empFte, this.numbers), disabled: !this.takesShare(row) };
      // The rows have been updated above, so the control is set silently and doesn't write its
      // value back. Controls of other rows keep what was typed.
      if (changed.has(row.index)) controls.empFte.reset(share, { emitEvent: false });
    }
  }

  private changeRows(indexes: readonly string[], change: (row: AssignEmployeeRow) => AssignEmployeeRow): void {
    const changed = new Set(indexes);
    this.ticks.markAsDirty();
    // Rows that aren't concerned keep their object, and the order stays the same.
    this.searchableDataSet.update(rows => rows.map(row => (changed.has(row.index) ? change(row) : row)));
  }

  private updateParentCheckboxMenu(): void {
    const ticks = this.selectableRows().map(({ selected }) => selected);
    // The header box is ticked if all selectable rows are, mixed if some are, and empty if none is
    // or there are no such rows.
    void this.selectAllHeader()?.setParentCheckbox(ticks.includes(true) && (ticks.includes(false) ? 'mixed' : true));
  }
}
