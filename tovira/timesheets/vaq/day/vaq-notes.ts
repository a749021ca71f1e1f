/*
 * Shows the notes of a day as rows, in a full list, and one at a time. The row component is the
 * shared piece: the list modal embeds it, and a click on a row opens the details modal. The rows
 * need the day's date and time zone only to put into words what a note belongs to, and the details
 * modal receives that text ready-made. Nothing here saves a note; the list modal can only answer
 * its opener that one should be added.
 */
import { Component, Input, inject, input } from '@angular/core';
import { FormOpener, FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import type { VaqTimesheetNoteItem } from '../core/day-notes';
import { injectEmployeeName } from '../core/employee-name';
import { VaqEntryTextsService } from '../core/vaq-entry-texts.service';

@Component({
  selector: 'vaq-note-details',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      hideSubmitButton
      [displayFormActions]="false"
      [title]="'vaq.ta.page.employee.timesheet.notes.note' | translate"
      [subtitle]="employeeName()">
      <div class="pla-surface pla-divided">
        <pla-detail [label]="'vaq.ta.page.employee.timesheet.notes.attachedTo' | translate">{{ notePart }}</pla-detail>
        <pla-detail
          class="text"
          [label]="texts.getNoteCreatorName(currentNote.note) + ', ' + (currentNote.note.createdTimestamp | plaDate)"
          >{{ currentNote.note.text }}</pla-detail
        >
      </div>
    </pla-form>
  `,
  styleUrl: '../core/modal-list.css',
  styles: '.text { white-space: pre-line; }',
})
export class VaqNoteDetailsModal {
  protected readonly texts = inject(VaqEntryTextsService);
  protected readonly employeeName = injectEmployeeName();

  /**
   * The text is rendered with white-space: pre-line, so line breaks in a note stay visible while
   * runs of spaces collapse.
   */
  @Input({ required: true }) currentNote!: VaqTimesheetNoteItem;
  /** The name of what the note belongs to. */
  @Input() notePart = '';
}

/** A row for each note, which opens it. */
@Component({
  selector: 'vaq-note-rows',
  imports: [PlaSharedModule],
  host: { class: 'pla-divided' },
  template: `
    @for (item of notes(); track $index) {
      <zuv-list-item (zuvListItemClicked)="viewNoteDetails(item)">
        <p class="zuv-line-primary">{{ texts.getNoteCreatorName(item.note) }}</p>
        <p class="zuv-line-tertiary">{{ getNotePart(item) }}</p>
        <p class="zuv-line-secondary">{{ item.note.text }}</p>
        <zuv-icon slot="right" name="menu-caret-right" flipRtl />
      </zuv-list-item>
    }
  `,
  styles: ':host { display: block; }',
})
export class VaqNoteRowsComponent {
  private readonly forms = inject(FormOpener);
  protected readonly texts = inject(VaqEntryTextsService);

  /**
   * Rows are tracked by index, so after a change of this list a row is reused for whatever note
   * now has its position. Keep no state of a single note in a row.
   */
  readonly notes = input.required<readonly VaqTimesheetNoteItem[]>();
  readonly date = input.required<string>();
  readonly timeZone = input.required<string>();

  protected getNotePart({ detail }: VaqTimesheetNoteItem): string {
    return this.texts.getNotePart(detail.part, this.date(), this.timeZone());
  }

  protected viewNoteDetails(currentNote: VaqTimesheetNoteItem): void {
    // The label is worked out here because the details modal has neither the date nor the time
    // zone. The promise is dropped on purpose: the details modal closes with no answer to act on.
    void this.forms.open(async () => VaqNoteDetailsModal, { currentNote, notePart: this.getNotePart(currentNote) });
  }
}

/** All notes of a day. Closes with "add" if the user wants to write another one. */
@Component({
  selector: 'vaq-notes-modal',
  imports: [PlaForms, PlaSharedModule, VaqNoteRowsComponent],
  template: `
    <pla-form
      hideSubmitButton
      [displayFormActions]="displayAddNote"
      [title]="'vaq.ta.page.employee.timesheet.column.notes' | translate"
      [subtitle]="[employeeName(), currentDayDate | plaDate: 'materialDate']">
      <vaq-note-rows class="pla-surface" [notes]="notes" [date]="currentDayDate" [timeZone]="timeZone" />
      @if (displayAddNote) {
        <zuv-button slot="actions" expand (zuvMenuTrigger)="addNote()">{{
          'vaq.ta.page.employee.timesheet.notes.addNote' | translate
        }}</zuv-button>
      }
    </pla-form>
  `,
  styleUrl: '../core/modal-list.css',
})
export class VaqNotesModalComponent {
  private readonly submission = new FormSubmission();
  protected readonly employeeName = injectEmployeeName();

  @Input({ required: true }) notes!: VaqTimesheetNoteItem[];
  @Input({ required: true }) timeZone!: string;
  @Input({ required: true }) currentDayDate!: string;
  /**
   * Controls both the form's action area and the button inside it, so an opener that leaves it out
   * gets a list for reading only.
   */
  @Input() displayAddNote = false;

  /** Closes, because this list wouldn't show the new note. */
  protected addNote(): void {
    // The opener receives this word as its answer. It has to wait for it and open the form for a
    // new note itself.
    void this.submission.close('add');
  }
}

/** Another name of the modal. @public */
export { VaqNotesModalComponent as VaqAllNotesModal };
