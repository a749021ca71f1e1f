import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { answersOf } from '@frame/graphql';
import { contentsOf } from '@tovira/core/http/contents-of';
import { mergeChanges } from '@tovira/core/http/merge-changes';
import { changeRecord, unlessDone } from '@tovira/core/http/record-writes';
import { SecondTries } from '@tovira/core/http/second-tries';
import { WriteQueue } from '@tovira/core/state/write-queue';
import { EMPTY, expand, map, of, reduce, switchMap, tap, type Observable } from 'rxjs';
import { PerformanceGraphQlClient, PerformanceUserService, dataOf, type ListPage } from '../core';
import type {
  ActionItem,
  ActionItemInput,
  ActionItemList,
  ActionItemValues,
  ActionItemsVariables,
} from './action-items-api';
import * as Documents from './action-items.documents';
import { dueDayOf } from './due-days';

/** The page size for reading all items. The gateway may send fewer at a time. */
export const ALL_ITEMS = 1000;

const ITEM_LISTS = ['actionItems'];

const valuesOf = ({ title, assignee, subject, dueDate, completedAt }: ActionItemValues): ActionItemValues => ({
  title,
  assignee,
  subject,
  dueDate,
  completedAt,
});

/** The name of an item's record for the write queue. */
const recordOf = (id: string) => `action item ${id}`;

const toModifiers = (values: ActionItemValues) =>
  Object.fromEntries(Object.entries(values).map(([name, value]) => [name, () => value]));

/** What tells items apart. The gateway may write their times differently. */
const outlineOf = (item: ActionItemValues) =>
  contentsOf({ ...valuesOf(item), dueDate: dueDayOf(item.dueDate), completedAt: !!item.completedAt });

@Injectable({ providedIn: 'root' })
export class ActionItemService {
  private readonly client = inject(PerformanceGraphQlClient);
  private readonly userService = inject(PerformanceUserService);
  private readonly tries = new SecondTries<ActionItem[]>();
  private readonly queue = inject(WriteQueue);

  watch(variables: ActionItemsVariables): Observable<ListPage<ActionItem>> {
    return this.watchList(variables).pipe(
      map(({ _embedded, page }) => ({ rows: _embedded?.actionItemList ?? [], people: _embedded?.people ?? [], page })),
    );
  }

  /** Those that the user has to do, and those that others have to do for them. */
  getCurrentUserOpenActionItems(): Observable<ActionItemList> {
    return this.userService.getCurrentUser().pipe(
      switchMap(({ id }) => this.readAll({ assigneeOrSubject: id, completed: false })),
      map(actionItemList => ({ _embedded: { actionItemList } })),
    );
  }

  create(item: ActionItemInput): Observable<unknown> {
    const outline = outlineOf({ ...item, completedAt: null });
    const create$ = this.client.mutate({ mutation: Documents.createActionItem, variables: item }).pipe(
      dataOf(),
      map(data => data.createActionItem),
    );
    return this.tries
      .make(item, create$, items => items.filter(other => outlineOf(other) === outline), this.itemsWith(item.subject))
      .pipe(tap(() => this.reloadLists()));
  }

  /**
   * Puts the changes onto the item as the gateway has it now, because it takes only whole items. `shown` is the item that
   * the user has changed.
   */
  change(shown: ActionItem, changes: Partial<ActionItemValues>): Observable<unknown> {
    const { id, subject } = shown;
    const isItem = (item: ActionItem) => item.id === id;
    // There may be many completed items. For an open one, they are read only if somebody has just completed it.
    const latest$ = this.itemsWith(subject, { completed: !!shown.completedAt }).pipe(
      switchMap(items => (items.some(isItem) ? of(items) : this.itemsWith(subject))),
      map(items => {
        const latest = items.find(isItem);
        if (latest) return valuesOf(latest);
        this.reloadLists();
        throw new HttpErrorResponse({ status: 404 });
      }),
    );
    const entered = valuesOf({ ...shown, ...changes });
    const change$ = changeRecord(latest$, shown, entered, values =>
      this.client
        .mutate({
          mutation: Documents.updateActionItem,
          variables: { id, ...values },
          // The response has only the id. Like this, every list shows the new values, and keeps its rows.
          update: cache => cache.modify({ id: cache.identify({ ...shown }), fields: toModifiers(values) }),
        })
        .pipe(dataOf()),
    );
    // The other person may have changed the rest.
    const isDone$ = latest$.pipe(map(latest => outlineOf(latest) === outlineOf(mergeChanges(latest, shown, entered))));
    return this.queue.inTurn(recordOf(id), unlessDone(change$, isDone$));
  }

  /** With `isDeleted` false, brings the item back. */
  setDeleted({ id, subject }: ActionItem, isDeleted: boolean): Observable<unknown> {
    const variables = { id, delete: isDeleted };
    const change$ = this.client.mutate({ mutation: Documents.deleteActionItem, variables }).pipe(dataOf());
    const isDone$ = this.itemsWith(subject).pipe(map(items => items.some(item => item.id === id) !== isDeleted));
    return this.queue.inTurn(recordOf(id), unlessDone(change$, isDone$)).pipe(tap(() => this.reloadLists()));
  }

  reloadLists(): void {
    void this.client.client.refetchQueries({ include: ITEM_LISTS });
  }

  /** All items between the user and this person. With the user's own id, all of their items. */
  private itemsWith(personId: string, filter?: Pick<ActionItemsVariables, 'completed'>): Observable<ActionItem[]> {
    return this.readAll({ assigneeOrSubject: personId, ...filter });
  }

  private readAll(wanted: ActionItemsVariables): Observable<ActionItem[]> {
    const read = (page: number) =>
      this.client
        .query({
          query: Documents.actionItems,
          variables: { ...wanted, page, size: ALL_ITEMS },
          // Through the cache, so that every list shows the items as they are now.
          fetchPolicy: 'network-only',
        })
        .pipe(
          dataOf(),
          map(({ actionItems }) => ({ ...actionItems, next: page + 1 })),
        );
    return read(0).pipe(
      expand(({ page, next }) => (next < (page?.totalPages ?? 0) ? read(next) : EMPTY)),
      map(({ _embedded }) => _embedded?.actionItemList ?? []),
      reduce((all, items) => [...all, ...items]),
    );
  }

  private watchList(variables: ActionItemsVariables): Observable<ActionItemList> {
    return answersOf(
      this.client.watchQuery({ query: Documents.actionItems, variables, fetchPolicy: 'network-only' }),
    ).pipe(map(({ data }) => data.actionItems ?? {}));
  }
}
