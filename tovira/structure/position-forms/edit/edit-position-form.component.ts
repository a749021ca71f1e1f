/*
 * Shows an existing position in the shared form and reports what the user changes. Each version
 * that arrives fills the controls and becomes the baseline for finding changes. A new date is
 * noted at once but reported only when the user has finished typing it, or on save at the latest.
 * The parent may respond with another version, which fills the form again while the chosen date is
 * kept.
 */
import { Component, input, output, type OnChanges, type OnInit, type SimpleChanges } from '@angular/core';
import { haveSameContents } from '@tovira/core/http/contents-of';
import { isoDay } from '@tovira/ui/formats/local-days';
import {
  PositionStatusCode,
  type EmployeeFteAssignment,
  type LocaleEntry,
  type PositionDetails,
  type PositionPayload,
  type ShowPopupPayload,
} from '../../core';
import { isChanged, numberOfFte, typedFte, type EmployeeChoice } from '../employees/assigned-employee';
import { PositionForm, type FormMode } from '../position-form';
import { PositionFormParts } from '../position-form-parts';

const { INACTIVE, PROPOSED } = PositionStatusCode;

export interface EditPositionSaveEvent {
  /** The version that the user has edited, as it was loaded. */
  shown: PositionDetails;
  /**
   * The id tells which position to change; the rest comes from the form.
   */
  positionsPayload: PositionPayload & { positionId: string };
  employee: EmployeeFteAssignment[];
  /**
   * The employees as they were loaded and as they are now, so that the user's changes can be
   * applied to a newer list.
   */
  employeeChoice: EmployeeChoice;
  isPositionDataChanged: boolean;
  isEmployeeDataChanged: boolean;
}

/**
 * Renames the server's fields to those of the form. A position without translations gives an empty
 * list.
 */
const constructTranslationObject = ({ translations }: PositionDetails): LocaleEntry[] =>
  (translations ?? []).map(texts => ({
    positionName: texts.title,
    notes: texts.description,
    alternativePositionNumber: texts.alternatePositionNumber,
    changeDetails: texts.reasonDescription,
    localeCode: texts.localeCode,
  }));

@Component({
  selector: 'bs-pa-edit-position-form',
  imports: [PositionFormParts],
  templateUrl: '../position-form.html',
  styleUrls: ['../../shared/page.css', '../position-form.css'],
})
export class EditPositionFormComponent extends PositionForm implements OnInit, OnChanges {
  /** A later value is another version of the same position, with which the user wants to continue. */
  readonly currentPositionData = input.required<PositionDetails>();
  readonly postEditPayloadEmitter = output<EditPositionSaveEvent>();
  readonly effectiveDateChangeEvent = output<ShowPopupPayload>();

  protected readonly mode: FormMode = 'Edit';
  protected readonly position = this.currentPositionData;
  /** The date that the user chose last. */
  private selectedDate?: string;
  /** Whether that date has yet to be reported. */
  private hasNewDate = false;

  /**
   * Angular calls this before ngOnInit, so the form is filled before the date is watched. Locales
   * that arrive after the user has begun to edit don't overwrite the entries.
   */
  ngOnChanges({ currentPositionData, listOfSupportedLocales }: SimpleChanges): void {
    // Once the locales are known, the form can show the texts in the user's language.
    if (currentPositionData || (listOfSupportedLocales && this.form.pristine)) this.updateControlValues();
  }

  override ngOnInit(): void {
    super.ngOnInit();
    this.controls.effectiveDate.valueChanges.subscribe(date => this.effectiveDateControlValueChanges(date));
  }

  protected offersStatus(status: PositionStatusCode): boolean {
    // The comparison of dates is evaluated first. For a date after today this offers proposed and
    // inactive; for today or earlier, everything except proposed.
    return status === INACTIVE || (status === PROPOSED) === this.controls.effectiveDate.value > isoDay();
  }

  protected disableEmployeeButton(): boolean {
    // An inactive position that still has employees keeps the button, so that they can be taken
    // off.
    const isClosed = this.controls.positionStatus.value === INACTIVE && !this.assignEmployees().length;
    return isClosed || this.hasEmployeeError();
  }

