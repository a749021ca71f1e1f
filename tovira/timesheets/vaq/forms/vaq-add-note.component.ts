/*
 * Takes a note and attaches it to whichever item the user picks from a select. ngOnInit turns
 * noteItems into the choices, each with its position in the array as value, and addNote goes back
 * from that position to the item. Which id the item carries decides which of three requests is
 * sent through the inherited submission, together with the action for success and the one for
 * failure. The array must keep its order while the form is open, or the note would go to another
 * item.
 */
import { Component, Input, inject, type OnInit } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import {
  VAQ_NOTE_LENGTH,
  vaqApiAddTimesheetDayNote,
  vaqApiAddTimesheetDayNoteFailure,
  vaqApiAddTimesheetDayNoteSuccess,
  vaqApiAddTimesheetEditNote,
  vaqApiAddTimesheetEditNoteFailure,
  vaqApiAddTimesheetEditNoteSuccess,
  vaqApiAddTimesheetPunchNote,
  vaqApiAddTimesheetPunchNoteFailure,
  vaqApiAddTimesheetPunchNoteSuccess,
} from '@tovira/time/vaq';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { DAY_PART, type VaqTimesheetNoteTarget } from '../core/day-notes';
import { VaqEntryTextsService, type DurationOption } from '../core/vaq-entry-texts.service';
import { singleChoice } from './single-choice';
import { textControl } from './text-control';
import { TimesheetForm } from './timesheet-form';

/** Adds a note to the day, to one of its entries or to one of its punches. */
@Component({
  selector: 'vaq-add-note',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'vaq.ta.page.employee.timesheet.notes.addNote' | translate"
      [employeeId]="employeeId()"
      [submission]="submission"
      [submitLabel]="'vaq.ta.controls.form.action.done' | translate">
      <form [formGroup]="form" (ngSubmit)="addNote()">
        <pla-form-item>
          <pla-select
            formControlName="target"
            [label]="'vaq.ta.page.employee.timesheet.notes.attachedTo' | translate"
            [config]="targets" />
        </pla-form-item>
        <pla-form-item>
          <zuv-label>{{ 'vaq.ta.page.employee.timesheet.notes.note' | translate }}</zuv-label>
          <zuv-textarea formControlName="text" required />
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class VaqAddNoteComponent extends TimesheetForm implements OnInit {
  private readonly texts = inject(VaqEntryTextsService);

  @Input({ required: true }) noteItems!: VaqTimesheetNoteTarget[];
  @Input({ required: true }) timeZone!: string;
  @Input() isManager = false;
  @Input() durationTimeFormatDisplayOption?: DurationOption;

  /** The target is an index of `noteItems`. */
  readonly form = new FormGroup({
    target: new FormControl('0', { nonNullable: true }),
    text: textControl(VAQ_NOTE_LENGTH),
  });
  protected targets = singleChoice([]);

  ngOnInit(): void {
    // Built here and not in the field, because the inputs are not set during construction. It
    // happens once, so later changes to noteItems don't reach the select.
    this.targets = singleChoice(
      this.noteItems.map((item, index) => {
        // An item with neither id stands for the day itself, which has its own part.
        const part = item.timesheetEditUuid || item.punchUuid ? item : DAY_PART;
        return {
          value: String(index),
          label: {
            value: this.texts.getNotePart(part, item.date, this.timeZone, this.durationTimeFormatDisplayOption),
          },
        };
      }),
    );
  }

  addNote(): void {
    // ngSubmit fires for an invalid form too, so blank or too long text ends here.
    if (!this.form.valid) return;
    const { isManager, timesheet } = this;
    // The target starts as '0', the first item, so noteItems needs at least one.
    const { date, timesheetEditUuid, punchUuid } = this.noteItems[Number(this.form.controls.target.value)];
    // Trimmed only after validation, which counted the outer spaces as well, so the text sent
    // can't be over the limit.
    const note = { date, text: this.form.controls.text.value.trim() };
    // The id of an entry comes first: an item with both ids gets its note on the entry.
    if (timesheetEditUuid)
      void this.submission.send(
        vaqApiAddTimesheetEditNote({ addEditNote: { ...note, timesheetEditUuid }, isManager, timesheet }),
        vaqApiAddTimesheetEditNoteSuccess,
        vaqApiAddTimesheetEditNoteFailure,
      );
    else if (punchUuid)
      void this.submission.send(
        vaqApiAddTimesheetPunchNote({ addPunchNote: { ...note, punchUuid }, isManager, timesheet }),
        vaqApiAddTimesheetPunchNoteSuccess,
        vaqApiAddTimesheetPunchNoteFailure,
      );
    else
      void this.submission.send(
        vaqApiAddTimesheetDayNote({ addDayNote: note, isManager, timesheet }),
        vaqApiAddTimesheetDayNoteSuccess,
        vaqApiAddTimesheetDayNoteFailure,
      );
  }
}

/** Another name of the modal. @public */
export { VaqAddNoteComponent as VaqAddNoteModal };
