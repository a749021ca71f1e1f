/*
 * Shows one goal with its progress, and lets a user with the right add notes or update that
 * progress. `load` asks for the goal and the employee's notes, and the goal comes back from the
 * store as a signal from which the link, the right to update and the app bar's actions are
 * derived. Progress updates and plain notes open the same form with the same link and differ only
 * in the title key.
 */
import { Component, computed, inject } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { PlaCharts, PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { switchMap } from 'rxjs';
import { CareerDevelopmentHeaderComponent } from '../common/career-development-header.component';
import { NoteRightsService } from '../common/note-rights.service';
import { linkValueOf } from '../common/link-value';
import { TalentDialogsService } from '../common/talent-dialogs.service';
import { TalentPage, type TalentParams } from '../common/talent-page';
import { NotesSectionComponent } from '../notes/notes-section.component';
import { LoadGoalDetail, LoadNotes } from '../store/talent.actions';
import { AWAITED_DETAIL, selectGoalDetail } from '../store/talent.slice';
import { NoteType, type Goal } from '../talent-api';

/**
 * An updatable goal without a percentage shows a clickable ring at 0. For other goals the check is
 * against null, so 0 percent still draws a ring and only a missing value draws none.
 */
@Component({
  selector: 'pla-employee-goal-detail',
  imports: [PlaSharedModule, PlaCharts, CareerDevelopmentHeaderComponent, NotesSectionComponent],
  template: `
    <ion-header>
      <pla-career-development-header
        [employeeId]="employeeId()"
        [defaultUrl]="urlOf('goals')"
        [pageTitle]="'pellora.Goal' | translate"
        [actions]="headerActions()" />
    </ion-header>
    <ion-content>
      <pla-infinite-list [wrapInCard]="false" [state]="detail()" (refreshData)="reload()">
        @if (detail().value; as goal) {
          <div class="pla-surface pla-padded centered">
            <h2>{{ goal.title }}</h2>
            @if (canUpdateProgress()) {
              <button
                class="ring"
                type="button"
                (click)="presentCreateGoalNoteModal({ translationKey: 'pellora.addUpdateAndEditProgress' })">
                <pla-charts-progress-ring
                  active
                  [label]="'pellora.Complete' | translate"
                  [value]="goal.percentComplete ?? 0" />
                <span class="pla-sr-only">{{ 'pellora.addUpdateAndEditProgress' | translate }}</span>
              </button>
            } @else if ((goal.percentComplete ?? null) !== null) {
              <pla-charts-progress-ring [label]="'pellora.Complete' | translate" [value]="goal.percentComplete" />
            }
            <div class="pla-buttons">
              @if (canUpdateProgress()) {
                <zuv-button
                  (zuvMenuTrigger)="presentCreateGoalNoteModal({ translationKey: 'mobile.goals.updateProgress' })">
                  {{ 'mobile.goals.updateProgress' | translate }}
                </zuv-button>
              }
              <zuv-button emphasis="low" (zuvMenuTrigger)="viewDescriptionModal(goal)">{{
                'pellora.more' | translate
              }}</zuv-button>
            </div>
          </div>
          @if (canCreateGoalNote()) {
            <pla-notes-section
              [employeeId]="employeeId()"
              [link]="link()"
              (addNote)="presentCreateGoalNoteModal({ translationKey: 'mobile.notes.newNote' })" />
          }
        }
      </pla-infinite-list>
    </ion-content>
  `,
  styleUrl: '../common/talent.css',
})
export class EmployeeGoalDetailPage extends TalentPage {
  private readonly rights = inject(NoteRightsService);
  private readonly dialogs = inject(TalentDialogsService);

  readonly canCreateGoalNote$ = this.employeeId$.pipe(switchMap(id => this.rights.canUse(id, NoteType.Goal)));

  protected readonly detail = toSignal(
    this.select(({ employeeId, goalId }) => selectGoalDetail(employeeId, goalId)),
    { initialValue: AWAITED_DETAIL },
  );
  /**
   * Undefined until the flag has answered, which the template treats like a missing right.
   */
  protected readonly canCreateGoalNote = toSignal(this.canCreateGoalNote$);
  /**
   * Needs both the user's right to goal notes and the goal's own permission, so it is falsy while
   * either is still awaited.
   */
  protected readonly canUpdateProgress = computed(
    () => this.canCreateGoalNote() && this.detail().value?.canUpdateProgress,
  );
  /**
   * A goal id of '7' gives the goal type, a bar and '7'; as long as no goal is loaded, it is the
   * type alone.
   */
  protected readonly link = computed(() => linkValueOf(NoteType.Goal, this.detail().value?.id));
  /**
   * Rebuilt when the goal or a right changes. With both rights there are three actions, with the
   * note right alone two, and with neither only the description.
   */
  protected readonly headerActions = computed((): AppBarAction[] => {
    const goal = this.detail().value;
    if (!goal) return [];
    const noteAction = (label: string, translationKey: string) => ({
      label: { translationKey: label },
      // The employee and the link are read when the action is chosen, not when it is built.
      handler: () => this.presentCreateGoalNoteModal({ translationKey }),
    });
    return [
      ...(this.canUpdateProgress() ? [noteAction('mobile.goals.updateProgress', 'mobile.goals.updateProgress')] : []),
      ...(this.canCreateGoalNote() ? [noteAction('mobile.common.addNote', 'mobile.notes.newNote')] : []),
      { label: { translationKey: 'mobile.talent.description' }, handler: () => this.viewDescriptionModal(goal) },
    ];
  });

  presentCreateGoalNoteModal({ translationKey }: { translationKey: string }): void {
    void this.dialogs.createNote({ employeeId: this.employeeId(), link: this.link(), translationKey });
  }

  viewDescriptionModal(goal: Goal): void {
    void this.dialogs.showDescription(goal);
  }

  /**
   * The base class publishes the parameters before it calls this, so the selection already points
   * at the right goal when the actions are dispatched.
   */
  protected load({ employeeId, goalId }: TalentParams): void {
    this.store.dispatch(LoadGoalDetail({ employeeId, goalId }));
    this.store.dispatch(LoadNotes({ employeeId }));
  }
}
