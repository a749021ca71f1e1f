import {
  Component,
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
import { FormArray, FormControl, FormGroup, Validators, type ValidatorFn } from '@angular/forms';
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
import { TranslatePipe, TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { PlaForms } from '@tovira/ui';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import type { EligibleEmployee } from '../../core';
import { ErrorBannerComponent, Refusal, makeSubmission } from '../../shared';
import {
  PENDING_ASSIGNMENT,
  numberOfFte,
  tickedEmployees,
  totalFte,
  typedFte,
  type AssignEmployeeRow,
  type AssignedEmployee,
} from './assigned-employee';
import { NumericInputDirective } from './numeric-input.directive';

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

type RowGroup = FormGroup<{
  employee: FormControl<AssignEmployeeRow>;
  empFte: FormControl<string>;
}>;

export function compareValues(key: ColumnKey, direction: Direction = 'asc', tieKey: ColumnKey = 'employeeNumber') {
  const valueOf = (row: AssignEmployeeRow, of: ColumnKey) =>
    of === 'empFte' || of === 'availableFteForView' ? numberOfFte(row[of] ?? 0) || 0 : (row[of] ?? '').toUpperCase();
  return (a: AssignEmployeeRow, b: AssignEmployeeRow): number => {
    const decider = valueOf(a, key) === valueOf(b, key) ? tieKey : key;
    const order = valueOf(a, decider) > valueOf(b, decider) ? 1 : -1;
    return direction === 'desc' ? -order : order;
  };
}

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
  @Input() assignedEmpOnPosition: readonly AssignedEmployee[] = [];
  /** The employees who are chosen in the form. */
  @Input() assignEmployees: readonly AssignedEmployee[] = [];
  @Input() enableJobTypeColumn = false;
  @Input() openPopupMode: 'Add' | 'Edit' = 'Add';
  @Input() positionFteInput: number | string = 0;
  @Input() isFutureDated = false;

  private readonly selectAllHeader = viewChild<ZuvTh>('selectAll');

  protected readonly submission = makeSubmission();
  /** Only used for its dirty state: whether the user has changed a row. */
  protected readonly ticks = new FormGroup({});
  /**
   * Every row, in the order of the table. Keeps what the user has checked and typed, also in rows that a search hides.
   */
  private readonly searchableDataSet = signal<AssignEmployeeRow[]>([]);
  protected readonly rowByIndex = computed(() => new Map(this.searchableDataSet().map(row => [row.index, row])));
  /** The rows that match the search. */
  protected readonly empList = signal(new FormArray<RowGroup>([]));
  protected readonly typedSearch = signal('');
  private readonly employeeDataSearchValue = computed(() =>
    this.typedSearch()
      .trim()
      .replace(/^["']+|["']+$/g, ''),
  );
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
  private readonly selectableRows = computed(() =>
    this.empList()
      .controls.map(({ controls }) => this.rowByIndex().get(controls.employee.value.index)!)
      .filter(row => this.isSelectable(row)),
  );

  constructor() {
    effect(() => this.updateParentCheckboxMenu());
  }

  ngOnInit(): void {
    effect(
      () => {
        this.eligibleEmployees();
        untracked(() => this.loadAllEligibleEmployees());
      },
      { injector: this.injector },
    );
  }

  protected handleCheckboxChange({ value, checked }: { value: string; checked: unknown }): void {
    const saved = this.assignedEmpOnPosition.find(({ index }) => index === value);
    this.changeRow(value, !!checked, checked ? (saved?.employeeFte ?? 0) : 0);
    const row = this.rowByIndex().get(value)!;
    const control = this.empList().controls.find(({ controls }) => controls.employee.value.index === value)?.controls
      .empFte;
    control?.reset(
      { value: typedFte(row.empFte, this.numbers), disabled: !this.takesShare(row) },
      { emitEvent: false },
    );
  }

  protected handleSelectAllMenu(entry: string): void {
    const checked = entry === 'select';
    for (const { index, selected } of this.selectableRows())
      if (selected !== checked) this.handleCheckboxChange({ value: index, checked });
  }

  protected search({ value }: { value: string }): void {
    if (value === this.typedSearch()) return;
    this.typedSearch.set(value ?? '');
    this.rebuildForm();
  }

  protected sortBy(key: ColumnKey): Direction {
    const direction = this.sort?.key === key && this.sort.direction === 'asc' ? 'desc' : 'asc';
    this.sort = { key, direction };
    this.searchableDataSet.update(rows => [...rows].sort(compareValues(key, direction)));
    this.rebuildForm();
    return direction;
  }

  protected saveFteData(): void {
    void this.submission.run(async () => {
      // Checked rows that the search hides count too, and an invalid one must be visible.
      if (this.searchableDataSet().some(row => this.createEmpRecord(row).invalid)) {
        this.search({ value: '' });
        throw new Refusal(
          'cxhr.positionStructure.assignEmployeeFteOnPosition.modalPopUpDetail.fteValidationErrorMessage',
        );
      }
      const question = {
        header: 'cxhr.positionStructure.assignEmployeeFteOnPosition.assignEmployees.overStaffingAlertDialogTitle',
        message: 'cxhr.positionStructure.assignEmployeeFteOnPosition.assignEmployees.overStaffingAlertDialogMsg',
        confirm: 'cxhr.positionStructure.movePosition.confirmButton',
      };
      if (this.assignedTotal() > this.positionFte() && !(await this.dialogs.confirm(question))) throw new Refusal();
      return this.searchableDataSet();
    });
  }

  protected isSelectable({ selected, availableFte }: AssignEmployeeRow): boolean {
    return selected || availableFte > 0;
  }

  private takesShare({ selected, availableFte, employeeNumber }: AssignEmployeeRow): boolean {
    return selected && availableFte > 0 && employeeNumber !== this.translate.instant(PENDING_ASSIGNMENT);
  }

  private loadAllEligibleEmployees(): void {
    const eligible = this.eligibleEmployees();
    const saved = this.assignedEmpOnPosition;
    // Employees on the position keep their row even if they are no longer eligible. Otherwise a save would remove them.
    const others = saved.filter(({ employeeId }) => !eligible?.some(other => other.employeeId === employeeId));
    const rows = (eligible ? [...eligible, ...others] : []).map(employee => {
      const { employeeId, employeeName, employeeNumber, jobType } = employee;
      const { availableFte } = saved.find(({ index }) => index === employeeId) ?? employee;
      const assigned = this.assignEmployees.find(({ index }) => index === employeeId);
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
    this.empList.set(
      new FormArray(
        this.searchableDataSet()
          .filter(matches)
          .map(row => this.createEmpRecord(row)),
      ),
    );
  }

  private createEmpRecord(row: AssignEmployeeRow): RowGroup {
    const isAvailable: ValidatorFn = ({ value }) =>
      numberOfFte(value) > row.availableFte ? { unavailable: true } : null;
    const empFte = new FormControl(
      { value: typedFte(row.empFte, this.numbers), disabled: !this.takesShare(row) },
      { nonNullable: true, validators: [Validators.required, Validators.pattern(FTE_PATTERN), isAvailable] },
    );
    empFte.valueChanges.subscribe(value => {
      const now = this.rowByIndex().get(row.index);
      if (now && String(now.empFte) !== String(value)) this.changeRow(row.index, now.selected, value);
    });
    return new FormGroup({ employee: new FormControl(row, { nonNullable: true }), empFte });
  }

  private changeRow(index: string, selected: boolean, empFte: number | string): void {
    this.ticks.markAsDirty();
    this.searchableDataSet.update(rows =>
      rows.map(row => (row.index === index ? withShare(row, selected, empFte) : row)),
    );
  }

  private updateParentCheckboxMenu(): void {
    const ticks = this.selectableRows().map(({ selected }) => selected);
    void this.selectAllHeader()?.setParentCheckbox(ticks.includes(true) && (ticks.includes(false) ? 'mixed' : true));
  }
}
