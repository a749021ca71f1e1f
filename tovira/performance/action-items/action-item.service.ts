import { Injectable, inject } from '@angular/core';
import { answersOf } from '@frame/graphql';
import { SecondTries } from '@tovira/core/http/second-tries';
import { map, switchMap, tap, type Observable } from 'rxjs';
import { PerformanceGraphQlClient, PerformanceUserService, dataOf, type ListPage } from '../core';
import type { ActionItem, ActionItemInput, ActionItemList, ActionItemsVariables } from './action-items-api';
import * as Documents from './action-items.documents';
import { dueDayOf } from './due-days';

/** The page size for counting. */
export const ALL_ITEMS = 1000;

const ITEM_LISTS = ['actionItems'];

@Injectable({ providedIn: 'root' })
export class ActionItemService {
  private readonly client = inject(PerformanceGraphQlClient);
  private readonly userService = inject(PerformanceUserService);
  private readonly tries = new SecondTries<ActionItemList>();

  watch(variables: ActionItemsVariables): Observable<ListPage<ActionItem>> {
    return this.watchList(variables).pipe(
      map(({ _embedded, page }) => ({ rows: _embedded?.actionItemList ?? [], people: _embedded?.people ?? [], page })),
    );
  }

  /** Those that the user has to do, and those that others have to do for them. */
  getCurrentUserOpenActionItems(): Observable<ActionItemList> {
    return this.userService
      .getCurrentUser()
      .pipe(switchMap(({ id }) => this.watchList({ assigneeOrSubject: id, completed: false, size: ALL_ITEMS })));
  }

  /** Call this when the form opens whose item `create` will send. */
  beginItem(): void {
    this.tries.begin(this.getCurrentUserOpenActionItems());
  }

  create({ title, assignee, subject, dueDate }: ActionItemInput): Observable<string> {
    const variables = { title, assignee, subject, dueDate };
    const create$ = this.client.mutate({ mutation: Documents.createActionItem, variables }).pipe(
      dataOf(),
      map(data => data.createActionItem),
    );
    return this.tries
      .make(variables, create$, ({ _embedded }) =>
        (_embedded?.actionItemList ?? []).filter(
          item =>
            item.title === title &&
            item.assignee === assignee &&
            item.subject === subject &&
            dueDayOf(item.dueDate) === dueDayOf(dueDate),
        ),
      )
      .pipe(
        tap(() => void this.client.client.refetchQueries({ include: ITEM_LISTS })),
        map(({ id }) => id),
      );
  }

  update(
    { id, title, assignee, subject, dueDate, completedAt }: ActionItemInput & { id: string },
    refetch: boolean,
  ): Observable<string> {
    const variables = { id, title, assignee, subject, dueDate, completedAt };
    return this.client
      .mutate({ mutation: Documents.updateActionItem, variables, refetchQueries: refetch ? ITEM_LISTS : [] })
      .pipe(
        dataOf(),
        map(data => data.updateActionItem.id),
      );
  }

  setDeleted(id: string, isDeleted: boolean): Observable<string> {
    const variables = { id, delete: isDeleted };
    return this.client.mutate({ mutation: Documents.deleteActionItem, variables, refetchQueries: ITEM_LISTS }).pipe(
      dataOf(),
      map(data => data.deleteActionItem.id),
    );
  }

  private watchList(variables: ActionItemsVariables): Observable<ActionItemList> {
    return answersOf(
      this.client.watchQuery({ query: Documents.actionItems, variables, fetchPolicy: 'network-only' }),
    ).pipe(map(({ data }) => data.actionItems ?? {}));
  }
}
