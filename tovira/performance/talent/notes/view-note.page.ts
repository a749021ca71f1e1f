/*
 * Shows one note with its author, progress, visibility and the goal or competency it is linked to.
 * The note id from the page's parameters picks the note's entry in the store, which feeds both the
 * template and the lookup of the linked item. `load` asks only for the note; NoteEffects answers
 * its arrival by requesting the linked item, which then reaches `linkedItem$` through the store.
 */
import { Component, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { TranslationService } from '@frame/language';
import { PlaSharedModule, SanitizeHtmlPipe } from '@tovira/ui';
import { WITHOUT_PICTURES } from '@tovira/ui/formats/sanitize-html';
import { map, of, switchMap, type Observable } from 'rxjs';
import { CareerDevelopmentHeaderComponent } from '../common/career-development-header.component';
import { TalentPage, type TalentParams } from '../common/talent-page';
import { CompetencyListItemComponent } from '../competencies/competency-list-item.component';
import { GoalListItemComponent } from '../goals/goal-list-item.component';
import { LoadNoteDetail } from '../store/talent.actions';
import { AWAITED_DETAIL, selectCompetencyDetail, selectGoalDetail, selectNoteDetail } from '../store/talent.slice';
import { NoteType, getCreatedByName, isGoal, type Competency, type Goal, type Note } from '../talent-api';
import { visibilityKey } from './note-labels';

/**
 * The template tests progress against null, so 0 is still shown; a progress of 45 becomes 0.45,
 * which the percent style prints as 45%.
 */
@Component({
  selector: 'pla-view-note',
  imports: [
    PlaSharedModule,
    CareerDevelopmentHeaderComponent,
    CompetencyListItemComponent,
    GoalListItemComponent,
    SanitizeHtmlPipe,
  ],
  template: `
    <ion-header>
      <pla-career-development-header
        [employeeId]="employeeId()"
        [defaultUrl]="urlOf('notes')"
        [pageTitle]="'mobile.notes.note' | translate" />
    </ion-header>
    <ion-content>
      <pla-infinite-list [wrapInCard]="false" [state]="detail()" (refreshData)="reload()">
        @if (detail().value; as note) {
          @let percent = note.percentComplete ?? null;
          <div class="pla-surface pla-divided">
            <div class="pla-padded">
              @if (getWrittenBy(note); as writtenBy) {
                <p class="quiet">{{ writtenBy }}</p>
              }
              <div class="text" [innerHTML]="note.content | plaSanitizeHtml: WITHOUT_PICTURES"></div>
            </div>
            @if (percent !== null) {
              <pla-detail inline [label]="'pellora.Goalprogress' | translate">{{
                percent / 100 | plaNumber: '1.0-2' : { style: 'percent' }
              }}</pla-detail>
            }
            <pla-detail [label]="'mobile.notes.whoCanSeeThis' | translate">{{
              visibilityKey(note.visibility, !isMyself()) | translate
            }}</pla-detail>
          </div>
          @if (linkedItem$ | async; as item) {
            <pla-section-heading [label]="'mobile.notes.thisNoteIsLinkedTo' | translate" />
            <div class="pla-surface">
              @if (isGoal(item)) {
                <pla-goal-list-item [goal]="item" />
              } @else {
                <pla-competency-list-item [competency]="item" />
              }
            </div>
          }
        }
      </pla-infinite-list>
    </ion-content>
  `,
  styleUrl: '../common/talent.css',
})
export class ViewNotePage extends TalentPage {
  protected readonly WITHOUT_PICTURES = WITHOUT_PICTURES;

  private readonly translate = inject(TranslationService);
  private readonly detail$ = this.select(({ noteId }) => selectNoteDetail(noteId));

  /**
   * The signal needs a value before the stream first emits. The placeholder counts as loading and
   * has a null value, so the note block stays out of the template.
   */
  protected readonly detail = toSignal(this.detail$, { initialValue: AWAITED_DETAIL });
  protected readonly isGoal = isGoal;
  protected readonly visibilityKey = visibilityKey;

  readonly linkedItem$: Observable<Goal | Competency | null> = this.detail$.pipe(
    switchMap(({ value: note }) => {
      // Covers the time before the note has loaded as well as notes without a link; null keeps the
      // linked section hidden.
      if (!note?.parentId || note.type === NoteType.General) return of(null);
      // A type other than General and Goal is looked up as a competency.
      const select = note.type === NoteType.Goal ? selectGoalDetail : selectCompetencyDetail;
      // The employee comes from the note, since both detail selectors key their entries by
      // employee and item id. The value is null until the linked item has loaded.
      return this.store.select(select(note.employeeId, note.parentId)).pipe(map(({ value }) => value));
    }),
  );

  getWrittenBy({ createdBy }: Note): string | null {
    // A missing creator or a name of only spaces ends up falsy, and null leaves the author line
    // out.
    const author = createdBy && getCreatedByName(createdBy).trim();
    return author ? this.translate.instant('mobile.notes.noteWrittenBy', { author }) : null;
  }

  protected load({ employeeId, noteId }: TalentParams): void {
    this.store.dispatch(LoadNoteDetail({ employeeId, noteId }));
  }
}
