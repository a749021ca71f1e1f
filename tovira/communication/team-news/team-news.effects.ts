/*
 * Turns team news actions into gateway calls, and the answers into API actions for the reducer.
 * Different lists or entries load side by side, while a newer load of the same one replaces the
 * request under way. Creating a task goes through the write queue, and its success also leads to a
 * reload of the entry, a toast and InboxChanged.
 */
import { Injectable, inject } from '@angular/core';
import { ShowToastLocalized, ToastType } from '@frame/contracts';
import { GatewayClient, readPage } from '@frame/http';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { extractIds } from '@tovira/core/people';
import { isSame } from '@tovira/core/http/is-same';
import { SecondTries } from '@tovira/core/http/second-tries';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { groupBy, mergeMap, switchMap, type Observable } from 'rxjs';
import { InboxChanged } from '../inbox/inbox.actions';
import { TeamNewsPath, type TeamNewsDetail, type TeamNewsPage } from './team-news-api';
import { TeamNewsActions, TeamNewsApiActions, WHOLE_TEAM } from './team-news.slice';

/**
 * Used as the request's limit and again by readPage, so both work with the same page size.
 */
const PAGE_SIZE = 20;

@Injectable()
export class TeamNewsEffects {
  private readonly actions = inject(Actions);
  private readonly gateway = inject(GatewayClient);
  private readonly settle = injectSettle();
  private readonly queueWrites = injectWriteQueue();
  private readonly tries = new SecondTries<TeamNewsDetail>();

  /**
   * Grouping by listId confines switchMap to one list. If page 2 is still on its way when a
   * refresh asks for page 1, the page 2 answer is dropped and can't be added after the reset.
   * Requests for other lists carry on.
   */
  readonly loadList$ = createEffect(() =>
    this.actions.pipe(
      ofType(TeamNewsActions.loadList),
      groupBy(({ listId }) => listId),
      mergeMap(
        switchMap(({ listId, page }) => {
          // Leaving eeid out asks for the whole team. WHOLE_TEAM isn't an employee id, so it is
          // kept away from extractIds.
          const eeid = listId === WHOLE_TEAM ? undefined : extractIds(listId).eeid;
          return this.settle(
            this.gateway.get<TeamNewsPage | null>(TeamNewsPath.list, {
              query: { eeid, page, limit: PAGE_SIZE },
              mayBeEmpty: true,
            }),
            answer => TeamNewsApiActions.listLoaded({ listId, page, answer: readPage(answer, PAGE_SIZE) }),
            error => TeamNewsApiActions.listFailed({ listId, error }),
          );
        }),
      ),
    ),
  );

  /**
   * A created task reloads its entry as well, so isCreated in the state comes from the server.
   * Without this the details page would go on offering the task.
   */
  readonly loadDetail$ = createEffect(() =>
    this.actions.pipe(
      ofType(TeamNewsActions.loadDetail, TeamNewsApiActions.taskCreated),
      groupBy(({ teamNewsId }) => teamNewsId),
      mergeMap(
        switchMap(({ teamNewsId }) =>
          this.settle(
            this.getDetail(teamNewsId),
            detail => TeamNewsApiActions.detailLoaded({ teamNewsId, detail }),
            error => TeamNewsApiActions.detailFailed({ teamNewsId, error }),
          ),
        ),
      ),
    ),
  );

  readonly createTask$ = createEffect(() =>
    this.actions.pipe(
      ofType(TeamNewsActions.createTask),
      this.queueWrites(write => {
        // The whole action travels on in taskCreated and taskFailed, which ties an outcome to the
        // createTask that caused it.
        const { teamNewsId, task } = write;
        // The callback picks the wanted task from an entry's details if it is already created.
        // With task 1 created and task 2 not, it returns one match for task 1 and an empty list
        // for task 2.
        return this.settle(
          this.tries.make(
            { teamNewsId, ...task },
            this.gateway.post(TeamNewsPath.tasks, task, { params: { teamNewsId } }),
            ({ suggestedTasks }) =>
              suggestedTasks?.filter(({ id, isCreated }) => isSame(task.suggestedTaskId, id) && isCreated) ?? [],
            this.getDetail(teamNewsId),
          ),
          () => [
            TeamNewsApiActions.taskCreated({ write, teamNewsId }),
            ShowToastLocalized({
              id: 'TASK_CREATED',
              translationKey: 'mobile.team.news.taskCreated',
              type: ToastType.Success,
            }),
            InboxChanged(),
          ],
          error => TeamNewsApiActions.taskFailed({ write, error }),
        );
      }),
    ),
  );

  private getDetail(teamNewsId: string): Observable<TeamNewsDetail> {
    return this.gateway.get<TeamNewsDetail>(TeamNewsPath.detail, { params: { teamNewsId } });
  }
}
