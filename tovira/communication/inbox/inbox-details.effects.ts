import { HttpErrorResponse } from '@angular/common/http';
import { Injectable, inject } from '@angular/core';
import { Router } from '@angular/router';
import { ToastType } from '@frame/contracts';
import { isUnanswered } from '@frame/http';
import { TranslationService } from '@frame/language';
import { AlertController } from '@frame/ui/overlays';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { InboxItemSource } from '@tovira/core/inbox/inbox-item-source';
import { injectSettle } from '@tovira/core/state/settle';
import { ToastService } from '@tovira/ui';
import { exhaustMap, filter, groupBy, map, mergeMap, switchMap, withLatestFrom, type Observable } from 'rxjs';
import { InboxActionDialogHelper } from './inbox-action-dialog.helper';
import { COMMENT_ACTION_CODE, InboxStatus, type InboxAction, type InboxItem, type InboxItemDetails } from './inbox-api';
import { PLInboxApiService, UnifiedInboxApiService } from './inbox-api.services';
import { outcomeLabel } from './inbox-status-labels';
import * as Inbox from './inbox.actions';
import { inboxFeature, selfHrefOf, unsentKey } from './inbox.slice';

function kindOf({ source }: InboxItem): Inbox.InboxDetailsKind {
  if (source === InboxItemSource.CommunityBroadcast) return 'communityBroadcastDetails';
  return source === InboxItemSource.UnifiedInbox ? 'unifiedInboxDetails' : 'details';
}

