/*
 * Narrows an employee's whole note list, held in the store, to the notes whose link value equals
 * the `link` input. The template shows the narrowed items but takes its loading state from the
 * full list, and a reload dispatches LoadNotes for the whole employee.
 */
import { Component, computed, inject, input, output } from '@angular/core';
import { Store } from '@ngrx/store';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { linkValueOf, type LinkValue } from '../common/link-value';
import { LoadNotes } from '../store/talent.actions';
import { selectNoteList } from '../store/talent.slice';
import { NoteListItemComponent } from './note-list-item.component';

/** The notes on one goal or competency. The page loads the employee's notes. */
@Component({
  selector: 'pla-notes-section',
  imports: [PlaSharedModule, NoteListItemComponent],
  template: `
    <pla-section-heading [label]="'pellora.Notes' | translate" [actions]="actions" />
    <pla-infinite-list
      lines="full"
      messageWrapInCard
      lblEmptyToken="mobile.notes.noNotes"
      [items]="notes()"
      [state]="list()"
      (reload)="reload()">
      @for (note of notes(); track note.id) {
        <pla-note-list-item [note]="note" [showType]="false" />
      }
    </pla-infinite-list>
  `,
})
export class NotesSectionComponent {
  private readonly store = inject(Store);

  readonly employeeId = input.required<string>();
  readonly link = input.required<LinkValue>();
  readonly addNote = output();

  protected readonly actions: AppBarAction[] = [
    { label: { translationKey: 'mobile.common.addNote' }, isPrimary: true, handler: () => this.addNote.emit() },
  ];
  /**
   * The selector is built inside the function because a required input can't be read while fields
   * are being initialized. The signal then also follows a change of employee.
   */
  protected readonly list = this.store.selectSignal(state => selectNoteList(this.employeeId())(state));
  /**
   * A null parentId becomes undefined before the link value is computed.
   */
  protected readonly notes = computed(() =>
    this.list().value.filter(({ type, parentId }) => linkValueOf(type, parentId ?? undefined) === this.link()),
  );

  protected reload(): void {
    this.store.dispatch(LoadNotes({ employeeId: this.employeeId() }));
  }
}
