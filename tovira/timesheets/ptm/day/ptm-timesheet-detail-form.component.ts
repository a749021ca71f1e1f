/*
 * Fills a form from the view model of one entry and turns the user's input into store actions that
 * save or delete it. EntryForm holds the values and is shared with the linked groups, which limit
 * the options and hold up saving while they check. The selectors write into that form through one
 * common handler. Notes are edited in a form of their own and kept in a signal beside the
 * controls. All writes leave through send, which also names the entry for messages.
 */
import { Component, DestroyRef, Input, computed, inject, signal, type OnInit } from '@angular/core';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import type { Action } from '@ngrx/store';
import {
  ChangePtmTimesheetFail,
  ChangePtmTimesheetSuccess,
  DeletePtmTimeEntry,
  SavePtmEntryNotes,
  SavePtmTimeEntry,
  type PtmDayPart,
  type PtmEntryKind,
} from '@tovira/time/ptm';
import {
  FormOpener,
  PlaDatePipe,
  PlaForms,
  PlaSharedModule,
  PlaTimeRangePipe,
  deleteAction,
  titleLine,
} from '@tovira/ui';
import {
  OptionSelectorService,
  SelectorActionRole,
  SelectorMode,
  type SelectorOption,
} from '@tovira/ui/option-selector';
import { selectText } from '@tovira/ui/forms/select-text';
import { PtmChoiceFieldComponent } from '../ptm-choice-field.component';
import { nameOfCode } from '../ptm-timesheet-formats';
import { endDateOf } from '../../dated-time.component';
import { injectTimesheetSubmission } from '../../timesheet-submission';
import { EntryForm, controlNameOf, type EntryGroup } from './entry-form';
import { canEditNotes, editModeOf, getEditSettings, getFormTitle, type EntryViewModel } from './entry-rules';
import { injectLinkedGroups } from './linked-groups';

/**
 * Stands for no reason in the selector only; the form stores an empty string instead. It must
 * differ from every real reason code.
 */
const REMOVE_REASON_CODE = 'removeReasonCode';

