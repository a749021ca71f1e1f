import { Injectable, inject } from '@angular/core';
import { toObservable } from '@angular/core/rxjs-interop';
import { Router } from '@angular/router';
import { NavExplicitBack, NavPopPage, NavPushPage, isLoggedIn$, runningInLumeno } from '@frame/contracts';
import { FeatureFlagsService } from '@frame/feature-flags';
import { GatewayClient } from '@frame/http';
import { Writes } from '@frame/http/writes';
import { navigatedToPage, type PageId } from '@frame/navigation';
import { injectLoadOn, injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { LumenoCommonHelperService } from '@shell/common/client';
import { INBOX_CHANGED_KEY } from '@shell/common/storage-keys';
import { InboxItemSource } from '@tovira/core/inbox/inbox-item-source';
import { extractIds } from '@tovira/core/people/employee-id';
import { INBOX_PENDING_PATH } from '@tovira/core/workflow/workflow-api';
import {
  EMPTY,
  combineLatest,
  filter,
  groupBy,
  map,
  merge,
  mergeMap,
  startWith,
  switchMap,
  tap,
  withLatestFrom,
} from 'rxjs';
import {
  INBOX_TODO_COUNT_PATH,
  PTA_SHIFT_SWAP_SOURCE,
  PTA_TIME_OFF_SOURCE,
  TASK_ASSIGNMENT_SOURCE,
  type InboxItem,
} from './inbox-api';
import * as Inbox from './inbox.actions';
import { inboxFeature, pendingKey, selfHrefOf } from './inbox.slice';

/** The page that an inbox item opens, by its source. */
function detailPageOf({ source, businessObjectId: id }: InboxItem): { page: PageId; params?: Record<string, unknown> } {
  const pages: Record<string, ReturnType<typeof detailPageOf> | undefined> = {
    [InboxItemSource.CommunityBroadcast]: { page: 'CommunityBroadcastInboxDetailsPage' },
    [InboxItemSource.UnifiedInbox]: { page: 'UnifiedInboxDetailsPage' },
    [PTA_TIME_OFF_SOURCE]: { page: 'PtaRequestsDetailManagerPage', params: { id } },
    [PTA_SHIFT_SWAP_SOURCE]: { page: 'PtaShiftSwapItemDetailPage', params: { id } },
    [TASK_ASSIGNMENT_SOURCE]: { page: 'TaskAssignmentInboxDetailsPage', params: { assignmentId: id } },
  };
  const found = pages[source];
  return found && (!found.params || id) ? found : { page: 'InboxDetailsPage' };
}

/** Runs from the app's start, for the badge and for other areas. `InboxDetailsEffects` comes with the inbox's pages. */
@Injectable()
export class InboxEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly gateway = inject(GatewayClient);
  private readonly shellData = inject(LumenoCommonHelperService);
  private readonly isInShell = inject(runningInLumeno);
  private readonly settle = injectSettle();
  private readonly loadOn = injectLoadOn();
  private readonly hasInbox$ = combineLatest([
    inject(isLoggedIn$),
    inject(FeatureFlagsService).isOn('CORE_INBOX_VIEW'),
  ]);
  private readonly changed$ = this.actions.pipe(
    // An action may have failed because the item has been withdrawn, or decided by somebody else.
    ofType(Inbox.InboxChanged, Inbox.InboxItemProcessed, Inbox.InboxActionFailed),
  );

  /** After a change whose response was lost, there may be a new request, or one less. */
  readonly changedUnseen$ = createEffect(() =>
    toObservable(inject(Writes).reloads).pipe(
      filter(Boolean),
      map(() => Inbox.InboxChanged()),
    ),
  );

  /** When the number of to-do items at the tab is loaded. On the phone, the footer counts for itself. */
  readonly keepCountFresh$ = createEffect(() => {
    const entered = (page: PageId) => this.actions.pipe(navigatedToPage(page));
    const occasions = merge(this.changed$, entered('InboxPage'), entered('HomePage')).pipe(startWith(null));
    return this.hasInbox$.pipe(
      switchMap(conditions => (conditions.every(Boolean) ? occasions : EMPTY)),
      map(() => Inbox.LoadInboxTodoCount()),
    );
  });

  /** On the phone, the footer counts whenever a page opens, but a decision may be answered later than that. */
  readonly letFooterCount$ = createEffect(
    () =>
      this.changed$.pipe(
        filter(() => this.isInShell),
        tap(() => this.shellData.setUserData({ key: INBOX_CHANGED_KEY, value: Date.now() })),
      ),
    { dispatch: false },
  );

  readonly loadCount$ = this.loadOn(
    Inbox.LoadInboxTodoCount,
    () => this.gateway.get<number>(INBOX_TODO_COUNT_PATH),
    Inbox.LoadTodoCountSuccess,
    Inbox.LoadTodoCountFail,
  );

  readonly loadPending$ = createEffect(() =>
    this.actions.pipe(
      ofType(Inbox.LoadPendingInboxItemsById),
      groupBy(({ payload }) => pendingKey(payload)),
      mergeMap(
        switchMap(({ payload: { employeeId, jobCode } }) =>
          this.settle(
            this.gateway.getList<InboxItem>(INBOX_PENDING_PATH, {
              query: { eeid: extractIds(employeeId).eeid, jobCode },
            }),
            items => Inbox.LoadPendingInboxItemsSuccess({ employeeId, jobCode, items }),
            error => Inbox.LoadPendingInboxItemsFail({ employeeId, jobCode, error }),
          ),
        ),
      ),
    ),
  );

  readonly keepPendingFresh$ = createEffect(() =>
    this.changed$.pipe(
      withLatestFrom(this.store.select(inboxFeature.selectPending)),
      mergeMap(([, lists]) => Object.values(lists).map(list => Inbox.LoadPendingInboxItemsById(list!.query))),
    ),
  );

  readonly openItem$ = createEffect(() =>
    this.actions.pipe(
      ofType(Inbox.InboxPageNavigateToItemDetail),
      mergeMap(({ payload: { item, status, navOptions } }) => {
        const { page, params } = detailPageOf(item);
        const queryParams = { ...navOptions?.queryParams, selfHref: encodeURIComponent(selfHrefOf(item)), status };
        return [
          NavPushPage({ page, options: { ...navOptions, params, queryParams } }),
          Inbox.NavigatedToInboxItemDetail({ item }),
        ];
      }),
    ),
  );

  readonly leaveProcessedItem$ = createEffect(() =>
    this.actions.pipe(
      ofType(Inbox.InboxItemProcessed),
      filter(({ payload }) => !payload.shouldStayOnPage && this.isOpen(payload.selfHref)),
      // If a notification has opened the item, there is no list to go back to.
      map(({ payload: { selfHref, currentInboxStatus } }) =>
        selfHref && !currentInboxStatus ? NavExplicitBack({ defaultHref: '/inbox' }) : NavPopPage(),
      ),
    ),
  );

  /** The user may have gone on to another item or page before the response came. */
  private isOpen(selfHref: string | null | undefined): boolean {
    const shown = this.router.parseUrl(this.router.url).queryParamMap.get('selfHref');
    return (shown ?? '') === encodeURIComponent(selfHref ?? '');
  }
}