  protected override endDateEntry(event: FocusEvent): void {
    // Goes first, because isTypingDate is read right after it.
    super.endDateEntry(event);
    if (!this.isTypingDate) this.reportNewDate();
  }

  protected emitSave(): void {
    // A date that was typed but not yet reported must reach the parent before the save does. The
    // parent then holds the save until the question about that date is settled.
    this.reportNewDate();
    const choice = this.employeeChoice();
    this.postEditPayloadEmitter.emit({
      shown: this.position(),
      positionsPayload: { positionId: this.position().positionId, ...this.positionPayload() },
      employee: this.employeePayload(),
      employeeChoice: { shown: this.employeeDataOnLoad(), entered: this.assignEmployees() },
      isPositionDataChanged: this.checkForPositionDataChanges(),
      isEmployeeDataChanged: !!choice && isChanged(choice),
    });
  }

  private updateControlValues(): void {
    const position = this.position();
    const { jobOrgUnitId, jobCode } = position;
    const translation = position.translations?.find(({ localeCode }) => localeCode === this.tenantLocale());
    // The server may send these in another language.
    const texts = (this.localizationFlagEnabled() && translation) || position;
    // A date chosen by the user survives the switch to another version; otherwise the version's
    // own date is shown, or today if it has none.
    const effectiveDate = this.selectedDate ?? (position.effectiveDate || isoDay());
    // The baseline for checkForPositionDataChanges. A job that isn't in the list is represented by
    // its id and code alone.
    this.savedValues = {
      job: this.allJobsData()?.find(job => job.jobOrgUnitId === jobOrgUnitId) ?? { jobOrgUnitId, jobCode },
      positionName: texts.title || position.title || '',
      alternativePositionNumber: texts.alternatePositionNumber || position.alternatePositionNumber || '',
      fte: typedFte(position.fte ?? '', this.numbers),
      positionStatus: position.statusCode ?? '',
      notes: texts.description ?? '',
      effectiveDate,
      changeReason: position.reason ?? null,
      changeDetails: texts.reasonDescription ?? '',
    };
    this.isFutureDatedOptionEnabled.set(effectiveDate > isoDay());
    // Silent, so that filling the form isn't taken for a new date chosen by the user.
    this.form.setValue(this.savedValues, { emitEvent: false });
    // The over-staffing warning is updated by this control's events.
    this.controls.fte.updateValueAndValidity({ onlySelf: true });
    this.chosenStatus = undefined;
    // With a chosen date, the rest of the form has to follow that date and not the one of the
    // loaded version.
    if (this.selectedDate) this.followDate();
    this.positionTranslationObject = constructTranslationObject(position);
    this.positionLocaleFormFieldsData = [];
  }

  private effectiveDateControlValueChanges(date: string): void {
    // Compares with the last chosen date, not the loaded one. After going from 1 May to 1 June, a
    // return to 1 May is a new date again.
    const previousDate = this.selectedDate ?? this.position().effectiveDate;
    if (!date || this.controls.effectiveDate.invalid || date === previousDate) return;
    this.selectedDate = date;
    this.followDate();
    // Set before the report, which does nothing without it. While the user is typing, it stays set
    // until the field is left or the form is saved.
    this.hasNewDate = true;
    if (!this.isTypingDate) this.reportNewDate();
  }

  private reportNewDate(): void {
    // An invalid date keeps the flag, so the report is made up for once the date is valid.
    if (!this.hasNewDate || this.controls.effectiveDate.invalid) return;
    this.hasNewDate = false;
    this.effectiveDateChangeEvent.emit({
      ...this.texts(),
      fte: numberOfFte(this.controls.fte.value),
      effectiveDate: this.controls.effectiveDate.value,
      statusCode: this.controls.positionStatus.value,
    });
  }

  private checkForPositionDataChanges(): boolean {
    // FTE values are compared as numbers, so 0.5 and 0.50 don't count as a change.
    const comparable = (values: NonNullable<typeof this.savedValues>) => ({ ...values, fte: numberOfFte(values.fte) });
    return (
      !haveSameContents(comparable(this.form.getRawValue()), comparable(this.savedValues!)) ||
      !!this.selectedDate ||
      this.positionLocaleFormFieldsData.length > 0
    );
  }
}
