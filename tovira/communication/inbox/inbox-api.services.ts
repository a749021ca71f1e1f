/*
 * Reads and writes inbox items through the gateway. Lists and unified actions use fixed paths,
 * whereas details and other actions follow the links that the server put into the items. Every
 * details answer passes through detailsOf, which gives it a self link and normalizes its changes,
 * so later code can identify an item by its link. The two services differ in how they submit: the
 * first posts to an action's link, the second posts the action's code for a reference id.
 */
import { Injectable, inject } from '@angular/core';
import { LoggerService } from '@frame/contracts';
import { GatewayClient, memberOf, readPage, withoutNulls } from '@frame/http';
import { isSame } from '@tovira/core/http/is-same';
import { SecondTries } from '@tovira/core/http/second-tries';
import { WorkflowJobCode } from '@tovira/core/workflow/workflow-api';
import { map, throwError, type Observable } from 'rxjs';
import { GatewayLinksService } from '../gateway-links.service';
import {
  COMMENT_ACTION_CODE,
  INBOX_ITEMS_PATH,
  INBOX_PAGE_SIZE,
  InboxFieldStatus,
  PHOTO_FIELD_TYPE,
  UNIFIED_INBOX_ACTION_PATH,
  type InboxAction,
  type InboxActionResult,
  type InboxChange,
  type InboxItem,
  type InboxItemAnswer,
  type InboxItemDetails,
  type InboxItemPage,
  type InboxStatus,
} from './inbox-api';

/**
 * Also narrows the type, so that what passes the filter in getItems counts as a full InboxItem.
 */
const hasSelfLink = (item: Partial<InboxItem>): item is InboxItem => !!item._links?.self?.href;

/** A change of the profile picture has addresses of pictures as values. */
const isPhoto = ({ newValue = '' }: InboxChange) => /^((https?:\/)?\/|$)/.test(String(newValue));

const detailsOf =
  (selfHref: string) =>
  (answer: InboxItemDetails): InboxItemDetails => {
    // Fields that were null are treated as absent from here on, which lets the optional chaining
    // and defaults below and in the callers work.
    const item: Partial<InboxItemDetails> = withoutNulls(answer);
    return {
      ...(item as InboxItemDetails),
      // An item without a self link gets the address that it was fetched from.
      _links: hasSelfLink(item) ? item._links : { self: { href: selfHref } },
      changeGroups: item.changeGroups?.map(group => ({
        ...group,
        changes: group.changes?.map(change => ({
          ...change,
          status: memberOf(InboxFieldStatus, change.status),
          type: item.jobCode === WorkflowJobCode.Picture && isPhoto(change) ? PHOTO_FIELD_TYPE : change.type,
        })),
      })),
    };
  };

@Injectable({ providedIn: 'root' })
export class PLInboxApiService {
  private readonly gateway = inject(GatewayClient);
  private readonly links = inject(GatewayLinksService);
  private readonly logger = inject(LoggerService);
  /**
   * Shared by all comments sent through this service, so it has to live as long as the service and
   * not be made per call.
   */
  private readonly tries = new SecondTries<InboxItemDetails>();

  /**
   * Items without a link are filtered out after readPage, so `hasMore` is settled on the page as
   * the server sent it. A page can therefore hold fewer than INBOX_PAGE_SIZE items and still have
   * a successor.
   */
  getItems(status: InboxStatus, page: number): Observable<InboxItemPage> {
    const query = { status, page, limit: INBOX_PAGE_SIZE };
    return this.gateway.get<InboxItemAnswer | null>(INBOX_ITEMS_PATH, { query, mayBeEmpty: true }).pipe(
      map(withoutNulls),
      map(answer => readPage(answer, INBOX_PAGE_SIZE)),
      // An item without a link can't be opened, nor told apart from others.
      map(({ items, hasMore }) => ({ items: items.filter(hasSelfLink), hasMore })),
    );
  }

  /**
   * The address is used twice: to fetch the item, and as its self link if the answer has none.
   */
  getItemDetails(selfHref: string): Observable<InboxItemDetails> {
    return this.links.get<InboxItemDetails>(selfHref).pipe(map(detailsOf(selfHref)));
  }

  /**
   * The answer may be null; if it has a status, that is the item's new one.
   */
  submitAction(action: InboxAction, comments: string): Observable<InboxActionResult | null> {
    return this.links.post(action._links?.self?.href ?? '', { comments });
  }

  /**
   * A comment leaves no changed status by which its arrival could be recognized. SecondTries
   * therefore gets, besides the request, a way to read the item again and to pick out the comments
   * with the same text. Author and date form the id, so "ok" written twice on different dates
   * counts as two entries.
   */
  submitComment({ _links }: InboxItem, action: InboxAction, comments: string): Observable<InboxActionResult | null> {
    const { href } = _links.self;
    const submit$ = this.submitAction(action, comments);
    return this.tries.make(
      { href, comments },
      submit$,
      ({ approvers = [] }) =>
        approvers
          .filter(activity => activity.code === COMMENT_ACTION_CODE && isSame(comments, activity.comments))
          .map(({ eeid, date }) => ({ id: `${eeid} ${date}`, status: undefined })),
      this.getItemDetails(href),
    );
  }

  getCommunityBroadcastItemDetails(selfHref: string): Observable<InboxItemDetails> {
    return this.getItemDetails(selfHref);
  }

  /**
   * Notices are answered without a body. A missing link becomes an error of the observable instead
   * of an exception, so callers handle it like a failed request. The map also reduces the response
   * to void.
   */
  submitCommunityBroadcastAction(action: InboxAction): Observable<void> {
    const href = action._links?.self?.href;
    if (!href)
      return throwError(() => new Error('PLInboxApiService: submitCommunityBroadcastAction: action missing self href'));
    return this.links
      .post(href, null)
      .pipe(
        map(() => this.logger.debug('PLInboxApiService: submitCommunityBroadcastAction: success submitting action')),
      );
  }
}

@Injectable({ providedIn: 'root' })
export class UnifiedInboxApiService {
  private readonly gateway = inject(GatewayClient);
  private readonly links = inject(GatewayLinksService);

  /**
   * Uses the same detailsOf as the other service, so pages and effects can treat both kinds of
   * items alike.
   */
  getUnifiedInboxItemDetails(href: string): Observable<InboxItemDetails> {
    return this.links.get<InboxItemDetails>(href).pipe(map(detailsOf(href)));
  }

  /**
   * The reference id goes into the address and only the code into the body. A comment has no place
   * here, which is why the alert for these items doesn't ask for one.
   */
  performUnifiedInboxApiAction(item: InboxItem, code: string): Observable<InboxActionResult | null> {
    return this.gateway.post(
      UNIFIED_INBOX_ACTION_PATH,
      { code },
      { params: { referenceId: item.originalReferenceId ?? '' }, headers: { 'Content-Type': 'application/json' } },
    );
  }
}