/** Adds an entry to a day, changes or deletes one, or only shows it. */
@Component({
  selector: 'ptm-timesheet-detail-form',
  imports: [PlaForms, PlaSharedModule, PtmChoiceFieldComponent],
  providers: [EntryForm],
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
  private readonly dialogs = inject(DialogService);
  private readonly dates = inject(PlaDatePipe);
  private readonly ranges = inject(PlaTimeRangePipe);
  private readonly forms = inject(FormOpener);
  private readonly translation = inject(TranslationService);
  private readonly selectorService = inject(OptionSelectorService);
  private readonly destroyRef = inject(DestroyRef);
  /**
   * This injects services, so it has to run while the component is being constructed. It gets the
   * same EntryForm as the field below, because the component provides it.
   */
  protected readonly linkedGroups = injectLinkedGroups();
  protected readonly entry = inject(EntryForm);

  @Input({ required: true }) vm!: EntryViewModel;

  protected readonly notes = signal('');
  protected readonly submission = injectTimesheetSubmission('mobile.ptm.timesheets.changeFailed');
  /**
   * The view model is a plain input and no signal, so this must first be read after the inputs are
   * set, and the result is then kept. A new entry has nothing to delete.
   */
  protected readonly actions = computed(() =>
    this.vm.canEdit && !this.vm.isNew ? [deleteAction(() => this.deleteTimeEntry(this.vm))] : [],
  );
  /** A text field, because the decimal keyboard on phones has no minus for deductions. */
  protected readonly earnDedInputType = 'text';
  protected readonly getFormTitle = getFormTitle;
  protected readonly controlNameOf = controlNameOf;

  ngOnInit(): void {
    // The inputs are available from here on; the form has to be filled before the template reads
    // its values.
    this.entry.fill(this.vm);
    this.notes.set(this.vm.dayPart.notes ?? '');
  }

  protected get endDate(): string {
    const { startTime, endTime } = this.entry.values() as Record<string, string>;
    return endDateOf(this.vm.dayPart.date, startTime, endTime);
  }

  /**
   * The choice makes sense only if there are two kinds to choose from: the timesheet shows both,
   * and this user has edit settings for each.
   */
  protected canChooseKind(vm: EntryViewModel): boolean {
    const takes = (mode: PtmEntryKind) => getEditSettings(vm, mode, vm.timesheet);
    return vm.isNew && vm.timesheetView === 'BOTH' && takes('DETAIL') && takes('HOURLY');
  }

  /**
   * Asked separately from canEdit, since the notes may be open for writing although the rest of
   * the entry is locked.
   */
  protected mayWriteNotes(vm: EntryViewModel): boolean {
    return canEditNotes(vm, editModeOf(vm), vm.timesheet);
  }

  /**
   * The event comes from the element around the field, so the input is looked up inside it.
   * Selecting its text lets the next key replace the old value.
   */
  protected handleOnFocusEarnDed({ target }: Event): void {
    const field = (target as HTMLElement).querySelector('input');
    if (field) selectText(field);
  }

  protected getPayCodeLabel(vm: EntryViewModel): string {
    const { payCodeId, payCodeDescription } = vm.dayPart;
    // If the form finds no pay code, the label falls back to what is stored in the entry.
    const { id, description } = this.entry.payCode(vm) ?? { id: payCodeId, description: payCodeDescription };
    return nameOfCode(id ?? '', description);
  }

  protected getReasonCodeLabel({ reasonCodes }: EntryViewModel): string {
    const code = String(this.entry.values()['reasonCode']);
    // A code that is no longer in the list is shown as it is.
    return reasonCodes.find(({ reasonCode }) => reasonCode === code)?.description ?? code;
  }

  protected showPayCodeOptionSelector(event: Event, vm: EntryViewModel): void {
    event.stopPropagation();
    if (!vm.canEdit) return;
    const options = vm.paycodes.map(({ id, description }) => ({
      value: String(id),
      label: { value: nameOfCode(id, description) },
    }));
    this.showDialog('mobile.ptm.timesheets.payCode', options, String(this.entry.getCurrentPayCodeId()), value => {
      // The selector works with strings, so the id is looked up again to keep its own type.
      this.entry.set('payCodeId', vm.paycodes.find(({ id }) => String(id) === value)?.id);
      // Overtime belongs to the former pay code. Choosing the same code again never gets here, so
      // what was entered stays.
      this.entry.clearOvertime(vm);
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
    // An empty reason selects None. Choosing None again is then recognized as no change.
    const current = String(this.entry.values()['reasonCode'] || REMOVE_REASON_CODE);
    this.showDialog('mobile.ptm.timesheets.reasonCode', options, current, value =>
      this.entry.set('reasonCode', value === REMOVE_REASON_CODE ? '' : value),
    );
  }

  protected async showEmployeeGroupOptionSelector(
    event: Event,
    vm: EntryViewModel,
    controlName: string,
    group: EntryGroup,
  ) {
    event.stopPropagation();
    if (!vm.canEdit) return;
    // This has to finish before isRequired is asked below: it also records that a list is empty.
    // In a department without jobs, None would otherwise be missing when the selector is first
    // opened.
    const offered = await this.linkedGroups.optionsOf(vm, group);
    // The user may have closed the form meanwhile.
    if (this.destroyRef.destroyed) return;
    const options = offered.map(({ code, description }) => ({ value: code, label: { value: description } }));
    const none = this.linkedGroups.isRequired(group) ? [] : [{ value: '', label: { translationKey: 'pellora.None' } }];
    this.selectorService.show({
      ...this.choice([...none, ...options], this.entry.optionIn(group)?.code ?? '', code => {
        // The form takes the whole option, not just its code. None matches no offered option and
        // so gives null.
        this.entry.set(controlName, offered.find(option => option.code === code) ?? null);
        // This comes after the choice is set, since the check reads it from the form. It isn't
        // awaited, but isChecking is true from the start of the call.
        void this.linkedGroups.dropUnfitOptions(vm, group);
      }),
      title: { value: group.groupName },
    });
  }

  protected async showNotes(notes: string): Promise<void> {
    const load = () => import('./ptm-entry-notes.component').then(file => file.PtmEntryNotesComponent);
    const written = await this.forms.open(load, { notes, readOnly: !this.mayWriteNotes(this.vm) });
    // Anything but a string means that the notes were closed without a result.
    if (typeof written !== 'string' || written === notes) return;
    this.notes.set(written);
    // The notes are no control of the form, so it can't notice this change by itself.
    this.entry.controls.markAsDirty();
  }

  private async deleteTimeEntry({ isManager, timesheet, dayPart: { id, date } }: EntryViewModel): Promise<void> {
    const { empId, employeeName, days } = timesheet;
    const entries = days.find(day => day.date === date)?.entries ?? [];
    // The ids of the day's other entries, without those that have none: when e1 is deleted from
    // e1, e2 and an unsaved entry, this is [e2].
    const otherIds = entries.flatMap(entry => (entry.id && entry.id !== id ? entry.id : []));
    const about = titleLine(isManager ? employeeName : null, this.dates.transform(date, 'materialDate'));
    // An entry without an id isn't stored, so the question isn't even asked.
    if (id && (await this.dialogs.confirm({ header: 'mobile.form.deleteEntry', about, confirm: 'pellora.Delete' })))
      this.send(DeletePtmTimeEntry({ empId, date, id, otherIds }));
  }

  protected save(vm: EntryViewModel): void {
    if (this.entry.controls.invalid) return;
    const { id, date } = vm.dayPart;
    const common = { empId: vm.timesheet.empId, date, notes: this.notes() };
    const shown = vm.dayPart as PtmDayPart;
    // A locked entry sends its notes alone, and only if they may be written; values in the other
    // controls are ignored.
    if (!vm.canEdit) {
      if (id && this.mayWriteNotes(vm)) this.send(SavePtmEntryNotes({ ...common, id, shown }));
      return;
    }
    // Only the first required group without a choice is named. After the user fills it, the next
    // attempt names the next one.
    const missing = this.entry
      .groups()
      .find(group => this.linkedGroups.isRequired(group) && !this.entry.optionIn(group));
    if (!missing) {
      const entered = this.entry.entered(vm);
      // The entry as the user saw it goes along with the change. A new one has no earlier state to
      // pass.
      return this.send(SavePtmTimeEntry({ ...common, id, ...entered, shown: vm.isNew ? undefined : shown }));
    }
    const message = this.translation.instant('mobile.ptm.timesheets.chooseGroup', { name: missing.groupName });
    this.submission.refusal.set({ mode: 'error', messages: [message] });
  }

  private send(write: Action): void {
    const { startTime, endTime, duration } = this.entry.values() as Record<string, string>;
    // The range pipe gets full timestamps, such as 2020-03-02T17:00. An empty time stays empty
    // instead of becoming a date with nothing after the T.
    const [start, end] = [startTime, endTime].map(time => time && `${this.vm.dayPart.date}T${time}`);
    // Set before sending, so that a message about this write can name the entry. One without times
    // is described by its duration.
    this.submission.about = [this.getPayCodeLabel(this.vm), this.ranges.transform([start, end]) || duration];
    void this.submission.send(write, ChangePtmTimesheetSuccess, ChangePtmTimesheetFail);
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

  /** Choosing the selected option again changes nothing: `take` may clear what depends on the choice. */
  private choice(options: SelectorOption[], selected: string, take: (value: string) => void) {
    // In single selection the list has one element, so only the first is read.
    const handler = ([{ value }]: SelectorOption<string>[]) => {
      if (value === selected) return;
      take(value);
      // Setting a value from code doesn't make an Angular control dirty, so the change is marked
      // here for all selectors.
      this.entry.controls.markAsDirty();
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
