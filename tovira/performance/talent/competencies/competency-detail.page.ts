/*
 * Shows one competency with its shortened description and, if the user has the right, the notes
 * section. The base class supplies the route's parameters and calls `load`, which dispatches to
 * the store; the page reads the detail back from there. That one detail feeds the list state, the
 * displayed competency and the link handed to the form for a new note.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PlaSharedModule, SanitizeHtmlPipe } from '@tovira/ui';
import { WITHOUT_PICTURES } from '@tovira/ui/formats/sanitize-html';
import { map, switchMap } from 'rxjs';
import { CareerDevelopmentHeaderComponent } from '../common/career-development-header.component';
import { NoteRightsService } from '../common/note-rights.service';
import { linkValueOf } from '../common/link-value';
import { TalentDialogsService } from '../common/talent-dialogs.service';
import { TalentPage, type TalentParams } from '../common/talent-page';
import { NotesSectionComponent } from '../notes/notes-section.component';
import { LoadCompetencyDetail, LoadNotes } from '../store/talent.actions';
import { AWAITED_DETAIL, selectCompetencyDetail } from '../store/talent.slice';
import { NoteType, type Competency } from '../talent-api';

@Component({
  selector: 'pla-competency-detail',
  imports: [PlaSharedModule, CareerDevelopmentHeaderComponent, NotesSectionComponent, SanitizeHtmlPipe],
  template: `
    <ion-header>
      <pla-career-development-header
        [employeeId]="employeeId()"
        [defaultUrl]="urlOf('competencies')"
        [pageTitle]="'pellora.Competency' | translate" />
    </ion-header>
    <ion-content>
      <pla-infinite-list [wrapInCard]="false" [state]="detail()" (refreshData)="reload()">
        @if (competency$ | async; as competency) {
          <div class="pla-surface pla-padded">
            <h2>{{ competency.title }}</h2>
            @if (competency.description) {
              <div
                class="text"
                [plaTruncateLines]="5"
                [innerHTML]="competency.description | plaSanitizeHtml: WITHOUT_PICTURES"
                (hasTruncated)="displayMoreBtn($event)"></div>
              @if (shouldShowMore()) {
                <zuv-button emphasis="low" isOutdented (zuvMenuTrigger)="viewMore(competency)">{{
                  'pellora.more' | translate
                }}</zuv-button>
              }
            }
          </div>
          @if (canViewCompetencyNote$ | async) {
            <pla-notes-section
              [employeeId]="employeeId()"
              [link]="link()"
              (addNote)="presentCreateCompetencyNoteModal({ translationKey: 'mobile.notes.newNote' })" />
          }
        }
      </pla-infinite-list>
    </ion-content>
  `,
  styleUrl: '../common/talent.css',
})
export class CompetencyDetailPage extends TalentPage {
  private readonly rights = inject(NoteRightsService);
  private readonly dialogs = inject(TalentDialogsService);
  /**
   * Subscribed to by the signal and again by `competency$`. That costs a second selection but no
   * second request, since only `load` dispatches.
   */
  private readonly detail$ = this.select(({ employeeId, competencyId }) =>
    selectCompetencyDetail(employeeId, competencyId),
  );

  protected readonly WITHOUT_PICTURES = WITHOUT_PICTURES;
  protected readonly detail = toSignal(this.detail$, { initialValue: AWAITED_DETAIL });
  /**
   * An id of '7' gives the type, a bar and '7'. Without a loaded detail the value is the type
   * alone, so the template has to hold the notes back until the competency is there.
   */
  protected readonly link = computed(() => linkValueOf(NoteType.Competency, this.detail().value?.id));

  readonly competency$ = this.detail$.pipe(map(({ value }) => value));
  /**
   * `employeeId$` leaves out repeats, so coming back to the page for the same employee does not
   * ask for the right again.
   */
  readonly canViewCompetencyNote$ = this.employeeId$.pipe(switchMap(id => this.rights.canUse(id, NoteType.Competency)));
  /**
   * Stays false until the template's truncation reports that text was cut, so a short description
   * gets no button.
   */
  readonly shouldShowMore = signal(false);

  displayMoreBtn(hasTruncated: boolean): void {
    this.shouldShowMore.set(hasTruncated);
  }

  viewMore(competency: Competency): void {
    void this.dialogs.showDescription(competency);
  }

  presentCreateCompetencyNoteModal({ translationKey }: { translationKey: string }): void {
    void this.dialogs.createNote({ employeeId: this.employeeId(), link: this.link(), translationKey });
  }

  /**
   * Notes are asked for by employee alone; the link that names this competency goes to the notes
   * section instead. Both actions are dispatched on each entry and each refresh.
   */
  protected load({ employeeId, competencyId }: TalentParams): void {
    this.store.dispatch(LoadCompetencyDetail({ employeeId, competencyId }));
    this.store.dispatch(LoadNotes({ employeeId }));
  }
}
