import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { filter, groupBy, map, mergeMap, pipe, switchMap, take, type Observable, type OperatorFunction } from 'rxjs';
import { NoteType } from '../talent-api';
import * as Talent from './talent.actions';
import { TalentService } from './talent.service';
import { selectNoteById } from './talent.slice';

/** Cancels only an earlier load of the same thing: any other would stay in the loading state. */
const latestOfEach = <Load extends Action>(run: (load: Load) => Observable<Action>): OperatorFunction<Load, Action> =>
  pipe(
    groupBy(load => JSON.stringify(load)),
    mergeMap(loads => loads.pipe(switchMap(run))),
  );

@Injectable()
export class TalentEffects {
  private readonly actions = inject(Actions);
  private readonly talent = inject(TalentService);
  private readonly settle = injectSettle();

  readonly loadGoals$ = createEffect(() =>
    this.actions.pipe(
      ofType(Talent.LoadGoals),
      latestOfEach(({ payload }) =>
        this.settle(
          this.talent.getGoals(payload.employeeId),
          goals => Talent.LoadGoalsSuccess({ ...payload, goals }),
          error => Talent.LoadGoalsFail({ ...payload, error }),
        ),
      ),
    ),
  );

  readonly loadGoalDetail$ = createEffect(() =>
    this.actions.pipe(
      ofType(Talent.LoadGoalDetail),
      latestOfEach(({ payload }) =>
        this.settle(
          this.talent.getGoal(payload.employeeId, payload.goalId),
          goal => Talent.LoadGoalDetailSuccess({ ...payload, goal }),
          error => Talent.LoadGoalDetailFail({ ...payload, error }),
        ),
      ),
    ),
  );

  readonly loadTeamGoals$ = createEffect(() =>
    this.actions.pipe(
      ofType(Talent.LoadTeamGoals),
      latestOfEach(() =>
        this.settle(
          this.talent.getTeamGoals(),
          teamGoals => Talent.LoadTeamGoalsSuccess({ teamGoals }),
          error => Talent.LoadTeamGoalsFail({ error }),
        ),
      ),
    ),
  );

  readonly loadTeamGoalDetail$ = createEffect(() =>
    this.actions.pipe(
      ofType(Talent.LoadTeamGoalDetail),
      latestOfEach(({ payload }) =>
        this.settle(
          this.talent.getTeamGoal(payload.goalId),
          teamGoal => Talent.LoadTeamGoalDetailSuccess({ ...payload, teamGoal }),
          error => Talent.LoadTeamGoalDetailFail({ ...payload, error }),
        ),
      ),
    ),
  );

  readonly loadCompetencies$ = createEffect(() =>
    this.actions.pipe(
      ofType(Talent.LoadCompetencies),
      latestOfEach(({ payload }) =>
        this.settle(
          this.talent.getCompetencies(payload.employeeId),
          competencies => Talent.LoadCompetenciesSuccess({ ...payload, competencies }),
          error => Talent.LoadCompetenciesFail({ ...payload, error }),
        ),
      ),
    ),
  );

  readonly loadCompetencyDetail$ = createEffect(() =>
    this.actions.pipe(
      ofType(Talent.LoadCompetencyDetail),
      latestOfEach(({ payload }) =>
        this.settle(
          this.talent.getCompetency(payload.employeeId, payload.competencyId),
          competency => Talent.LoadCompetencyDetailSuccess({ ...payload, competency }),
          error => Talent.LoadCompetencyDetailFail({ ...payload, error }),
        ),
      ),
    ),
  );

  readonly loadNotes$ = createEffect(() =>
    this.actions.pipe(
      ofType(Talent.LoadNotes),
      latestOfEach(({ payload }) =>
        this.settle(
          this.talent.getNotes(payload.employeeId),
          notes => Talent.LoadNotesSuccess({ ...payload, notes }),
          error => Talent.LoadNotesFail({ ...payload, error }),
        ),
      ),
    ),
  );

  readonly loadNoteDetail$ = createEffect(() =>
    this.actions.pipe(
      ofType(Talent.LoadNoteDetail),
      latestOfEach(({ payload }) =>
        this.settle(
          this.talent.getNote(payload.employeeId, payload.noteId),
          note => Talent.LoadNoteDetailSuccess({ ...payload, note }),
          error => Talent.LoadNoteDetailFail({ ...payload, error }),
        ),
      ),
    ),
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
            if (!note?.parentId) return null;
            const { employeeId, parentId, type } = note;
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
