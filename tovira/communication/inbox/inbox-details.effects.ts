/*
 * Connects the inbox's actions to its APIs. A chosen action is either submitted at once, for
 * notices, or confirmed in an alert whose button dispatches the submission. Submitting queues the
 * write, shows a toast and emits the outcome; a success also emits InboxItemProcessed, which makes
 * keepListsFresh$ reload the lists already in the store. The kind derived from an item's source
 * decides along the whole path which API and which dialog are used.
 */
import { Injectable, inject } from '@angular/core';
import { ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { memberOf } from '@frame/http/lenient-reading';
import { injectSettle } from '@frame/state/settle';
import { Actions, createEffect, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { InboxItemSource } from '@tovira/core/inbox/inbox-item-source';
import { unlessDone } from '@tovira/core/http/record-writes';
import { selectMyEeid } from '@tovira/core/people';
import { injectWriteQueue } from '@tovira/core/state/write-queue';
import { TextAlertService, ToastService, changeFailureKey, refusalOf } from '@tovira/ui';
import {
  exhaustMap,
  filter,
  forkJoin,
  groupBy,
  map,
  mergeMap,
  of,
  switchMap,
  withLatestFrom,
  type Observable,
} from 'rxjs';
import { InboxActionDialogHelper, subjectOf } from './inbox-action-dialog.helper';
import {
  COMMENT_ACTION_CODE,
  InboxStatus,
  type InboxAction,
  type InboxItem,
  type InboxItemDetails,
  type InboxItemPage,
} from './inbox-api';
import { PLInboxApiService, UnifiedInboxApiService } from './inbox-api.services';
import { doneLabel, outcomeLabel } from './inbox-status-labels';
import * as Inbox from './inbox.actions';
import { inboxFeature, loadAgain, selfHrefOf, unsentKey } from './inbox.slice';

/** These leave an item in the list in which it is. */
const CHANGE_NO_STATUS = [COMMENT_ACTION_CODE, 'SUBMIT_CANCELLATION'];

/**
 * Any source other than the two named here is handled as an ordinary item.
 */
function kindOf({ source }: InboxItem): Inbox.InboxDetailsKind {
  if (source === InboxItemSource.CommunityBroadcast) return 'communityBroadcastDetails';
  return source === InboxItemSource.UnifiedInbox ? 'unifiedInboxDetails' : 'details';
}

/** Loads what the inbox's pages show, and performs the user's actions. */
@Injectable()
export class InboxDetailsEffects {
  private readonly actions = inject(Actions);
  private readonly store = inject(Store);
  private readonly api = inject(PLInboxApiService);
  private readonly unifiedApi = inject(UnifiedInboxApiService);
  private readonly dialog = inject(InboxActionDialogHelper);
  private readonly alerts = inject(TextAlertService);
  private readonly toasts = inject(ToastService);
  private readonly translation = inject(TranslationService);
  private readonly myEeid = this.store.selectSignal(selectMyEeid);
  private readonly settle = injectSettle();
  private readonly queueWrites = injectWriteQueue();

  readonly loadItems$ = createEffect(() =>
    this.actions.pipe(
      ofType(Inbox.LoadInboxItems),
      groupBy(({ payload }) => payload.status),
      mergeMap(
        switchMap(({ payload }) =>
          this.settle(
            this.fetchPages(payload.status, payload.page, payload.through),
            answer => Inbox.LoadInboxItemsSuccess({ ...answer, ...payload }),
            error => Inbox.LoadInboxItemsFail({ ...payload, error }),
          ),
        ),
      ),
    ),
  );

  /**
   * A status without a summary in the store hasn't been shown yet and isn't fetched. The array is
   * flattened, so each list gets its own load action, which loadItems$ then handles side by side
   * with the others.
   */
  readonly keepListsFresh$ = createEffect(() =>
    this.actions.pipe(
      ofType(Inbox.InboxChanged, Inbox.InboxItemProcessed),
      withLatestFrom(this.store.select(inboxFeature.selectSummaries)),
      mergeMap(([, lists]) =>
        Object.values(InboxStatus).flatMap(status => (lists[status] ? [loadAgain(status, lists[status])] : [])),
      ),
    ),
  );

  /**
   * Grouped by address, so that reloading an item replaces its running request, while a different
   * item that is loading isn't interrupted.
   */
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

  /**
   * Its filter is the exact opposite of the one in confirm$. Both have to change together, or an
   * action would be submitted twice or not at all.
   */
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
          // exhaustMap ignores further choices until the alert is presented, so a double tap opens
          // one alert. It doesn't wait for the alert to be closed.
          const { item, action } = payload;
          // Ordinary items get back the text that is still unsent for this item and action. For
          // the other kind, commentRequired is switched off along with the inputs: faultOf would
          // otherwise refuse an empty comment that the user has no field to fill in.
          const config =
            kindOf(item) === 'details'
              ? this.dialog.getAlertConfig(item, action, unsentComments[unsentKey(item, action)], faultOf =>
                  this.alerts.refuse(alert, faultOf),
                )
              : { ...this.dialog.getAlertConfig(item, { ...action, commentRequired: false }), inputs: [] };
          // The refuse callback above refers to this constant before it is assigned. That works
          // because it runs only when the confirm button is pressed, after create has resolved.
          const alert = await this.alerts.create(config);
          await alert.present();
        }),
      ),
    { dispatch: false },
  );

  /**
   * The queue's key names the item and not the action, so a comment and a decision on the same
   * item share one key.
   */
  readonly submit$ = createEffect(() =>
    this.actions.pipe(
      ofType(Inbox.SubmitInboxItemAction),
      this.queueWrites(
        write => {
          const { item, action, comments } = write.payload;
          // Only the request gets the sanitized comment. InboxActionFailed carries the user's own
          // wording.
          return this.settle(
            this.perform(item, action, this.dialog.sanitizeComments(comments)),
            status => {
              this.tellSuccess(item, action, status);
              // The item's page decides by itself whether to stay.
              const processed = { currentInboxStatus: null, selfHref: selfHrefOf(item), shouldStayOnPage: true };
              // InboxActionSucceeded comes first and lets the item's page leave or reload;
              // InboxItemProcessed then refreshes the lists.
              return [Inbox.InboxActionSucceeded({ write, item, action }), Inbox.InboxItemProcessed(processed)];
            },
            error => {
              this.tellFailure(item, error);
              return Inbox.InboxActionFailed({ write, item, action, comments, error });
            },
          );
        },
        ({ payload }) => `inbox item ${selfHrefOf(payload.item)}`,
      ),
    ),
  );

  /**
   * Loads the pages from `first` to `last` as one answer: 1 to 3 makes three requests, joined in
   * page order whichever returns first, with `hasMore` taken from page 3. If one fails, the whole
   * load fails. `last` must not be below `first`, because forkJoin completes without a value for
   * an empty array.
   */
  private fetchPages(status: InboxStatus, first: number, last = first): Observable<InboxItemPage> {
    const pages = Array.from({ length: last - first + 1 }, (_, index) => this.api.getItems(status, first + index));
    return forkJoin(pages).pipe(
      map(answers => ({ items: answers.flatMap(({ items }) => items), hasMore: answers.at(-1)!.hasMore })),
    );
  }

  private fetchDetails(kind: Inbox.InboxDetailsKind, selfHref: string): Observable<InboxItemDetails> {
    if (kind === 'communityBroadcastDetails') return this.api.getCommunityBroadcastItemDetails(selfHref);
    return kind === 'details'
      ? this.api.getItemDetails(selfHref)
      : this.unifiedApi.getUnifiedInboxItemDetails(selfHref);
  }

  /** Emits the item's new status, or undefined if it hasn't changed or isn't known. */
  private perform(item: InboxItem, action: InboxAction, comments: string): Observable<InboxStatus | undefined> {
    // The request goes to unlessDone with a check of whether the server already has the answer. A
    // notice has no status to report, so the result is undefined.
    if (kindOf(item) === 'communityBroadcastDetails')
      return unlessDone(this.api.submitCommunityBroadcastAction(action), this.hasAnswered(item, action)).pipe(
        map(() => undefined),
      );
    // A function, so that nothing is prepared for a unified item: calling submitComment would
    // already enter the comment into the service's SecondTries.
    const submit = () =>
      action.code === COMMENT_ACTION_CODE
        ? this.api.submitComment(item, action, comments)
        : this.api.submitAction(action, comments);
    const request =
      kindOf(item) === 'details' ? submit() : this.unifiedApi.performUnifiedInboxApiAction(item, action.code);
    // For the codes in CHANGE_NO_STATUS, a status in the response is ignored, and tellSuccess
    // names what was done instead of where the item went.
    return unlessDone(request, this.hasDecided(item, action, comments)).pipe(
      map(result => (CHANGE_NO_STATUS.includes(action.code) ? undefined : memberOf(InboxStatus, result?.status))),
    );
  }

  /**
   * Whether the item's history has this decision of the user. The response to it may have been lost. An equal one that
   * was there before belongs to an earlier step of the same request.
   */
  private hasDecided(item: InboxItem, { code }: InboxAction, comments: string): Observable<boolean> {
    // Comments are recognized by submitComment itself, which compares their texts.
    if (code === COMMENT_ACTION_CODE) return of(false);
    // `comments` is the sanitized text, as it was posted; the wording typed by the user might not
    // equal the stored one. A missing comment equals an empty one, and codes are compared by
    // label, so different codes for the same outcome match.
    const countIn = ({ approvers = [] }: Partial<InboxItemDetails>) =>
      approvers.filter(
        entry =>
          String(entry.eeid) === this.myEeid() &&
          outcomeLabel(entry.code) === outcomeLabel(code) &&
          (entry.comments ?? '') === comments,
      ).length;
    // `item` is the state in which the user chose the action. If it had one equal entry and the
    // latest has two, the decision has arrived; if both have one, it hasn't.
    return this.fetchDetails(kindOf(item), selfHrefOf(item)).pipe(map(latest => countIn(latest) > countIn(item)));
  }

  /** Whether a notice no longer offers the action. */
  private hasAnswered(item: InboxItem, { code }: InboxAction): Observable<boolean> {
    // A notice that comes back without any actions counts as answered.
    return this.fetchDetails(kindOf(item), selfHrefOf(item)).pipe(
      map(({ actions = [] }) => !actions.some(action => action.code === code)),
    );
  }

  /**
   * With a status, the message tells where the item went. Without one, it says that the comment
   * was added or names the decision.
   */
  private tellSuccess(item: InboxItem, action: InboxAction, status: InboxStatus | undefined): void {
    const message = status
      ? this.dialog.getActionSubmittedSuccessMessage(action, status)
      : this.translation.instant(action.code === COMMENT_ACTION_CODE ? 'mobile.inbox.commentAdded' : doneLabel(action));
    this.tell(item, message, ToastType.Success);
  }

  /**
   * The text of a refusal, if the error has one, takes precedence over the general message.
   */
  private tellFailure(item: InboxItem, error: unknown): void {
    const key = changeFailureKey(error, 'mobile.inbox.genericError');
    this.tell(item, refusalOf(error) ?? this.translation.instant(key), ToastType.Danger);
  }

  /** Names the request, because the user may be looking at another one by now. */
  private tell(item: InboxItem, message: string, type: ToastType): void {
    // Notices have a subject of their own; other items are named by person and description.
    this.toasts.showToast({ header: item.additionalProperties?.subject ?? subjectOf(item), message, type });
  }
}