/** Loads what the inbox's pages show, and performs the user's actions. */
@Injectable()
export class InboxDetailsEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly api = inject(PLInboxApiService);
  private readonly unifiedApi = inject(UnifiedInboxApiService);
  private readonly dialog = inject(InboxActionDialogHelper);
  private readonly alerts = inject(AlertController);
  private readonly toasts = inject(ToastService);
  private readonly translation = inject(TranslationService);
  private readonly settle = injectSettle();

  readonly loadItems$ = createEffect(() =>
    this.actions.pipe(
      ofType(Inbox.LoadInboxItems),
      groupBy(({ payload }) => payload.status),
      mergeMap(
        switchMap(({ payload: { status, page } }) =>
          this.settle(
            this.api.getItems(status, page),
            answer => Inbox.LoadInboxItemsSuccess({ ...answer, status, page }),
            error => Inbox.LoadInboxItemsFail({ status, page, error }),
          ),
        ),
      ),
    ),
  );

  readonly keepListsFresh$ = createEffect(() =>
    this.actions.pipe(
      ofType(Inbox.InboxChanged, Inbox.InboxItemProcessed),
      withLatestFrom(this.store.select(inboxFeature.selectSummaries)),
      mergeMap(([, lists]) => Object.values(InboxStatus).filter(status => lists[status])),
      map(status => Inbox.LoadInboxItems({ status, page: 1 })),
    ),
  );

  readonly loadDetails$ = createEffect(() =>
    this.actions.pipe(
      ofType(Inbox.LoadInboxItemDetails),
      groupBy(({ payload }) => payload.selfHref),
      mergeMap(
        switchMap(({ payload }) =>
          this.settle(
            this.fetchDetails(payload.kind, payload.selfHref),
            item => Inbox.LoadInboxItemDetailsSuccess({ ...payload, item }),
            error => Inbox.LoadInboxItemDetailsFail({ ...payload, error }),
          ),
        ),
      ),
    ),
  );

  readonly submitWithoutConfirmation$ = createEffect(() =>
    this.actions.pipe(
      ofType(Inbox.InboxActionChosen),
      filter(({ payload }) => kindOf(payload.item) === 'communityBroadcastDetails'),
      map(({ payload }) => Inbox.SubmitInboxItemAction({ ...payload, comments: '' })),
    ),
  );

  /** Unified items take no comment, so none is asked for. */
  readonly confirm$ = createEffect(
    () =>
      this.actions.pipe(
        ofType(Inbox.InboxActionChosen),
        filter(({ payload }) => kindOf(payload.item) !== 'communityBroadcastDetails'),
        withLatestFrom(this.store.select(inboxFeature.selectUnsentComments)),
        exhaustMap(async ([{ payload }, unsentComments]) => {
          const { item, action } = payload;
          const config =
            kindOf(item) === 'details'
              ? this.dialog.getAlertConfig(item, action, unsentComments[unsentKey(item, action)])
              : { ...this.dialog.getAlertConfig(item, { ...action, commentRequired: false }), inputs: [] };
          const alert = await this.alerts.create(config);
          await alert.present();
        }),
      ),
    { dispatch: false },
  );

  readonly submit$ = createEffect(() =>
    this.actions.pipe(
      ofType(Inbox.SubmitInboxItemAction),
      groupBy(({ payload }) => selfHrefOf(payload.item)),
      mergeMap(
        exhaustMap(({ payload: { item, action, comments } }) => {
          const { url } = this.router;
          return this.settle(
            this.perform(item, action, this.dialog.sanitizeComments(comments)),
            status => this.succeeded(item, action, status, url),
            error => this.failed(error, { item, action, comments }),
          );
        }),
      ),
    ),
  );

  readonly reloadProcessedItem$ = createEffect(() =>
    this.actions.pipe(
      ofType(Inbox.InboxActionSucceeded, Inbox.InboxActionFailed),
      filter(action => action.type === Inbox.InboxActionFailed.type || action.payload.processed.shouldStayOnPage),
      map(({ payload: { item } }) => Inbox.LoadInboxItemDetails({ kind: kindOf(item), selfHref: selfHrefOf(item) })),
    ),
  );

  readonly reportProcessed$ = createEffect(() =>
    this.actions.pipe(
      ofType(Inbox.InboxActionSucceeded),
      map(({ payload }) => Inbox.InboxItemProcessed(payload.processed)),
    ),
  );

  private fetchDetails(kind: Inbox.InboxDetailsKind, selfHref: string): Observable<InboxItemDetails> {
    if (kind === 'communityBroadcastDetails') return this.api.getCommunityBroadcastItemDetails(selfHref);
    return kind === 'details'
      ? this.api.getItemDetails(selfHref)
      : this.unifiedApi.getUnifiedInboxItemDetails(selfHref);
  }

  /** Emits the item's new status, or undefined if it hasn't changed or isn't known. */
  private perform(item: InboxItem, action: InboxAction, comments: string): Observable<InboxStatus | undefined> {
    if (kindOf(item) === 'communityBroadcastDetails')
      return this.api.submitCommunityBroadcastAction(action).pipe(map(() => undefined));
    const submit = () =>
      action.code === COMMENT_ACTION_CODE
        ? this.api.submitComment(item, action, comments)
        : this.api.submitAction(action, comments);
    const request =
      kindOf(item) === 'details' ? submit() : this.unifiedApi.performUnifiedInboxApiAction(item, action.code);
    return request.pipe(map(result => (result?.status === item.status ? undefined : result?.status)));
  }

  private succeeded(
    item: InboxItem,
    action: InboxAction,
    status: InboxStatus | undefined,
    submittedAt: string,
  ): Action {
    const isComment = action.code === COMMENT_ACTION_CODE;
    const message = status
      ? this.dialog.getActionSubmittedSuccessMessage(action, status)
      : this.translation.instant(isComment ? 'mobile.inbox.commentAdded' : outcomeLabel(action.code));
    this.toasts.showToast({ message, type: ToastType.Success });
    // If the user has opened another page meanwhile, they stay there.
    const shouldStayOnPage = isComment || this.router.url !== submittedAt;
    const currentInboxStatus = this.router.parseUrl(submittedAt).queryParamMap.get('status');
    return Inbox.InboxActionSucceeded({
      item,
      processed: { currentInboxStatus, selfHref: selfHrefOf(item), shouldStayOnPage },
    });
  }

  private failed(error: unknown, tried: { item: InboxItem; action: InboxAction; comments: string }): Action {
    const isRefusal = error instanceof HttpErrorResponse && [400, 409, 422].includes(error.status);
    const reason = isRefusal ? (error.error as { title?: string } | null)?.title : undefined;
    const key = isUnanswered(error) ? 'mobile.common.changeUnconfirmed' : 'mobile.inbox.genericError';
    this.toasts.showToast({
      message: reason ?? this.translation.instant(key),
      type: ToastType.Danger,
    });
    return Inbox.InboxActionFailed({ ...tried, error });
  }
}
