import {
  Directive,
  ElementRef,
  Injector,
  afterNextRender,
  computed,
  effect,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
  type OnInit,
  type Signal,
} from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators, type ValidatorFn } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { isoDay } from '@tovira/ui/formats/local-days';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import {
  DEFAULT_LOCALE,
  PositionStatusCode,
  StructureRulesService,
  type EligibleEmployee,
  type EmployeeFteAssignment,
  type JobRecord,
  type LocaleEntry,
  type NodeSummary,
  type PositionDetails,
  type PositionPayload,
  type PositionTexts,
  type PositionTranslation,
  type SupportedLocale,
} from '../core';
import { LocalisedTextModalComponent, type ConfirmDialogComponent, type LocalisedTextAnswer } from '../shared';
import { AssignEmployeeFteOnPositionComponent } from './employees/assign-employee-fte-on-position.component';
import {
  PENDING_ASSIGNMENT,
  numberOfFte,
  prepareAssignedEmployeeChipData,
  tickedEmployees,
  totalFte,
  type AssignEmployeeRow,
  type AssignedEmployee,
} from './employees/assigned-employee';

/** The reason that asks for details. */
const OTHER_REASON = 'Others';
const CHANGE_REASONS = [
  { code: '100', label: 'cxhr.positionStructure.addEditMovePositionPages.effectiveDatingReasons.100' },
  { code: '200', label: 'cxhr.positionStructure.addEditMovePositionPages.effectiveDatingReasons.200' },
  { code: '300', label: 'cxhr.positionStructure.addEditMovePositionPages.effectiveDatingReasons.300' },
  { code: '400', label: 'cxhr.positionStructure.addEditMovePositionPages.effectiveDatingReasons.400' },
  { code: '500', label: 'cxhr.positionStructure.addEditMovePositionPages.effectiveDatingReasons.500' },
  { code: '600', label: 'cxhr.positionStructure.addEditMovePositionPages.effectiveDatingReasons.600' },
  { code: OTHER_REASON, label: 'cxhr.positionStructure.addEditMovePositionPages.effectiveDatingReasons.others' },
];

const STATUS_LABELS: Record<PositionStatusCode, string> = {
  ACTIVE: 'cxhr.positionStructure.addPosition.activeStatus',
  PROPOSED: 'cxhr.positionStructure.proposedStatus',
  INACTIVE: 'cxhr.positionStructure.addPosition.inactiveStatus',
};

/** The fields that can be translated. */
const TEXT_FIELDS = {
  positionName: { label: 'cxhr.positionStructure.addPosition.positionNameField', maxLength: 50 },
  alternativePositionNumber: { label: 'cxhr.positionStructure.addPosition.alternativePosField', maxLength: 15 },
  notes: { label: 'cxhr.positionStructure.notesLabel', maxLength: 100 },
  changeDetails: { label: 'cxhr.positionStructure.addEditPosition.changeDetails', maxLength: 100 },
};
type TextField = keyof typeof TEXT_FIELDS;
export type FormMode = 'Add' | 'Edit';

const DATE_FORMAT_ERRORS = [
  'invalid_date',
  'day_and_month_missing',
  'month_and_year_missing',
  'day_and_year_missing',
  'day_missing',
  'year_missing',
  'month_missing',
  'invalid_year_length',
];
const SHOWN_CHIPS = 5;
const invalidDateFormat: ValidatorFn = () => ({ invalidDateFormat: true });
const isAlphanumeric = (text: string) => /^[\p{L}\p{M}\d ]*$/u.test(text);
const isPositionFte = (text: string) => /^[1-9]\d{0,5}([.,]\d{0,2})?$/.test(text) && numberOfFte(text) <= 999_999;
const notBlank: ValidatorFn = ({ value }) => (value && !String(value).trim() ? { blank: true } : null);
const textControl = (...validators: ValidatorFn[]) => new FormControl('', { nonNullable: true, validators });

/** What the forms that add and edit a position share. Both have the template "position-form.html". */
@Directive()
export abstract class PositionForm implements OnInit {
  private readonly sharedDataService = inject(StructureRulesService);
  protected readonly translate = inject(TranslationService);
  private readonly injector = inject(Injector);

  readonly structureId = input.required<string>();
  /** The node below which the position's job stands. */
  readonly parentStructureNodeId = input.required<string>();
  readonly allJobsData = input<readonly JobRecord[]>();
  readonly nodeSummaryData = input<NodeSummary>();
  /** None while they load. */
  readonly eligibleEmployees = input<readonly EligibleEmployee[]>();
  readonly hasEmployeeError = input(false);
  readonly enableJobTypeColumn = input(false);
  readonly enableEffectiveDateFeature = input(false);
  readonly localizationFlagEnabled = input(false);
  readonly listOfSupportedLocales = input<SupportedLocale[]>();
  readonly isSaving = input(false);
  readonly isReadOnly = input(false);
  readonly showsSettingsLink = input(false);
  readonly postionNodePathClickEvent = output();
  readonly viewSettingsPageClickEvent = output();
  readonly cancelEvent = output();

