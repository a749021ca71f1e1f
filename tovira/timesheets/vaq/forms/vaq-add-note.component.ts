import { Component, Input, inject, type OnInit } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import * as Vaq from '@tovira/time';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { DAY_PART, type VaqTimesheetNoteTarget } from '../core/day-notes';
import { VaqEntryTextsService, type DurationOption } from '../core/vaq-entry-texts.service';
import { singleChoice } from './single-choice';
import { textControl } from './text-control';

/** Writes a note on the day, on one of its entries or on one of its punches. */
@Component({
  selector: 'vaq-add-note',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'vaq.ta.page.employee.timesheet.notes.addNote' | translate"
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
export class VaqAddNoteComponent implements OnInit {
  private readonly texts = inject(VaqEntryTextsService);
  private readonly send = Vaq.injectSendForm();

  @Input({ required: true }) noteItems!: VaqTimesheetNoteTarget[];
  @Input({ required: true }) timeZone!: string;
  @Input() isManager = false;
  @Input() durationTimeFormatDisplayOption?: DurationOption;

  /** The target is a position in `noteItems`. */
  readonly form = new FormGroup({
    target: new FormControl('0', { nonNullable: true }),
    text: textControl(Vaq.VAQ_NOTE_LENGTH),
  });
  protected targets = singleChoice([]);

  ngOnInit(): void {
    this.targets = singleChoice(
      this.noteItems.map((item, index) => {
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
    if (this.form.valid) this.send(this.actionFor(this.noteItems[Number(this.form.controls.target.value)]));
  }

  private actionFor({ date, timesheetEditUuid, punchUuid }: VaqTimesheetNoteTarget) {
    const { isManager } = this;
    const note = { date, text: this.form.controls.text.value.trim() };
    if (timesheetEditUuid)
      return Vaq.vaqApiAddTimesheetEditNote({ addEditNote: { ...note, timesheetEditUuid }, isManager });
    if (punchUuid) return Vaq.vaqApiAddTimesheetPunchNote({ addPunchNote: { ...note, punchUuid }, isManager });
    return Vaq.vaqApiAddTimesheetDayNote({ addDayNote: note, isManager });
  }
}

export { VaqAddNoteComponent as VaqAddNoteModal };
