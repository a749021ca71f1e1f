import { Component, DestroyRef, Input, computed, inject, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormRecord, Validators, type AbstractControl, type ValidatorFn } from '@angular/forms';
import { LanguageService, TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { Store, type Action } from '@ngrx/store';
import {
  ChangePtmTimesheetFail,
  ChangePtmTimesheetSuccess,
  DeletePtmTimeEntry,
  getPtmEmployeeGroups,
  getPtmManagerEmployeeGroups,
  LoadGroupLinkageSettings,
  PtmEmployeeGroupsService,
  SavePtmEntryNotes,
  SavePtmTimeEntry,
  selectGroupLinkageSettings,
  type PtmEntryKind,
  type PtmGroupLinkageSettings,
  type PtmGroupOption,
  type PtmOvertimeIndex,
  type PtmPayCode,
  type PtmTimesheetGroup,
} from '@tovira/time/ptm';
import { FormOpener, PlaForms, PlaSharedModule, deleteAction, roundDecimal } from '@tovira/ui';
import { PlaNumberPipe } from '@tovira/ui/formats/number.pipe';
import { parseNumber } from '@tovira/ui/forms/number-text';
import {
  OptionSelectorService,
  SelectorActionRole,
  SelectorMode,
  type SelectorOption,
} from '@tovira/ui/option-selector';
import { filter, firstValueFrom, map, take, type Observable } from 'rxjs';
import { PtmChoiceFieldComponent } from '../ptm-choice-field.component';
import { nameOfCode } from '../ptm-timesheet-formats';
import { PtmTimesheetService } from '../ptm-timesheet.service';
import { injectTimesheetSubmission } from '../../timesheet-submission';
import {
  DURATION_PATTERN,
  canEditNotes,
  editModeOf,
  findPayCodeById,
  findPrimaryGroupInGroupLinkage,
  getEditSettings,
  getFormTitle,
  type EntryViewModel,
} from './entry-rules';

type Group = PtmTimesheetGroup & { initialOption: PtmGroupOption | null };

const REMOVE_REASON_CODE = 'removeReasonCode';
const ENTRY_FIELDS = ['payCodeId', 'startTime', 'endTime', 'duration', 'earnings', 'quantityGoods'];

const matchesDuration = Validators.pattern(DURATION_PATTERN);
/** The pattern knows only the decimal point and the hyphen, and alone lets "0.abc" pass. */
const isDuration: ValidatorFn = ({ value }) =>
  matchesDuration(
    new FormControl(
      String(value ?? '')
        .replace(',', '.')
        .replace('−', '-'),
    ),
  );
const controlNameOf = ({ groupType, groupNumber }: Group) =>
  `${groupType === 'DETAIL' ? 'detail' : 'hourly'}-group${groupNumber}`;

/** Adds an entry to a day, changes or deletes one, or only shows it. */
@Component({
  selector: 'ptm-timesheet-detail-form',
  imports: [PlaForms, PlaSharedModule, PtmChoiceFieldComponent],
  templateUrl: './ptm-timesheet-detail-form.component.html',
  styles: `
    h2 {
      margin: var(--zuv_ref_spacing_08) 0 var(--zuv_ref_spacing_16);
      font-size: 1rem;
      font-weight: 600;
    }

    .notes {
      overflow-wrap: anywhere;
      white-space: pre-line;
    }
  `,
})
export class PtmTimesheetDetailFormComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly timesheets = inject(PtmTimesheetService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly dialogs = inject(DialogService);
  private readonly forms = inject(FormOpener);
  private readonly translation = inject(TranslationService);
  private readonly languages = inject(LanguageService);
  private readonly numbers = inject(PlaNumberPipe);
  private readonly selectorService = inject(OptionSelectorService);
  private readonly groupsService = inject(PtmEmployeeGroupsService);
  private readonly linkageSettings = this.store.selectSignal(selectGroupLinkageSettings);
  private detailGroups: Group[] = [];
  private hourlyGroups: Group[] = [];

  @Input({ required: true }) vm!: EntryViewModel;

  protected readonly form = new FormRecord<AbstractControl>({});
  /** The form's values, for the template: choices are written into it from dialogs. */
  private readonly values = signal<Record<string, unknown>>({});
  protected readonly notes = signal('');
  protected readonly submission = injectTimesheetSubmission('mobile.ptm.timesheets.changeFailed');
  protected readonly actions = computed(() =>
    this.vm.canEdit && !this.vm.isNew ? [deleteAction(() => this.deleteTimeEntry(this.vm))] : [],
  );
  /** A text field: the decimal keyboard of phones has no minus for a deduction. */
  protected readonly earnDedInputType = 'text';
  private readonly isNumber: ValidatorFn = ({ value }) =>
    Number.isNaN(this.numberOf(value)) ? { pattern: true } : null;
  protected readonly getFormTitle = getFormTitle;
  protected readonly controlNameOf = controlNameOf;

  constructor() {
    if (!this.linkageSettings()) this.store.dispatch(LoadGroupLinkageSettings());
  }

  ngOnInit(): void {
    const { vm } = this;
    const { dayPart } = vm;
    if (vm.isNew)
      this.timesheets.beginEntry({ date: dayPart.date, ...(vm.isManager && { empId: vm.timesheet.empId }) });
    const add = (name: string, value: unknown, validator?: ValidatorFn) =>
      this.form.addControl(name, new FormControl(value, validator));
    const text = (value: number | undefined) => (value ? this.textOf(value) : '');

    add('kind', dayPart.kind);
    add('payCodeId', dayPart.payCodeId ?? vm.paycodes.at(0)?.id);
    // As the clocks at the place of work showed them.
    add('startTime', dayPart.timeIn?.slice(11, 16) ?? '');
    add('endTime', dayPart.timeOut?.slice(11, 16) ?? '');
    add('duration', dayPart.duration === 0 ? this.textOf(0, '1.2-2') : text(dayPart.duration));
    add('earnings', dayPart.amount ? this.amountText(dayPart.amount) : '', this.isNumber);
    add('quantityGoods', text(dayPart.quantityGoods), this.isNumber);
    vm.overtime.forEach((_, index) =>
      add(`ot${index}`, text(dayPart[`dayOvertime${index as PtmOvertimeIndex}`]), this.isNumber),
    );
    add('reasonCode', dayPart.reasonCode ?? '');
    this.filterEmployeeGroups('DETAIL').subscribe(groups => (this.detailGroups = groups));
    this.filterEmployeeGroups('HOURLY').subscribe(groups => (this.hourlyGroups = groups));
    for (const group of [...this.detailGroups, ...this.hourlyGroups]) {
      add(controlNameOf(group), vm.isNew ? group.initialOption : (dayPart.groups?.[group.groupNumber] ?? null));
    }
    this.notes.set(dayPart.notes ?? '');

    if (vm.canEdit) this.enableFormControls(vm);
    else this.disableFormControls(vm);
    this.followValues(vm);
    this.form.valueChanges.pipe(takeUntilDestroyed(this.destroyRef)).subscribe(() => this.followValues(vm));
  }

  protected isDetail(): boolean {
    return this.values()['kind'] === 'DETAIL';
  }

  protected groups(): Group[] {
    return this.isDetail() ? this.detailGroups : this.hourlyGroups;
  }

  protected canChooseKind(vm: EntryViewModel): boolean {
    const takes = (mode: PtmEntryKind) => getEditSettings(vm, mode, vm.timesheet);
    return vm.isNew && vm.timesheetView === 'BOTH' && takes('DETAIL') && takes('HOURLY');
  }

  protected mayWriteNotes(vm: EntryViewModel): boolean {
    return canEditNotes(vm, editModeOf(vm), vm.timesheet);
  }

  protected payCode(vm: EntryViewModel): PtmPayCode | undefined {
    return findPayCodeById(vm, this.getCurrentPayCodeId());
  }

  protected displayTimeRange(vm: EntryViewModel): boolean {
    const payCode = this.payCode(vm);
    return this.isDetail() && !!payCode && (payCode.isCalculated || payCode.allowCalcHours);
  }

  protected displayDuration(vm: EntryViewModel): boolean {
    const payCode = this.payCode(vm);
    if (!payCode) return false;
    return this.isDetail() ? payCode.isHours && !payCode.isCalculated : payCode.isHours || payCode.isCalculated;
  }

  protected displayEarnings(vm: EntryViewModel): boolean {
    const payCode = this.payCode(vm);
    return !!payCode && !payCode.isHours && !payCode.isCalculated && !payCode.isQuantity;
  }

  /** Times take the duration's place. */
  protected isRequiredDuration(vm: EntryViewModel): boolean {
    const { startTime, endTime } = this.values();
    return this.displayDuration(vm) && !(this.displayTimeRange(vm) && (startTime || endTime));
  }

  /** The overtime of times is the server's to work out. */
  protected isNoEditOt(vm: EntryViewModel): boolean {
    return !this.displayDuration(vm) || this.displayTimeRange(vm);
  }

  protected startOrEndTimeChanged(): void {
    for (const name of ['startTime', 'endTime']) this.validate(name, []);
  }

  protected handleOnFocusEarnDed({ target }: Event): void {
    (target as HTMLElement).querySelector('input')?.select();
  }

  protected handleOnBlurEarnDed(vm: EntryViewModel): void {
    const amount = this.numberOf(this.values()['earnings']);
    if (vm.canEdit && amount) this.form.controls['earnings'].setValue(this.amountText(amount));
  }

  protected getPayCodeLabel(vm: EntryViewModel): string {
    const { payCodeId, payCodeDescription } = vm.dayPart;
    const { id, description } = this.payCode(vm) ?? { id: payCodeId, description: payCodeDescription };
    return nameOfCode(id ?? '', description);
  }

  protected getReasonCodeLabel({ reasonCodes }: EntryViewModel): string {
    const code = String(this.values()['reasonCode']);
    return reasonCodes.find(({ reasonCode }) => reasonCode === code)?.description ?? code;
  }

  protected getSelectedGroupItem(controlName: string): string {
    return this.optionIn(controlName)?.description ?? '';
  }

  protected showPayCodeOptionSelector(event: Event, vm: EntryViewModel): void {
    event.stopPropagation();
    if (!vm.canEdit) return;
    const options = vm.paycodes.map(({ id, description }) => ({
      value: String(id),
      label: { value: nameOfCode(id, description) },
    }));
    this.showDialog('mobile.ptm.timesheets.payCode', options, String(this.getCurrentPayCodeId()), value => {
      this.form.controls['payCodeId'].setValue(vm.paycodes.find(({ id }) => String(id) === value)?.id);
      for (const control of this.overtimeControls(vm)) control.setValue('');
    });
  }

  protected showReasonCodeOptionSelector(event: Event, vm: EntryViewModel): void {
    event.stopPropagation();
    if (!vm.canEdit) return;
    const options = [
      { value: REMOVE_REASON_CODE, label: { translationKey: 'pellora.None' } },
      ...vm.reasonCodes.map(({ reasonCode, description }) => ({
        value: reasonCode,
        label: { value: nameOfCode(reasonCode, description) },
      })),
    ];
    const control = this.form.controls['reasonCode'];
    this.showDialog('mobile.ptm.timesheets.reasonCode', options, control.value || REMOVE_REASON_CODE, value =>
      control.setValue(value === REMOVE_REASON_CODE ? '' : value),
    );
  }

  protected async showEmployeeGroupOptionSelector(event: Event, vm: EntryViewModel, controlName: string, group: Group) {
    event.stopPropagation();
    if (!vm.canEdit) return;
    const offered = await this.optionsOf(vm, group);
    const options = offered.map(({ code, description }) => ({ value: code, label: { value: description } }));
    const none = group.defaultGroup ? [] : [{ value: '', label: { translationKey: 'pellora.None' } }];
    const before = this.optionIn(controlName)?.code ?? '';
    this.selectorService.show({
      ...this.choice([...none, ...options], before, code => {
        this.form.controls[controlName].setValue(offered.find(option => option.code === code) ?? null);
        if (code !== before) void this.dropUnfitOptions(vm, group);
      }),
      title: { value: group.groupName },
    });
  }

  protected async showNotes(notes: string): Promise<void> {
    const load = () => import('./ptm-entry-notes.component').then(file => file.PtmEntryNotesComponent);
    const written = await this.forms.open(load, { notes, readOnly: !this.mayWriteNotes(this.vm) });
    if (typeof written !== 'string' || written === notes) return;
    this.notes.set(written);
    this.form.markAsDirty();
  }

  private async deleteTimeEntry({ timesheet: { empId }, dayPart: { id, date } }: EntryViewModel): Promise<void> {
    if (id && (await this.dialogs.confirm({ header: 'mobile.form.deleteEntry', confirm: 'pellora.Delete' })))
      this.send(DeletePtmTimeEntry({ empId, date, id }));
  }

  protected save(vm: EntryViewModel): void {
    if (this.form.invalid) return;
    const { id, date } = vm.dayPart;
    const common = { empId: vm.timesheet.empId, date, notes: this.notes() };
    if (!vm.canEdit) {
      if (id && this.mayWriteNotes(vm)) this.send(SavePtmEntryNotes({ ...common, id }));
      return;
    }
    const missing = this.groups().find(group => group.defaultGroup && !this.optionIn(controlNameOf(group)));
    if (!missing) return this.send(SavePtmTimeEntry({ ...common, id, ...this.entered(vm) }));
    const message = this.translation.instant('mobile.ptm.timesheets.chooseGroup', { name: missing.groupName });
    this.submission.refusal.set({ mode: 'error', messages: [message] });
  }

  private send(write: Action): void {
    void this.submission.send(write, ChangePtmTimesheetSuccess, ChangePtmTimesheetFail);
  }

  /** Only what the chosen pay code shows: the other fields may hold what was typed for another one. */
  private entered(vm: EntryViewModel) {
    const values = this.form.getRawValue();
    const groups = this.groups().flatMap(group => {
      const option = this.optionIn(controlNameOf(group));
      return option ? [[group.groupNumber, option.id] as const] : [];
    });
    // What an entry is booked on in a group that the user does not see stays as it is.
    const unseen = Object.entries(vm.dayPart.groups ?? {}).flatMap(([number, { id }]) =>
      this.groupNumbered(Number(number)) ? [] : [[number, id] as const],
    );
    return {
      kind: values['kind'],
      payCodeId: values['payCodeId'],
      reasonCode: values['reasonCode'],
      groups: Object.fromEntries([...unseen, ...groups]),
      ...(this.displayTimeRange(vm) && {
        startTime: values['startTime'] || undefined,
        endTime: values['endTime'] || undefined,
      }),
      ...(this.isRequiredDuration(vm) && { duration: this.numberOf(values['duration']) }),
      ...(!this.isNoEditOt(vm) && {
        overtime: this.overtimeControls(vm).map(({ value }) => this.numberOf(value) ?? 0),
      }),
      ...(this.displayEarnings(vm) && { amount: this.numberOf(values['earnings']) }),
      ...(this.payCode(vm)?.isQuantity && { quantityGoods: this.numberOf(values['quantityGoods']) }),
    };
  }

  /** Which fields count, and how they are checked, follows from the pay code and the times. */
  private followValues(vm: EntryViewModel): void {
    this.values.set(this.form.getRawValue());
    if (!vm.canEdit) return;
    const use = (control: AbstractControl, isUsed: boolean | undefined) => {
      if (control.enabled !== !!isUsed) control[isUsed ? 'enable' : 'disable']({ emitEvent: false });
    };
    for (const control of this.overtimeControls(vm)) use(control, !this.isNoEditOt(vm));
    use(this.form.controls['earnings'], this.displayEarnings(vm));
    use(this.form.controls['quantityGoods'], this.payCode(vm)?.isQuantity);
    use(this.form.controls['duration'], this.isRequiredDuration(vm));
    this.validate('duration', this.isRequiredDuration(vm) ? [Validators.required, isDuration, this.isNumber] : []);
  }

  /** Undefined for an empty field, NaN for what is no number. */
  private numberOf(value: unknown): number | undefined {
    return parseNumber(String(value ?? ''), this.languages.getCurrentLanguage()) ?? undefined;
  }

  private textOf(value: number, digits = '1.0-6'): string {
    return this.numbers.transform(value, digits, { useGrouping: false });
  }

  private amountText(amount: number): string {
    return this.textOf(roundDecimal(amount, 2), '1.2-2');
  }

  private validate(name: string, validators: ValidatorFn[]): void {
    this.form.controls[name].setValidators(validators);
    this.form.controls[name].updateValueAndValidity({ emitEvent: false });
  }

  private disableFormControls(vm: EntryViewModel): void {
    for (const control of this.entryControls(vm)) control.disable();
  }

  private enableFormControls(vm: EntryViewModel): void {
    for (const control of this.entryControls(vm)) control.enable();
  }

  private entryControls(vm: EntryViewModel): AbstractControl[] {
    const names = [...ENTRY_FIELDS, ...[...this.detailGroups, ...this.hourlyGroups].map(controlNameOf)];
    return [...names.map(name => this.form.controls[name]), ...this.overtimeControls(vm)];
  }

  private overtimeControls({ overtime }: EntryViewModel): AbstractControl[] {
    return overtime.map((_, index) => this.form.controls[`ot${index}`]);
  }

  private getCurrentPayCodeId(): number | undefined {
    return this.values()['payCodeId'] as number | undefined;
  }

  private optionIn(controlName: string): PtmGroupOption | null {
    return (this.values()[controlName] as PtmGroupOption | undefined) ?? null;
  }

  private getCurrentEmployeeGroup(): Observable<PtmTimesheetGroup[] | undefined> {
    return this.store.select(this.vm.isManager ? getPtmManagerEmployeeGroups : getPtmEmployeeGroups);
  }

  private filterEmployeeGroups(groupType: PtmEntryKind): Observable<Group[]> {
    return this.getCurrentEmployeeGroup().pipe(
      filter(Boolean),
      take(1),
      map(groups =>
        groups
          .filter(group => group.groupType === groupType)
          .map(group => ({ ...group, initialOption: group.defaultGroup })),
      ),
      takeUntilDestroyed(this.destroyRef),
    );
  }

  private loadGroupLinkage(linkageSettings: PtmGroupLinkageSettings | null, group: Group) {
    if (!linkageSettings?.isGroupLinkageEnabled) return undefined;
    const primary = this.groupNumbered(findPrimaryGroupInGroupLinkage(linkageSettings, group.groupNumber));
    const option = primary && (this.optionIn(controlNameOf(primary)) ?? primary.initialOption);
    return option ? { primaryGroupNumber: primary.groupNumber, selectedPrimaryGroupOption: option.code } : undefined;
  }

  private groupNumbered(number: number | undefined): Group | undefined {
    return this.groups().find(({ groupNumber }) => groupNumber === number);
  }

  /** Those that go with the choice in the primary group. When the server cannot say, all: it checks the entry anyway. */
  private async optionsOf(vm: EntryViewModel, group: Group): Promise<PtmGroupOption[]> {
    const link = this.loadGroupLinkage(this.linkageSettings(), group);
    const primary = this.groupNumbered(link?.primaryGroupNumber);
    const chosen = primary?.options.find(({ code }) => code === link?.selectedPrimaryGroupOption);
    if (!primary || !chosen) return group.options;
    const request = { empId: vm.timesheet.empId, selected: { [primary.groupNumber]: chosen.id } };
    const answer = await firstValueFrom(this.groupsService.getEmployeeGroups(request)).catch(() => []);
    const linked = answer.find(({ groupId }) => groupId === group.groupNumber)?.options ?? group.options;
    return group.options.filter(({ id }) => linked.some(option => option.id === id));
  }

  private async dropUnfitOptions(vm: EntryViewModel, changed: Group): Promise<void> {
    for (const group of this.groups()) {
      if (this.loadGroupLinkage(this.linkageSettings(), group)?.primaryGroupNumber !== changed.groupNumber) continue;
      const options = await this.optionsOf(vm, group);
      const name = controlNameOf(group);
      if (!options.some(({ id }) => id === this.optionIn(name)?.id)) this.form.controls[name].setValue(null);
    }
  }

  private showDialog(
    titleKey: string,
    options: SelectorOption[],
    selected: string,
    take: (value: string) => void,
  ): void {
    this.selectorService.show({
      ...this.choice(options, selected, take),
      title: { translationKey: titleKey },
      enableSearch: false,
    });
  }

  private choice(options: SelectorOption[], selected: string, take: (value: string) => void) {
    const handler = ([{ value }]: SelectorOption<string>[]) => {
      take(value);
      this.form.markAsTouched();
    };
    return {
      mode: SelectorMode.SINGLE_SELECT,
      options,
      selectedValues: [selected],
      actions: [
        { label: { translationKey: 'mobile.common.cancel' }, role: SelectorActionRole.Cancel },
        { label: { translationKey: 'mobile.time.teamTimeOff.select' }, isPrimary: true, handler },
      ],
    };
  }
}
