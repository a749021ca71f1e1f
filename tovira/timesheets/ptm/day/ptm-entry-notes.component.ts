/*
 * Copies the given notes into a form of its own and closes with the trimmed text, so nothing is
 * stored here: whoever opened it decides what to do with the result. The same layout serves for
 * reading, with the submit button hidden and the text area locked.
 */
import { Component, Input, type OnInit } from '@angular/core';
import { FormControl, FormGroup } from '@angular/forms';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';

/** Shows or changes the notes of an entry. Closes with the new notes, which the entry's form saves. */
@Component({
  selector: 'ptm-entry-notes',
  imports: [PlaForms, PlaSharedModule],
  template: `
    <pla-form
      [title]="'pellora.Notes' | translate"
      [submitLabel]="'pellora.Done' | translate"
      [hideSubmitButton]="readOnly">
      <form [formGroup]="form" (ngSubmit)="submission.close(form.getRawValue().notes.trim())">
        <pla-form-item>
          <zuv-label>{{ 'pellora.Notes' | translate }}</zuv-label>
          <zuv-textarea formControlName="notes" [readonly]="readOnly" />
        </pla-form-item>
      </form>
    </pla-form>
  `,
})
export class PtmEntryNotesComponent implements OnInit {
  @Input() notes = '';
  @Input() readOnly = false;

  protected readonly submission = new FormSubmission();
  protected readonly form = new FormGroup({ notes: new FormControl('', { nonNullable: true }) });

  ngOnInit(): void {
    // Angular sets the inputs after the constructor, so the control starts empty and can take the
    // notes here at the earliest.
    this.form.setValue({ notes: this.notes });
  }
}
