/*
 * Lists an employee's notes, lets the user filter them by type and offers a button to add one. The
 * store supplies the full list, and the filter is applied here, so changing it needs no new
 * request. The filters signal is the single source: the chips, the visible notes and the
 * preselection in the dialog are derived from it, and removing a chip or applying the dialog
 * writes to it. The types that the user may write decide whether the add button and the filter
 * action appear, the latter needing at least two.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import {
  AddButtonComponent,
  PlaSharedModule,
  SelectionModalService,
  SelectorActionRole,
  SelectorMode,
  type AppBarAction,
  type Chip,
} from '@tovira/ui';
import { switchMap } from 'rxjs';
import { CareerDevelopmentHeaderComponent } from '../common/career-development-header.component';
import { NoteRightsService } from '../common/note-rights.service';
import { TalentDialogsService } from '../common/talent-dialogs.service';
import { TalentPage, type TalentParams } from '../common/talent-page';
import { LoadNotes } from '../store/talent.actions';
import { AWAITED_LIST, selectNoteList } from '../store/talent.slice';
import type { NoteType } from '../talent-api';
import { NOTE_TYPE_KEYS } from './note-labels';
import { NoteListItemComponent } from './note-list-item.component';

/**
 * Chips and dialog options share this shape, so both show the same label, and the value of a
 * removed chip can be compared directly with the filters.
 */
const optionOf = (value: NoteType) => ({ value, label: { translationKey: NOTE_TYPE_KEYS[value] } });

@Component({
  selector: 'pla-notes-list',
  imports: [PlaSharedModule, CareerDevelopmentHeaderComponent, AddButtonComponent, NoteListItemComponent],
  template: `
    <ion-header>
      <pla-career-development-header
        [employeeId]="employeeId()"
        [defaultUrl]="overviewUrl()"
        [pageTitle]="'pellora.Notes' | translate"
        [actions]="types().length > 1 ? actions : null" />
    </ion-header>
    <ion-content>
      <pla-chip-bar [chips]="chips()" (chipRemoved)="handleChipRemoval($event)" (chipSelected)="showFilterDialog()" />
      <pla-infinite-list
        lines="full"
        emptyIcon="document-text-sharp"
        [lblEmptyToken]="chips().length ? 'mobile.search.noResultsMessage' : 'mobile.notes.noNotes'"
        [items]="notes()"
        [state]="list()"
        (refreshData)="reload()">
        @for (note of notes(); track note.id) {
          <pla-note-list-item [note]="note" />
        }
      </pla-infinite-list>
      @if (types().length) {
        <pla-add-button [label]="'mobile.common.addNote' | translate" (pressed)="addNote()" />
      }
    </ion-content>
  `,
})
export class NotesListPage extends TalentPage {
  private readonly rights = inject(NoteRightsService);
  private readonly dialogs = inject(TalentDialogsService);
  private readonly selection = inject(SelectionModalService);
  /** None means all. */
  private readonly filters = signal<readonly NoteType[]>([]);

  /**
   * Selected anew for the employee in the params; the initial value lets notes read a list before
   * the store answers.
   */
  protected readonly list = toSignal(
    this.select(({ employeeId }) => selectNoteList(employeeId)),
    { initialValue: AWAITED_LIST },
  );
  /**
   * For a new employee, switchMap drops the former one's rights. Until the first answer the array
   * is empty, which hides the add button and the filter action.
   */
  protected readonly types = toSignal(this.employeeId$.pipe(switchMap(id => this.rights.usableTypes(id))), {
    initialValue: [],
  });
  /**
   * With two goal notes and three general ones, a filter on goals leaves two, and an empty filter
   * leaves all five.
   */
  protected readonly notes = computed(() => {
    const filters = this.filters();
    return this.list().value.filter(({ type }) => !filters.length || filters.includes(type));
  });
  protected readonly actions: AppBarAction[] = [
    {
      icon: 'filter',
      description: { translationKey: 'mobile.filter.filters' },
      isPrimary: true,
      // An arrow function keeps this bound to the page when the app bar calls the handler.
      handler: () => this.showFilterDialog(),
    },
  ];

  readonly chips = computed(() => this.filters().map(optionOf));

  /**
   * Makes a new array, since a signal ignores a change made inside the old one. Removing the last
   * chip empties the filter and so shows the whole list again.
   */
  handleChipRemoval({ value }: Chip<NoteType>): void {
    this.filters.update(types => types.filter(type => type !== value));
  }

  /**
   * Opened from the app bar and from the chips. The options are the types the user may write, and
   * the present filters are ticked.
   */
  showFilterDialog(): void {
    void this.selection.show({
      mode: SelectorMode.MULTI_SELECT,
      title: { translationKey: 'mobile.filter.filters' },
      options: this.types().map(optionOf),
      selectedValues: this.filters(),
      actions: [
        { label: { translationKey: 'pellora.Cancel' }, role: SelectorActionRole.Cancel },
        {
          label: { translationKey: 'pellora.Apply' },
          isPrimary: true,
          // Replaces the former filters instead of adding to them, so applying with nothing ticked
          // shows all notes.
          handler: (types: NoteType[]) => this.filters.set(types),
        },
      ],
    });
  }

  addNote(): void {
    // Passes no link, as this list isn't about a particular goal or competency.
    void this.dialogs.createNote({ employeeId: this.employeeId() });
  }

  protected load({ employeeId }: TalentParams): void {
    // Asks for the notes of all types; the filter isn't part of the request.
    this.store.dispatch(LoadNotes({ employeeId }));
  }
}