  protected readonly assignEmployeesDialog = viewChild.required(AssignEmployeeFteOnPositionComponent);
  protected readonly employeeModal = viewChild.required<ConfirmDialogComponent>('employeeList');
  private readonly localisedDataModalRef = viewChild.required(LocalisedTextModalComponent);
  private readonly errorBanner = viewChild.required<ElementRef<HTMLElement>>('errorBanner');

  protected abstract readonly mode: FormMode;
  /** The stored position; none for a new one. */
  protected abstract readonly position: Signal<PositionDetails | undefined>;

  protected readonly form = new FormGroup({
    job: new FormControl<JobRecord | null>(null, Validators.required),
    positionName: textControl(
      Validators.required,
      Validators.maxLength(50),
      notBlank,
      this.rule('title', isAlphanumeric),
    ),
    alternativePositionNumber: textControl(Validators.maxLength(15)),
    fte: new FormControl<number | string>(1, {
      nonNullable: true,
      validators: [Validators.required, this.rule('fte', isPositionFte)],
    }),
    positionStatus: textControl(Validators.required),
    notes: textControl(),
    effectiveDate: new FormControl(isoDay(), { nonNullable: true }),
    changeReason: new FormControl<string | null>(null),
    changeDetails: textControl(this.rule('reasonDescription', isAlphanumeric)),
  });
  protected readonly controls = this.form.controls;
  private readonly fte = toSignal(this.controls.fte.valueChanges, { initialValue: 1 });

  protected readonly changeReasons = CHANGE_REASONS;
  protected readonly statuses = Object.values(PositionStatusCode);
  protected readonly statusLabels = STATUS_LABELS;
  protected readonly minEffectiveDate = computed(() => this.position()?.positionCreationDate ?? '1990-01-01');
  protected readonly localeDataForTenant = toSignal(this.sharedDataService.localeDataForTenant$, { requireSync: true });
  private readonly tenantLocale = computed(() => this.localeDataForTenant().localeCode || DEFAULT_LOCALE);
  /** Without the locales it is not known under which of them the form's texts belong. */
  protected readonly lacksLocales = computed(() => this.localizationFlagEnabled() && !this.listOfSupportedLocales());

  protected readonly isFutureDatedOptionEnabled = signal(false);
  protected readonly validationError = signal('');
  protected readonly employeeDataOnLoad = signal<AssignedEmployee[]>([]);
  protected readonly assignEmployees = signal<AssignedEmployee[]>([]);
  /** The stored translations. */
  protected positionTranslationObject: LocaleEntry[] = [];
  /** What the translation dialogs gave, in the order in which they were saved. */
  protected positionLocaleFormFieldsData: LocaleEntry[] = [];

  protected readonly numbers = inject(PlaNumberPipe);
  protected readonly chips = computed(() =>
    this.assignEmployees()
      .slice(0, SHOWN_CHIPS)
      .map(employee => prepareAssignedEmployeeChipData(employee, this.enableJobTypeColumn(), this.numbers))
      .filter(Boolean),
  );
  protected readonly moreEmployeesCount = computed(() => Math.max(this.assignEmployees().length - SHOWN_CHIPS, 0));
  protected readonly overStaffingCount = computed(() => {
    const total = totalFte(this.assignEmployees(), this.translate.instant(PENDING_ASSIGNMENT));
    return Math.max(roundDecimal(total - numberOfFte(this.fte())), 0);
  });

  constructor() {
    // Text fields are read-only instead, which keeps them legible.
    effect(() => {
      const { job, effectiveDate, changeReason, positionStatus } = this.controls;
      const change = this.isReadOnly() ? 'disable' : 'enable';
      untracked(() => {
        for (const control of [job, effectiveDate, changeReason, positionStatus]) control[change]({ emitEvent: false });
      });
    });
  }

  ngOnInit(): void {
    if (this.enableEffectiveDateFeature())
      for (const control of [this.controls.effectiveDate, this.controls.changeReason]) {
        control.addValidators(Validators.required);
        control.updateValueAndValidity({ emitEvent: false });
      }
    this.controls.changeReason.valueChanges.subscribe(() => {
      if (!this.showChangeDetailsField()) this.controls.changeDetails.reset();
    });
  }

  protected abstract emitSave(): void;
  protected abstract offersStatus(status: PositionStatusCode): boolean;
  protected abstract disableEmployeeButton(): boolean;

  protected onSubmit(): void {
    if (this.isSaving() || this.isReadOnly() || this.lacksLocales()) return;
    this.form.markAllAsDirty({ emitEvent: false });
    const wrong = Object.values(this.controls).filter(({ invalid }) => invalid);
    if (!wrong.length) {
      this.validationError.set('');
      this.emitSave();
      return;
    }
    this.validationError.set(
      wrong.every(control => control.hasError('required'))
        ? 'cxhr.positionStructure.requiredFieldError'
        : 'cxhr.positionStructure.addEditPosition.defaultError',
    );
    afterNextRender(() => this.errorBanner().nativeElement.scrollIntoView?.({ block: 'center' }), {
      injector: this.injector,
    });
  }

