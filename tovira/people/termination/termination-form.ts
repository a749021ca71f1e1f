/*
 * Turns a stored termination into form controls and the controls back into a change for the
 * gateway. The constructor fills the controls from the record and then subscribes to the rules
 * that link them, so later edits run the rules and the first filling doesn't. The offered types
 * and reasons are read through a function at each use, so they may arrive after the form exists.
 * The date rules are set from outside and can be replaced later. Reading the change also covers
 * disabled controls.
 */
import { FormBuilder, Validators, type FormControl } from '@angular/forms';
import { minDate } from '@tovira/ui';
import { following } from '@tovira/ui/forms/following';
import { orAsStored } from '@tovira/ui/forms/validators';
import {
  datesFromBeForPresentation,
  utcDayOf,
  type Termination,
  type TerminationChange,
  type TerminationTypes,
} from './termination-api';

const NOTES_LENGTH = 4000;

/** The controls of a termination and the rules between them. Its dates are calendar days. */
export class TerminationForm {
  readonly group;
  readonly fields;
  /**
   * Repeats the last choice passed to updateDateValidators, and is true until that is called.
   */
  paidThroughDateRequired = true;

  constructor(
    private readonly termination: Termination,
    private readonly terminationTypes: () => TerminationTypes | undefined,
  ) {
    this.group = new FormBuilder().nonNullable.group({
      terminationDate: utcDayOf(termination.terminationDate),
      lastDayWorked: utcDayOf(termination.lastDayWorked),
      paidThroughDate: utcDayOf(termination.paidThroughDate),
      terminationReasonCode: [termination.terminationReasonCode, Validators.required],
      /** Shown to the user, so it holds the type's description. */
      terminationTypeCode: termination.typeDescription ?? '',
      issueRoeReason: termination.issueRoeReason,
      roeIssueReason: termination.roeIssueReason,
      deactivateAutopay: termination.deactivateAutopay,
      eligibleForSeverance: termination.eligibleForSeverance,
      isDirectDepositInactive: termination.isDirectDepositInactive,
      isCobraQualifyingEvent: termination.isCobraQualifyingEvent,
      cobraReason: termination.cobraReason,
      cobraDate: utcDayOf(termination.cobraDate),
      notes: [termination.notes, orAsStored(Validators.maxLength(NOTES_LENGTH), termination.notes)],
    });
    const fields = (this.fields = this.group.controls);
    const { terminationDate, lastDayWorked, paidThroughDate } = fields;
    const storedDate = terminationDate.value;
    // The callback gives null while the termination date equals the one the form opened with. If
    // 10 March was stored, choosing 12 March gives 12 March, and going back to 10 March gives null
    // again.
    for (const control of [lastDayWorked, paidThroughDate])
      following(control, () => (terminationDate.value === storedDate ? null : terminationDate.value));
    // Subscribed after the controls are filled, so the stored type description stays until the
    // reason changes.
    fields.terminationReasonCode.valueChanges.subscribe(code => this.handleTerminationReasonChange(code));
    countsWhile(fields.issueRoeReason, fields.roeIssueReason);
    countsWhile(fields.isCobraQualifyingEvent, fields.cobraReason, fields.cobraDate);
  }

  /**
   * Can be called again with another minimum, because setValidators replaces the earlier rules.
   * That is also why the required rule is passed again together with the minimum.
   */
  updateDateValidators(minimum: string | undefined, isPaidThroughOptional: boolean): void {
    const { terminationDate, lastDayWorked, paidThroughDate, cobraDate } = this.fields;
    this.paidThroughDateRequired = !isPaidThroughOptional;
    for (const control of [terminationDate, lastDayWorked, paidThroughDate, cobraDate]) {
      const isRequired = control === terminationDate || (control === paidThroughDate && this.paidThroughDateRequired);
      control.setValidators(isRequired ? [Validators.required, minDate(minimum)] : minDate(minimum));
      // New validators don't run by themselves. The validity is updated here without telling the
      // subscribers of the value, as no value has changed.
      control.updateValueAndValidity({ emitEvent: false });
    }
  }

  change(): TerminationChange {
    // Unlike group.value, this includes disabled controls, so an unchecked box sends its emptied
    // reason and date.
    const value = this.group.getRawValue();
    const reason = this.reasonOf(value.terminationReasonCode);
    return {
      ...value,
      // A reason that is no longer offered keeps its type.
      terminationTypeCode: reason?.terminationReasonType ?? this.termination.terminationTypeCode,
      terminationDate: datesFromBeForPresentation(value.terminationDate)!,
      lastDayWorked: datesFromBeForPresentation(value.lastDayWorked),
      paidThroughDate: datesFromBeForPresentation(value.paidThroughDate),
      cobraDate: datesFromBeForPresentation(value.cobraDate),
    };
  }

  /**
   * A code that isn't in the list leaves the shown type alone. A known reason whose type isn't
   * found empties it.
   */
  private handleTerminationReasonChange(code: string): void {
    const reason = this.reasonOf(code);
    if (!reason) return;
    const type = this.terminationTypes()?.terminationTypes.find(type => type.code === reason.terminationReasonType);
    this.fields.terminationTypeCode.setValue(type?.description ?? '');
  }

  private reasonOf(code: string) {
    return this.terminationTypes()?.terminationReasons.find(reason => reason.code === code);
  }
}

/** While the box is checked the reason is required; unchecking it empties the reason and the date. */
function countsWhile(box: FormControl<boolean>, reason: FormControl<string>, date?: FormControl<string | null>): void {
  // Disabled controls aren't validated, so this rule can stay in place and counts only while the
  // box is checked.
  reason.addValidators(Validators.required);
  const follow = () => {
    for (const control of [reason, date]) control?.[box.value ? 'enable' : 'disable']();
    if (box.value) return;
    reason.setValue('');
    date?.setValue(null);
  };
  box.valueChanges.subscribe(follow);
  // valueChanges doesn't report the initial value, so the rule is applied once by hand. A record
  // stored with an unchecked box thus loses its reason at once.
  follow();
}
