/*
 * Turns talent requests into service calls, and their results into success or failure actions.
 * TalentEffects does this for the reads, with one effect for each kind of load. NoteEffects
 * requests the linked goal or competency once a note has arrived, and saves new notes, after which
 * it requests the data that the note may have changed. Those follow-up requests are ordinary load
 * actions, so they run through TalentEffects and reach the store like a page's own.
 */
import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { filter, groupBy, map, mergeMap, pipe, switchMap, take, type Observable, type OperatorFunction } from 'rxjs';
import { NoteType } from '../talent-api';
import * as Talent from './talent.actions';
import { TalentService } from './talent.service';
import { selectNoteById } from './talent.slice';

/** Cancels only an earlier load of the same thing: any other would stay in the loading state. */
const latestOfEach = <Load>(run: (load: Load) => Observable<Action>): OperatorFunction<Load, Action> =>
  pipe(
    groupBy(load => JSON.stringify(load)),
    mergeMap(loads => loads.pipe(switchMap(run))),
  );

@Injectable()
export class TalentEffects {
  private readonly talent = inject(TalentService);
  /**
   * Loads are grouped by their JSON text: LoadGoals for employees 7 and 8 form two groups and run
   * side by side, while a second one for 7 cancels the first if it is still running.
   */
  private readonly loadOn = injectLoadOn(latestOfEach);

  /**
   * The payload is spread into both outcomes, so the reducer finds the entry that LoadGoals marked
   * as loading. The effects below that have a payload do the same.
   */
  readonly loadGoals$ = this.loadOn(
    Talent.LoadGoals,
    ({ payload }) => this.talent.getGoals(payload.employeeId),
    (goals, { payload }) => Talent.LoadGoalsSuccess({ ...payload, goals }),
    (error, { payload }) => Talent.LoadGoalsFail({ ...payload, error }),
  );

  readonly loadGoalDetail$ = this.loadOn(
    Talent.LoadGoalDetail,
    ({ payload }) => this.talent.getGoal(payload.employeeId, payload.goalId),
    (goal, { payload }) => Talent.LoadGoalDetailSuccess({ ...payload, goal }),
    (error, { payload }) => Talent.LoadGoalDetailFail({ ...payload, error }),
  );

  /**
   * With no payload, these requests all fall into one group, and a newer one replaces one still
   * running.
   */
  readonly loadTeamGoals$ = this.loadOn(
    Talent.LoadTeamGoals,
    () => this.talent.getTeamGoals(),
    teamGoals => Talent.LoadTeamGoalsSuccess({ teamGoals }),
    error => Talent.LoadTeamGoalsFail({ error }),
  );

  readonly loadTeamGoalDetail$ = this.loadOn(
    Talent.LoadTeamGoalDetail,
    ({ payload }) => this.talent.getTeamGoal(payload.goalId),
    (teamGoal, { payload }) => Talent.LoadTeamGoalDetailSuccess({ ...payload, teamGoal }),
    (error, { payload }) => Talent.LoadTeamGoalDetailFail({ ...payload, error }),
  );

  readonly loadCompetencies$ = this.loadOn(
    Talent.LoadCompetencies,
    ({ payload }) => this.talent.getCompetencies(payload.employeeId),
    (competencies, { payload }) => Talent.LoadCompetenciesSuccess({ ...payload, competencies }),
    (error, { payload }) => Talent.LoadCompetenciesFail({ ...payload, error }),
  );

  readonly loadCompetencyDetail$ = this.loadOn(
    Talent.LoadCompetencyDetail,
    ({ payload }) => this.talent.getCompetency(payload.employeeId, payload.competencyId),
    (competency, { payload }) => Talent.LoadCompetencyDetailSuccess({ ...payload, competency }),
    (error, { payload }) => Talent.LoadCompetencyDetailFail({ ...payload, error }),
  );

  readonly loadNotes$ = this.loadOn(
    Talent.LoadNotes,
    ({ payload }) => this.talent.getNotes(payload.employeeId),
    (notes, { payload }) => Talent.LoadNotesSuccess({ ...payload, notes }),
    (error, { payload }) => Talent.LoadNotesFail({ ...payload, error }),
  );

  readonly loadNoteDetail$ = this.loadOn(
    Talent.LoadNoteDetail,
    ({ payload }) => this.talent.getNote(payload.employeeId, payload.noteId),
    (note, { payload }) => Talent.LoadNoteDetailSuccess({ ...payload, note }),
    (error, { payload }) => Talent.LoadNoteDetailFail({ ...payload, error }),
  );
}

@Injectable()
export class NoteEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly talent = inject(TalentService);
  private readonly settle = injectSettle();
  private readonly queueWrites = injectWriteQueue();

  /** A note's page also shows what the note is linked to. */
  readonly loadNoteDetailSuccess$ = createEffect(() =>
    this.actions.pipe(
      ofType(Talent.LoadNoteDetailSuccess),
      switchMap(({ payload: { noteId } }) =>
        this.store.select(selectNoteById({ noteId })).pipe(
          map(note => {
            // A null is filtered out below and doesn't use up `take(1)`, so the stream keeps
            // watching this note until it has a linked item or another note detail arrives. After
            // one request it ends, so later changes to the note don't trigger more.
            if (!note?.parentId) return null;
            const { employeeId, parentId, type } = note;
            // The parentId is a goal id here and a competency id in the next case; only `type`
            // tells them apart.
            if (type === NoteType.Goal) return Talent.LoadGoalDetail({ employeeId, goalId: parentId });
            return type === NoteType.Competency
              ? Talent.LoadCompetencyDetail({ employeeId, competencyId: parentId })
              : null;
          }),
          filter(Boolean),
          take(1),
        ),
      ),
    ),
  );

  /**
   * The follow-up actions go out only once the save has succeeded, so the reloaded list can
   * include the new note. A note with both a parent and a percentage also reloads the goal list
   * and that goal's detail. The percentage is tested against null, so 0 reloads them too, whereas
   * a linked note without a percentage reloads only the notes.
   */
  readonly createNote$ = createEffect(() =>
    this.actions.pipe(
      ofType(Talent.CreateNote),
      this.queueWrites(write =>
        this.settle(
          this.talent.createNote(write.payload.note),
          ({ id, employeeId, parentId: goalId, percentComplete }) => [
            Talent.CreateNoteSuccess({ write }),
            ShowToastLocalized({ id: `note-${id}`, translationKey: 'mobile.notes.saved', type: ToastType.Success }),
            Talent.LoadNotes({ employeeId }),
            ...(goalId && percentComplete != null
              ? [Talent.LoadGoals({ employeeId }), Talent.LoadGoalDetail({ employeeId, goalId })]
              : []),
          ],
          error => Talent.CreateNoteFail({ write, error }),
        ),
      ),
    ),
  );
}
