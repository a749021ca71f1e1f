/*
 * Offers the things a note can be linked to as one radio group: general notes, the employee's
 * goals and the employee's competencies. On opening, it selects the current link and dispatches
 * loads for the kinds the user may write; the lists then arrive from the store. The chosen value
 * goes back through the linkChosen callback when the form is submitted, and the page takes itself
 * off the stack. Dismissing the page pops it without the callback, so the note keeps its former
 * link.
 */
import { Component, Input, inject, type OnInit } from '@angular/core';
import { FormControl } from '@angular/forms';
import type { Loadable } from '@frame/state/loadable';
import type { IonNav } from '@ionic/angular/ion-nav';
import { Store } from '@ngrx/store';
import { PlaForms, PlaSharedModule } from '@tovira/ui';
import { defer, type Observable } from 'rxjs';
import { linkValueOf, type LinkValue } from '../common/link-value';
import { LoadCompetencies, LoadGoals } from '../store/talent.actions';
import { selectCompetencyList, selectGoalList } from '../store/talent.slice';
import { NoteType, type TalentItem } from '../talent-api';
import { NOTE_TYPE_KEYS } from './note-labels';

/**
 * Goals and competencies share this shape, so one template block can draw both sections, including
 * their loading state.
 */
type Items = Observable<Loadable<TalentItem[]>>;

/** The second page of the note's modal: what the note is linked to. */
@Component({
  selector: 'pla-note-link',
  imports: [PlaSharedModule, PlaForms],
  template: `
    <pla-form
      [title]="'mobile.talent.linkTo' | translate"
      [submitLabel]="'pellora.Done' | translate"
      (dismissed)="nav.pop()">
      <form (submit)="done($event)">
        <zuv-radio-group fullWidth [attr.aria-label]="'mobile.talent.linkTo' | translate" [formControl]="choice">
          @if (types.includes(NoteType.General)) {
            <zuv-radio-button [value]="NoteType.General">{{
              'mobile.talent.generalNotes' | translate
            }}</zuv-radio-button>
          }
          @for (section of sections; track section.type) {
            @if (types.includes(section.type) && (section.items$ | async); as list) {
              <h2>{{ NOTE_TYPE_KEYS[section.type] | translate }}</h2>
              @for (item of list.value; track trackById($index, item)) {
                <zuv-radio-button [value]="linkValueOf(section.type, item.id)">{{ item.title }}</zuv-radio-button>
              } @empty {
                <pla-infinite-list
                  emptyIcon=""
                  [spinnerWrapInCard]="false"
                  [lblEmptyToken]="section.none"
                  [state]="list"
                  (reload)="reload()" />
              }
            }
          }
        </zuv-radio-group>
      </form>
    </pla-form>
  `,
  styles: 'h2 { margin: 20px 0 var(--zuv_ref_spacing_04); font-size: 1rem; font-weight: 600; }',
})
export class NoteLinkPage implements OnInit {
  private readonly store = inject(Store);

  @Input({ required: true }) nav!: IonNav;
  @Input({ required: true }) employeeId!: string;
  /** The kinds of note that the user may write. */
  @Input({ required: true }) types!: readonly NoteType[];
  /**
   * Preselects a button, so it has to be in the form that linkValueOf gives for an item, or be the
   * bare general type.
   */
  @Input({ required: true }) link!: LinkValue;
  /**
   * Belongs to the form page, which stays on the stack below and updates its own state in it.
   */
  @Input({ required: true }) linkChosen!: (link: LinkValue) => void;

  /**
   * Inputs aren't set yet when fields are initialised. With defer, the employee id is read when
   * the template subscribes; without it, the selector would be made for an undefined employee.
   */
  readonly goals$: Items = defer(() => this.store.select(selectGoalList(this.employeeId)));
  readonly competencies$: Items = defer(() => this.store.select(selectCompetencyList(this.employeeId)));

  protected readonly NoteType = NoteType;
  protected readonly NOTE_TYPE_KEYS = NOTE_TYPE_KEYS;
  protected readonly linkValueOf = linkValueOf;
  /**
   * Starts empty because the link input isn't there yet; ngOnInit fills it in.
   */
  protected readonly choice = new FormControl('', { nonNullable: true });
  /**
   * Built once from the two observables above, which must be declared first. The template skips a
   * section whose type the user may not write, and shows the text of its none key if its list is
   * empty.
   */
  protected readonly sections = [
    { type: NoteType.Goal, items$: this.goals$, none: 'mobile.goals.noCurrentGoals' },
    { type: NoteType.Competency, items$: this.competencies$, none: 'mobile.competencies.noCurrentCompetencies' },
  ];

  ngOnInit(): void {
    this.choice.setValue(this.link);
    // Requests the lists on each opening, even if the store has them from an earlier one.
    this.reload();
  }

  /**
   * Ids need to be unique just within a section, as each section has its own loop.
   */
  trackById(_index: number, { id }: TalentItem): string {
    return id;
  }

  /**
   * Loads the same kinds that the template shows. General notes have no items, so there is nothing
   * to fetch for them.
   */
  protected reload(): void {
    const { employeeId, types } = this;
    if (types.includes(NoteType.Goal)) this.store.dispatch(LoadGoals({ employeeId }));
    if (types.includes(NoteType.Competency)) this.store.dispatch(LoadCompetencies({ employeeId }));
  }

  protected done(event: Event): void {
    // Keeps the browser from submitting the form itself, which would reload the app.
    event.preventDefault();
    // Without a new choice this is the link the page was opened with, which changes nothing in the
    // form.
    this.linkChosen(this.choice.value);
    void this.nav.pop();
  }
}