  protected showChangeDetailsField(): boolean {
    return this.controls.changeReason.value === OTHER_REASON;
  }

  protected effectiveDateErrorHandler(code: string | null): void {
    const control = this.controls.effectiveDate;
    control.setValidators(DATE_FORMAT_ERRORS.includes(code ?? '') ? invalidDateFormat : Validators.required);
    control.updateValueAndValidity();
    if (code) control.markAsDirty();
  }

  protected handleReceivedAssignEmployeesData({ empList }: { empList: AssignEmployeeRow[] }): void {
    this.assignEmployees.set(tickedEmployees(empList));
  }

  protected textField(name: TextField) {
    const { label, maxLength } = TEXT_FIELDS[name];
    // Stored notes, such as imported ones, may be longer than those of a new position.
    const isUnlimited = name === 'notes' && this.mode === 'Edit';
    const pattern =
      name === 'changeDetails'
        ? 'cxhr.positionStructure.addEditPosition.changeDetailsError'
        : 'cxhr.positionStructure.addEditPosition.positionNameError';
    return { label, pattern, maxLength: isUnlimited ? undefined : maxLength, control: this.controls[name] };
  }

  protected handleLanguageIconClickEvent(name: TextField): void {
    const { label, maxLength, control } = this.textField(name);
    const values = Object.fromEntries(this.localeEntries().map(entry => [entry.localeCode, entry[name]]));
    this.localisedDataModalRef().open({
      label: name,
      heading: this.translate.instant(label),
      maxLength: maxLength ?? Number.MAX_SAFE_INTEGER,
      isRequired: name === 'positionName',
      values: { ...values, [this.tenantLocale()]: control.value },
    });
  }

  protected handleModalDataAfterSave({ label, translated }: LocalisedTextAnswer): void {
    this.positionLocaleFormFieldsData.push(...translated);
    const textIn = (locale: string) => translated.find(({ localeCode }) => localeCode === locale)?.[label];
    const control = this.controls[label as TextField];
    control.setValue(textIn(this.tenantLocale()) || textIn(DEFAULT_LOCALE) || '');
    control.markAsDirty();
  }

  protected employeePayload(): EmployeeFteAssignment[] {
    return this.assignEmployees().map(({ employeeId, employeeFte }) => ({ employeeId, employeeFte }));
  }

  protected texts(): PositionTexts {
    const { positionName, notes, alternativePositionNumber, changeReason, changeDetails } = this.form.getRawValue();
    return {
      title: positionName,
      description: notes,
      alternatePositionNumber: alternativePositionNumber,
      reason: changeReason || null,
      reasonDescription: this.showChangeDetailsField() ? changeDetails : '',
    };
  }

  protected positionPayload(): PositionPayload {
    const { job, fte, effectiveDate, positionStatus } = this.form.getRawValue();
    return {
      structureId: this.structureId(),
      fte: numberOfFte(fte),
      jobCode: job!.jobCode,
      jobOrgUnitId: job!.jobOrgUnitId,
      parentStructureNodeId: this.parentStructureNodeId(),
      effectiveDate,
      statusCode: positionStatus,
      ...(this.localizationFlagEnabled() ? { translations: this.preparingLocalizationData() } : this.texts()),
    };
  }

  /** A saved dialog names its field in every locale, so a text that was emptied there replaces the stored one too. */
  private localeEntries(): LocaleEntry[] {
    return this.sharedDataService.consructModalData([
      ...this.positionTranslationObject,
      ...this.positionLocaleFormFieldsData,
    ]);
  }

  private preparingLocalizationData(): PositionTranslation[] {
    const texts = this.texts();
    return this.localeEntries().map(({ localeCode, ...entry }) =>
      localeCode === this.tenantLocale()
        ? { ...texts, localeCode }
        : {
            title: entry['positionName'] || (localeCode === DEFAULT_LOCALE ? texts.title : ''),
            description: entry['notes'] ?? '',
            alternatePositionNumber: entry['alternativePositionNumber'] ?? '',
            reason: texts.reason,
            reasonDescription: (this.showChangeDetailsField() && entry['changeDetails']) || '',
            localeCode,
          },
    );
  }

  private isStored(field: 'title' | 'fte' | 'reasonDescription', text: string): boolean {
    const stored = this.position()?.[field] ?? '';
    return typeof stored === 'number' ? numberOfFte(text) === stored : text === stored;
  }

  /** A stored value passes as it is: an import may have brought what the form would not take. */
  private rule(field: 'title' | 'fte' | 'reasonDescription', test: (text: string) => boolean): ValidatorFn {
    return ({ value }) => {
      const text = String(value ?? '');
      return !text || test(text) || this.isStored(field, text) ? null : { pattern: true };
    };
  }
}
