/*
 * Holds the state and rules that adding and editing a position share: the fields and their
 * validators, a status that follows the date, the assigned employees and the translations.
 * Subclasses supply the mode, the saved position, the statuses on offer and the saving itself,
 * which `onSubmit` starts only for a valid form. They can build the request with `positionPayload`
 * and `employeePayload`. `savedValues` is the reference for what has changed: it relaxes
 * validators, restores change details and keeps untouched texts from being saved as translations,
 * so it must be set when an existing position is filled in.
 */
import { Directive, computed, inject, input, output, signal, type OnInit, type Signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { FormControl, FormGroup, Validators, type ValidatorFn } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { FormOpener } from '@tovira/ui/forms';
import { PlaDatePipe } from '@tovira/ui/formats/date.pipe';
import { isoDay } from '@tovira/ui/formats/local-days';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { roundDecimal } from '@tovira/ui/formats/round-decimal';
import { SelectorMode } from '@tovira/ui/option-selector';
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
import { POSITION_STATUS_LABELS, editTranslations, type LocalisedTextAnswer } from '../shared';
import {
  PENDING_ASSIGNMENT,
  numberOfFte,
  prepareAssignedEmployeeChipData,
  tickedEmployees,
  totalFte,
  withChoice,
  type AssignEmployeeRow,
  type AssignedEmployee,
  type EmployeeChoice,
} from './employees/assigned-employee';
import { labelOfJob } from './job-options.pipe';

/** The reason that requires details. */
const OTHER_REASON = 'Others';
/**
 * The code is what gets saved as the reason; the label only serves the display.
 */
const CHANGE_REASONS = [
  { code: '100', label: 'cxhr.positionStructure.addEditMovePositionPages.effectiveDatingReasons.100' },
  { code: '200', label: 'cxhr.positionStructure.addEditMovePositionPages.effectiveDatingReasons.200' },
  { code: '300', label: 'cxhr.positionStructure.addEditMovePositionPages.effectiveDatingReasons.300' },
  { code: '400', label: 'cxhr.positionStructure.addEditMovePositionPages.effectiveDatingReasons.400' },
  { code: '500', label: 'cxhr.positionStructure.addEditMovePositionPages.effectiveDatingReasons.500' },
  { code: '600', label: 'cxhr.positionStructure.addEditMovePositionPages.effectiveDatingReasons.600' },
  { code: OTHER_REASON, label: 'cxhr.positionStructure.addEditMovePositionPages.effectiveDatingReasons.others' },
];

/** The fields that can be translated. */
const TEXT_FIELDS = {
  positionName: { label: 'cxhr.positionStructure.addPosition.positionNameField', maxLength: 50 },
  alternativePositionNumber: { label: 'cxhr.positionStructure.addPosition.alternativePosField', maxLength: 15 },
  notes: { label: 'cxhr.positionStructure.notesLabel', maxLength: 100 },
  changeDetails: { label: 'cxhr.positionStructure.addEditPosition.changeDetails', maxLength: 100 },
};
type TextField = keyof typeof TEXT_FIELDS;
/** The job of a saved position may be missing in the list of jobs. */
type ChosenJob = Pick<JobRecord, 'jobOrgUnitId'> & Partial<JobRecord>;
export type FormMode = 'Add' | 'Edit';

const { ACTIVE, INACTIVE, PROPOSED } = PositionStatusCode;
const SHOWN_CHIPS = 5;
/**
 * Accepts letters of any script, combining marks, the digits 0 to 9 and spaces. A hyphen or an
 * apostrophe fails.
 */
const isAlphanumeric = (text: string) => /^[\p{L}\p{M}\d ]*$/u.test(text);
/**
 * The whole part can't start with 0, so "0.5" fails while "1,5" passes. The upper bound is still
 * needed after the pattern: "999999.5" fits the pattern but is too large.
 */
const isPositionFte = (text: string) => /^[1-9]\d{0,5}([.,]\d{0,2})?$/.test(text) && numberOfFte(text) <= 999_999;
/**
 * Catches text made only of spaces, which `Validators.required` accepts. An empty value is left to
 * that validator, so the two never report the same input.
 */
const notBlank: ValidatorFn = ({ value }) => (value && !String(value).trim() ? { blank: true } : null);
/**
 * An empty value passes, so an optional field stays valid and a required one reports only that it
 * is missing.
 */
const matches =
  (test: (text: string) => boolean): ValidatorFn =>
  ({ value }) =>
    !value || test(String(value)) ? null : { pattern: true };
const textControl = (...validators: ValidatorFn[]) => new FormControl('', { nonNullable: true, validators });

/**
 * Keeps the order of the enum. Without a test, every status is offered.
 */
const statusOptions = (isOffered: (status: PositionStatusCode) => boolean = () => true) =>
  Object.values(PositionStatusCode)
    .filter(isOffered)
    .map(status => ({ value: status, label: { translationKey: POSITION_STATUS_LABELS[status] } }));

/** The base class of the forms that add and edit a position. Both use the template `position-form.html`. */
@Directive()
export abstract class PositionForm implements OnInit {
  private readonly sharedDataService = inject(StructureRulesService);
  protected readonly translate = inject(TranslationService);
  private readonly forms = inject(FormOpener);

  readonly structureId = input.required<string>();
  /** The parent node of the position's job. */
  readonly parentStructureNodeId = input.required<string>();
  readonly allJobsData = input<readonly JobRecord[]>();
  readonly nodeSummaryData = input<NodeSummary>();
  /** Undefined while they load. */
  readonly eligibleEmployees = input<readonly EligibleEmployee[]>();
  readonly hasEmployeeError = input(false);
  readonly enableJobTypeColumn = input(false);
  readonly enableEffectiveDateFeature = input(false);
  readonly localizationFlagEnabled = input(false);
  readonly listOfSupportedLocales = input<SupportedLocale[]>();
  readonly isReadOnly = input(false);
  /** The employees whom the position has on the chosen day. */
  readonly employeeDataOnLoad = input<readonly AssignedEmployee[]>([]);
  readonly postionNodePathClickEvent = output();

  protected abstract readonly mode: FormMode;
  /** The saved position; undefined for a new one. */
  protected abstract readonly position: Signal<PositionDetails | undefined>;

  /**
   * Angular runs the validators while each control is being created, when neither `form` nor
   * `savedValues` has a value yet. That is why `asksForDetails` checks for the form and
   * `unlessSaved` for the saved values; without these checks, creating the class would throw.
   */
  protected readonly form = new FormGroup({
    job: new FormControl<ChosenJob | null>(null, Validators.required),
    positionName: textControl(
      Validators.required,
      notBlank,
      this.unlessSaved('positionName', Validators.maxLength(TEXT_FIELDS.positionName.maxLength)),
      this.unlessSaved('positionName', matches(isAlphanumeric)),
    ),
    alternativePositionNumber: textControl(
      this.unlessSaved(
        'alternativePositionNumber',
        Validators.maxLength(TEXT_FIELDS.alternativePositionNumber.maxLength),
      ),
    ),
    fte: new FormControl<number | string>(1, {
      nonNullable: true,
      validators: [Validators.required, this.unlessSaved('fte', matches(isPositionFte))],
    }),
    positionStatus: textControl(Validators.required),
    notes: textControl(),
    effectiveDate: new FormControl(isoDay(), { nonNullable: true }),
    changeReason: new FormControl<string | null>(null),
    changeDetails: textControl(
      ({ value }) => (this.asksForDetails() && !value ? { required: true } : null),
      this.unlessSaved('changeDetails', matches(isAlphanumeric)),
    ),
  });
  protected readonly controls = this.form.controls;
  /** What the form was filled with. Undefined for a new position. */
  protected savedValues?: ReturnType<typeof this.form.getRawValue>;
  /**
   * Makes the control's value readable in `computed`, so that `overStaffingCount` follows the
   * typing. The initial value repeats the control's own, because `valueChanges` doesn't emit it.
   * An FTE that is set with `emitEvent: false` wouldn't arrive here.
   */
  private readonly fte = toSignal(this.controls.fte.valueChanges, { initialValue: 1 });

  protected readonly changeReasons = {
    mode: SelectorMode.SINGLE_SELECT,
    options: CHANGE_REASONS.map(({ code, label }) => ({ value: code, label: { translationKey: label } })),
  };
  protected readonly allStatuses = { mode: SelectorMode.SINGLE_SELECT, options: statusOptions() };
  protected readonly minEffectiveDate = computed(() => this.position()?.positionCreationDate ?? '1990-01-01');
  /**
   * With `requireSync`, the observable has to emit as soon as it is subscribed to, or creating the
   * form throws. In return, the signal has a value from the start.
   */
  protected readonly localeDataForTenant = toSignal(this.sharedDataService.localeDataForTenant$, { requireSync: true });
  protected readonly tenantLocale = computed(() => this.localeDataForTenant().localeCode || DEFAULT_LOCALE);

  /** Each digit makes another valid date until the user has typed the last one. */
  protected isTypingDate = false;
  protected readonly isFutureDatedOptionEnabled = signal(false);
  /** The status that the user has chosen last. */
  protected chosenStatus?: PositionStatusCode;
  /**
   * Undefined until the employee dialog has returned a list; until then, the loaded employees are
   * used as they are.
   */
  protected readonly employeeChoice = signal<EmployeeChoice | undefined>(undefined);
  /** The employees on the chosen day, with the user's changes. */
  protected readonly assignEmployees = computed(() => {
    const [employees, choice] = [this.employeeDataOnLoad(), this.employeeChoice()];
    // The choice holds the list before and after the user's changes instead of only a final list.
    // So when another day brings other employees, the changes can be applied to them again.
    return choice ? withChoice(employees, choice) : employees;
  });
  /** The stored translations. */
  protected positionTranslationObject: LocaleEntry[] = [];
  /** The texts from the translation dialogs, in the order in which they were saved. */
  protected positionLocaleFormFieldsData: LocaleEntry[] = [];

  private readonly dates = inject(PlaDatePipe);
  protected readonly numbers = inject(PlaNumberPipe);
  protected readonly chips = computed(() =>
    this.assignEmployees()
      .slice(0, SHOWN_CHIPS)
      .map(employee => prepareAssignedEmployeeChipData(employee, this.enableJobTypeColumn(), this.numbers))
      .filter(Boolean),
  );
  /**
   * With 7 employees, 5 chips are shown and this is 2; with 5 or fewer, it is 0.
   */
  protected readonly moreEmployeesCount = computed(() => Math.max(this.assignEmployees().length - SHOWN_CHIPS, 0));
  /**
   * How far the started assignments exceed the position's FTE, never below 0 for a valid FTE.
   * Employees with 0.8 and 0.5 on a position of 1 give 1.3 - 1, which is rounded to 0.3 because
   * the binary result is slightly off.
   */
  protected readonly overStaffingCount = computed(() => {
    // Pending assignments are recognised by the translated text in `employeeNumber`, so the
    // comparison needs the text in the current language, not the key.
    const total = totalFte(this.assignEmployees(), this.translate.instant(PENDING_ASSIGNMENT));
    return Math.max(roundDecimal(total - numberOfFte(this.fte())), 0);
  });

  /**
   * The inputs can't be read while the class is being created, so the rules that depend on them
   * are added here. A subclass with its own `ngOnInit` must call this one, or the date and the
   * reason stay optional and the details no longer follow the reason.
   */
  ngOnInit(): void {
    if (this.enableEffectiveDateFeature())
      for (const control of [this.controls.effectiveDate, this.controls.changeReason]) {
        control.addValidators(Validators.required);
        // Angular doesn't validate again by itself when a validator is added. No event is emitted,
        // since the values are the same.
        control.updateValueAndValidity({ emitEvent: false });
      }
    this.controls.changeReason.valueChanges.subscribe(() => {
      const { changeDetails } = this.controls;
      // The validator of the details depends on another control, so it must be run again when the
      // reason changes. For other reasons the text is replaced: with the saved reason "200" and
      // the details "Merger", choosing "300" empties the field, and going back to "200" restores
      // "Merger".
      if (this.showChangeDetailsField()) changeDetails.updateValueAndValidity();
      else changeDetails.setValue((this.hasDetails() && this.savedValues?.changeDetails) || '');
    });
  }

  /**
   * The chosen job is spread last, so its title wins over the node's name. If the control holds no
   * title, the name of the node is shown; a null job adds nothing.
   */
  protected jobName(): string {
    // If the job is gone from the list of jobs, its node still has its name.
    return labelOfJob({ jobTitle: this.nodeSummaryData()?.name, ...this.controls.job.value });
  }

  /** What the read-only form shows instead of fields. */
  protected details(): { label: string; value: string | number }[] {
    // `getRawValue` includes disabled controls, which `value` would leave out.
    const value = this.form.getRawValue();
    const reason = CHANGE_REASONS.find(({ code }) => code === value.changeReason)?.label;
    // A status without a label is shown as its code.
    const status = POSITION_STATUS_LABELS[value.positionStatus as PositionStatusCode] ?? value.positionStatus;
    const isDated = this.enableEffectiveDateFeature();
    const rows = [
      ['cxhr.positionStructure.addEditPosition.effectiveFrom', isDated && this.dates.transform(value.effectiveDate)],
      ['cxhr.positionStructure.addEditPosition.changeReason', isDated && reason && this.translate.instant(reason)],
      [TEXT_FIELDS.changeDetails.label, isDated && value.changeDetails],
      ['cxhr.positionStructure.addPosition.jobField', this.jobName()],
      ['cxhr.positionStructure.addPosition.positionNumberField', this.position()?.positionNumber],
      [TEXT_FIELDS.positionName.label, value.positionName],
      [TEXT_FIELDS.alternativePositionNumber.label, value.alternativePositionNumber],
      ['cxhr.positionStructure.positionFteLabel', value.fte],
      ['cxhr.positionStructure.statusLabel', status && this.translate.instant(status)],
      [TEXT_FIELDS.notes.label, value.notes],
    ] as const;
    // Drops the rows without a value. That covers empty texts as well as the dated rows, which are
    // false when effective dating is off.
    return rows.flatMap(([label, value]) => (value ? { label, value } : []));
  }

  protected abstract emitSave(): void;
  /**
   * Decides more than the options of the select: `followDate` keeps an inactive status only if it
   * is offered here.
   */
  protected abstract offersStatus(status: PositionStatusCode): boolean;
  protected abstract disableEmployeeButton(): boolean;

  protected onSubmit(): void {
    if (this.form.valid) this.emitSave();
  }

  /** A position isn't active before its first day. Apart from that, its status is the one that the user has chosen last. */
  protected followDate(): void {
    // ISO days sort as text in the order of the calendar, so no date has to be parsed. Today
    // doesn't count as later.
    const isLater = this.controls.effectiveDate.value > isoDay();
    this.isFutureDatedOptionEnabled.set(isLater);
    // A saved status counts only if the user hasn't chosen one and the date isn't in the future.
    const status = this.chosenStatus ?? (isLater ? undefined : this.savedValues?.positionStatus);
    const isClosed = status === INACTIVE && this.offersStatus(INACTIVE);
    // Only an inactive status outlasts the date. If the user has chosen active and then picks a
    // day next month, this gives proposed; back on today, it gives active again.
    this.controls.positionStatus.setValue(isClosed ? INACTIVE : isLater ? PROPOSED : ACTIVE);
  }

  protected endDateEntry({ currentTarget, relatedTarget }: FocusEvent): void {
    // Focus that moves between parts of the same field doesn't end the entry. If it leaves the
    // window, `relatedTarget` is null, `contains` returns false and the entry ends.
    const isInside = (currentTarget as Element).contains(relatedTarget as Element | null);
    if (!isInside) this.isTypingDate = false;
  }

  /** Called each time the select opens, because the options depend on the date and the employees. */
  protected readonly offeredStatuses = () => ({
    ...this.allStatuses,
    options: statusOptions(status => status === this.controls.positionStatus.value || this.offersStatus(status)),
  });

  protected async assign(): Promise<void> {
    // The dynamic import fetches the dialog's code only when it is opened.
    const load = () =>
      import('./employees/assign-employee-fte-on-position.component').then(
        file => file.AssignEmployeeFteOnPositionComponent,
      );
    // The first three are passed as signals, so employees that are still loading can reach the
    // open dialog. The other entries are fixed at the moment of opening.
    const empList = (await this.forms.open(load, {
      eligibleEmployees: this.eligibleEmployees,
      assignedEmpOnPosition: this.employeeDataOnLoad,
      assignEmployees: this.assignEmployees,
      enableJobTypeColumn: this.enableJobTypeColumn(),
      openPopupMode: this.mode,
      positionFteInput: this.controls.fte.value,
      isFutureDated: this.isFutureDatedOptionEnabled(),
    })) as AssignEmployeeRow[] | undefined;
    // Without an answer, the previous choice stays.
    if (empList) this.handleReceivedAssignEmployeesData({ empList });
  }

  /** Opens the list of assigned employees. The form itself only shows the first. */
  protected openModal(): void {
    const load = () => import('../positions/table/employee-list.component').then(file => file.EmployeeListComponent);
    const incumbents = computed(() => ({ employees: this.assignEmployees() }));
    void this.forms.open(load, { incumbents, showsJobType: this.enableJobTypeColumn() });
  }

  protected showChangeDetailsField(): boolean {
    return this.controls.changeReason.value === OTHER_REASON;
  }

  /** An imported position may have details for any reason. They stay until the user changes the reason. */
  private hasDetails(): boolean {
    // For a new position, the control starts with null and `savedValues` is undefined. The strict
    // comparison keeps these apart, so only the reason that requires details counts.
    return this.showChangeDetailsField() || this.controls.changeReason.value === this.savedValues?.changeReason;
  }

  /** Without effective dating, the form has no field for them. */
  private asksForDetails(): boolean {
    return !!this.form && this.showChangeDetailsField() && this.enableEffectiveDateFeature();
  }

  protected handleReceivedAssignEmployeesData({ empList }: { empList: AssignEmployeeRow[] }): void {
    // Replaces an earlier choice instead of adding to it. The dialog receives `assignEmployees`,
    // which already contains the earlier changes.
    this.employeeChoice.set({ shown: this.employeeDataOnLoad(), entered: tickedEmployees(empList) });
    // The employees aren't a control of the form, so it can't notice this change by itself.
    this.form.markAsDirty();
  }

  /**
   * In edit mode, `savedValues` must be set before this runs, because the length of the saved text
   * decides the limit. A saved name of 60 characters lifts the limit of the input, but once the
   * name is edited, the validator allows only 50 again.
   */
  protected textField(name: TextField) {
    const { label, maxLength } = TEXT_FIELDS[name];
    // Saved texts, such as imported ones, may be longer than the limit for new positions.
    const isUnlimited = this.mode === 'Edit' && (name === 'notes' || this.savedValues![name].length > maxLength);
    const pattern =
      name === 'changeDetails'
        ? 'cxhr.positionStructure.addEditPosition.changeDetailsError'
        : 'cxhr.positionStructure.addEditPosition.positionNameError';
    return { label, pattern, maxLength: isUnlimited ? undefined : maxLength, control: this.controls[name] };
  }

  protected async handleLanguageIconClickEvent(name: TextField): Promise<void> {
    const { label, control } = this.textField(name);
    const isUnlimited = name === 'notes' && this.mode === 'Edit';
    // Collects this field's text for each locale, including texts from earlier dialogs that
    // haven't been sent yet.
    const values = Object.fromEntries(this.localeEntries().map(entry => [entry.localeCode, entry[name]]));
    // The tenant's locale comes last in `values`, so what is typed in the form replaces the stored
    // text. Only the position name is required, and only in that locale.
    const field = {
      label: name,
      heading: this.translate.instant(label),
      maxLength: isUnlimited ? Number.MAX_SAFE_INTEGER : TEXT_FIELDS[name].maxLength,
      requiredLocale: name === 'positionName' ? this.tenantLocale() : undefined,
      values: { ...values, [this.tenantLocale()]: control.value },
    };
    // The supported locales must have been loaded by now.
    const answer = await editTranslations(this.forms, field, this.listOfSupportedLocales()!);
    if (answer) this.handleModalDataAfterSave(answer);
  }

  protected handleModalDataAfterSave({ label, translated }: LocalisedTextAnswer): void {
    const control = this.controls[label as TextField];
    const own = translated.find(({ localeCode }) => localeCode === this.tenantLocale());
    // The dialog opens with the form's text, which may be in another language.
    const isUnchanged = own?.[label] === control.value;
    // If the tenant's text is the same as in the form, it isn't recorded, while the other locales
    // are. With "Clerk" in the form, an answer of "Clerk" for the tenant's locale and "Leiter" for
    // another adds only "Leiter".
    this.positionLocaleFormFieldsData.push(...translated.filter(entry => entry !== own || !isUnchanged));
    control.setValue(own?.[label] ?? control.value);
    // Setting a value in code doesn't mark a control as changed.
    control.markAsDirty();
  }

  /**
   * Includes pending assignments, which `overStaffingCount` leaves out. An FTE that couldn't be
   * parsed is already 0 here, because `tickedEmployees` replaces it.
   */
  protected employeePayload(): EmployeeFteAssignment[] {
    return this.assignEmployees().map(({ employeeId, employeeFte }) => ({ employeeId, employeeFte }));
  }

  /**
   * An empty reason is sent as null, while empty texts stay empty strings.
   */
  protected texts(): PositionTexts {
    const { positionName, notes, alternativePositionNumber, changeReason, changeDetails } = this.form.getRawValue();
    return {
      title: positionName,
      description: notes,
      alternatePositionNumber: alternativePositionNumber,
      reason: changeReason || null,
      reasonDescription: changeDetails,
    };
  }

  /**
   * Call this only with a valid form: `job` is read without a check and is present only because
   * its control requires it. The FTE may still be typed text, so "1,5" becomes 1.5. With
   * localization, the translations take the place of the plain texts.
   */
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

  /** A saved dialog has an entry for every locale, so a text that was cleared there replaces the saved one too. */
  private localeEntries(): LocaleEntry[] {
    // The order matters: texts from the dialogs follow the stored ones that they replace.
    return this.sharedDataService.consructModalData([
      ...this.positionTranslationObject,
      ...this.positionLocaleFormFieldsData,
    ]);
  }

  private preparingLocalizationData(): PositionTranslation[] {
    const texts = this.texts();
    const savedLocales = this.positionTranslationObject.map(({ localeCode }) => localeCode);
    // True as long as the position has no stored translations. The form's texts then count as the
    // tenant's own, changed or not.
    const isFirst = !savedLocales.length;
    return this.localeEntries().flatMap(({ localeCode, ...entry }) => {
      const isOwn = localeCode === this.tenantLocale();
      // Takes the tenant's text from the form only on the first save or after a change, otherwise
      // from the entries. If only another language is stored, the form may show "Clerk" from
      // there; left unchanged, it yields an empty text here and not a false translation.
      const textOf = (field: TextField) =>
        (isOwn && (isFirst || this.isEntered(field)) ? this.controls[field].value : entry[field]) ?? '';
      const isSaved = savedLocales.includes(localeCode);
      const isTranslated = Object.keys(TEXT_FIELDS).some(field => textOf(field as TextField));
      // A stored locale is kept even when all its texts are empty, so that clearing them is saved
      // too. A locale that isn't stored needs some text, except for the default one on the first
      // save.
      if (!isSaved && !isTranslated && !(isFirst && localeCode === DEFAULT_LOCALE)) return [];
      // Every translation needs a name, and the number is the same in all languages.
      const isNew = !isSaved && (isOwn || localeCode === DEFAULT_LOCALE);
      // On a first save with the name "Leiter" in a tenant locale other than the default, the
      // default locale, if it is among the entries, gets the same name and number but empty notes.
      return {
        title: textOf('positionName') || (isNew ? texts.title : ''),
        description: textOf('notes'),
        alternatePositionNumber: textOf('alternativePositionNumber') || (isNew ? texts.alternatePositionNumber : ''),
        reason: texts.reason,
        reasonDescription: this.hasDetails() ? textOf('changeDetails') : '',
        localeCode,
      };
    });
  }

  /**
   * Whether the user has changed the text. If not, it may be in another language, because it hasn't been translated into
   * theirs, and must not be saved as a translation.
   */
  private isEntered(field: TextField): boolean {
    // For a new position nothing is saved, so every text counts as entered, even an empty one.
    return this.controls[field].value !== this.savedValues?.[field];
  }

  /** Accepts an unchanged saved value: an import may have set one that the form would reject. */
  private unlessSaved(field: TextField | 'fte', validator: ValidatorFn): ValidatorFn {
    // An FTE is compared as a number, so a saved 1.5 equals a typed "1,5". A saved 0.5 stays valid
    // in this way, although the pattern for new values rejects it.
    const comparable = (value: unknown) => (field === 'fte' ? numberOfFte(String(value)) : value);
    // The saved values are read at each validation, not when the validator is built, so they can
    // be set after the form exists. A control that was validated before that keeps its old result
    // until it is validated again.
    return control =>
      this.savedValues && comparable(control.value) === comparable(this.savedValues[field]) ? null : validator(control);
  }
}
