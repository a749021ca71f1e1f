/*
 * Lists the feedback that the user has requested on the topic in the route, with the newest
 * request set apart from the earlier ones. Two reads run side by side: the paged list, and the
 * topic with the current user, which together form the draft for a new request. The draft decides
 * whether the ask button appears and adds the topic type to the title. Entering the page, pulling
 * to refresh and a newly made request all go through the same refresh.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { ZuvLabel } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { PlaSharedModule, dayOfInstant, isoDay } from '@tovira/ui';
import { forkJoin, map } from 'rxjs';
import { PagedQuery, PerformanceUserService, TimeDisplayService } from '../../core';
import { Reading } from '../../shared/reading';
import type { RequestedFeedback } from '../feedback-api';
import { FeedbackDialogsService } from '../feedback-dialogs.service';
import { contextKindOf } from '../feedback-topic';
import { PerformanceFeedbackService } from '../performance-feedback.service';
import { FeedbackRequestDialogService } from '../request/feedback-request-dialog.service';
import type { FeedbackDraft } from '../request/feedback-request-wizard.component';

/**
 * The route's parameters are cast to this type without a check. Without a context, the list covers
 * the whole topic.
 */
interface PathParams {
  topicId: string;
  topicName?: string;
  context?: string;
}

/**
 * Other kinds of topic have no entry, and the title then leaves the type out.
 */
const TYPE_KEYS = { skill: 'mobile.perf.feedback.type.skill', project: 'mobile.perf.feedback.type.project' };

/** The user's earlier requests on a topic, or on one skill or project of it. */
@Component({
  selector: 'pla-feedback-details-list',
  imports: [PlaSharedModule, ZuvLabel],
  template: `
    <ion-header>
      <pla-app-bar [defaultHref]="'/feedback-about-me' + getPath()" [pageTitle]="title()" />
    </ion-header>
    <ion-content>
      @if (showLoading$ | async) {
        <pla-list-spinner />
      } @else {
        @if (draft()) {
          <div class="pla-buttons">
            <zuv-button (zuvMenuTrigger)="ask()">{{ 'mobile.perf.feedback.askForFeedback' | translate }}</zuv-button>
          </div>
        }
        <pla-infinite-list
          lblEmptyToken="mobile.search.noResultsMessage"
          lblErrorToken="mobile.core.error"
          [wrapInCard]="false"
          [items]="feedbackList()"
          [loading]="searchLoading$ | async"
          [error]="list.error()"
          [hasMore]="hasMoreFeedback()"
          (loadMore)="loadNextPage()"
          (reload)="searchRefresh()"
          (refreshData)="searchRefresh()">
          @for (group of groups(); track group.label; let isLatest = $first) {
            @if (group.entries.length) {
              <pla-section-heading [label]="group.label | translate" />
              <div class="pla-surface pla-divided" role="list">
                @for (entry of group.entries; track $index) {
                  @let count = { completed: getCompletedResponses(entry.requests), total: entry.requests.length };
                  <zuv-list-item
                    [attr.data-automation]="isLatest ? 'feedback-latest' : 'feedback-card-' + $index"
                    (zuvListItemClicked)="selectFeedback(entry)">
                    @let when = whenSent(entry);
                    <zuv-label class="zuv-line-primary">{{ when.key | translate: when }}</zuv-label>
                    <zuv-label class="zuv-line-secondary">{{
                      'mobile.perf.feedback.fractional.responses' | translate: count
                    }}</zuv-label>
                    <zuv-icon slot="right" name="menu-caret-right" flipRtl />
                  </zuv-list-item>
                }
              </div>
            }
          }
        </pla-infinite-list>
      }
    </ion-content>
  `,
})
export class FeedbackDetailsListPage {
  protected readonly timeDisplayService = inject(TimeDisplayService);
  private readonly performanceFeedbackService = inject(PerformanceFeedbackService);
  private readonly userService = inject(PerformanceUserService);
  private readonly translate = inject(TranslationService);
  private readonly dialogs = inject(FeedbackDialogsService);
  private readonly requestDialog = inject(FeedbackRequestDialogService);
  /**
   * Kept apart from the state of the list, so that a topic that fails to load takes away the ask
   * button but not the earlier requests.
   */
  private readonly topicReading = new Reading();
  /**
   * A snapshot, read once when the page is created. Later parameter changes on the same instance
   * would not be seen.
   */
  readonly pathParams = inject(ActivatedRoute).snapshot.params as PathParams;

  /**
   * The query asks for one page at a time, and the service's `items` are renamed to the `rows`
   * that it works with.
   */
  protected readonly list = new PagedQuery(page => {
    const { topicId, context } = this.pathParams;
    return this.performanceFeedbackService
      .getRequestedFeedback(topicId, context, page)
      .pipe(map(({ items, page }) => ({ rows: items, page })));
  });
  /** Null if the topic is no longer offered, or couldn't be loaded. */
  protected readonly draft = signal<FeedbackDraft | null>(null);

  readonly feedbackList = this.list.rows;
  readonly searchLoading$ = this.list.loading$;
  readonly hasMoreFeedback = this.list.hasMore;
  /**
   * The full-page spinner is for the first visit: once there are rows, a new topic read leaves
   * them on screen. The rows are looked at when the loading state changes, not when the rows
   * themselves do.
   */
  readonly showLoading$ = this.topicReading.loading$.pipe(map(loading => loading && !this.feedbackList().length));
  /**
   * Undefined until the draft is there, so the title first appears without the type.
   */
  readonly topicTypeKey = computed(() => {
    const kind = contextKindOf(this.draft()?.topic.type);
    return kind && TYPE_KEYS[kind];
  });

  /**
   * Joins whatever parts are known. For the context "Baking" of a skill topic without a topic
   * name, it is "Baking" at first and "Baking · Skill" once the topic has loaded.
   */
  protected readonly title = computed(() => {
    const typeKey = this.topicTypeKey();
    const { context, topicName } = this.pathParams;
    return [context, typeKey && this.translate.instant(typeKey), topicName].filter(Boolean).join(' · ');
  });
  /**
   * Relies on the rows arriving newest first, since nothing is sorted here. With one row the
   * second group is empty, and the template skips empty groups.
   */
  protected readonly groups = computed(() => [
    { label: 'mobile.perf.feedback.past.latest', entries: this.feedbackList().slice(0, 1) },
    { label: 'mobile.perf.feedback.past.earlier', entries: this.feedbackList().slice(1) },
  ]);

  constructor() {
    // Shows a new request without leaving the page. `takeUntilDestroyed` finds the page's lifetime
    // by injection, so without an argument it has to be called in the constructor or a field
    // initializer.
    this.performanceFeedbackService.requested$.pipe(takeUntilDestroyed()).subscribe(() => this.searchRefresh());
  }

  /**
   * Ionic keeps pages alive in its stack and calls this on each return, when the constructor
   * doesn't run again.
   */
  ionViewWillEnter(): void {
    this.searchRefresh();
  }

  /**
   * The end of the back link: a context leads back to the topic's contexts, a whole topic to the
   * plain overview. The id is encoded because a slash in it would otherwise split the path.
   */
  getPath(): string {
    const { topicId, context } = this.pathParams;
    return context ? `/topic/${encodeURIComponent(topicId)}/contexts` : '';
  }

  loadNextPage(): void {
    this.list.loadMore();
  }

  searchRefresh(): void {
    const { topicId, context } = this.pathParams;
    this.list.load();
    // The draft is loaded once and then kept. As long as it is null, for example after a failure,
    // each refresh tries again.
    if (this.draft()) return;
    // `forkJoin` gives a result only if both reads succeed, so a draft never lacks its topic or
    // its initiator.
    this.topicReading.start(
      forkJoin([this.performanceFeedbackService.getTopic(topicId), this.userService.getCurrentUser()]),
      ([topic, initiator]) => this.draft.set({ topic, initiator, context }),
    );
  }

  selectFeedback({ id }: RequestedFeedback): void {
    this.dialogs.showFeedback(id);
  }

  getCompletedResponses(requests: RequestedFeedback['requests']): number {
    return this.performanceFeedbackService.getCompletedResponses(requests);
  }

  /** The user can ask today for a request to be sent later. */
  protected whenSent({ createdAt, startAt }: RequestedFeedback): { key: string; date: string } {
    // Compares days, not times: a request that starts later today already counts as sent.
    const isSentLater = dayOfInstant(startAt) > isoDay();
    // The template passes this whole object to the translation, so `date` is also the name of the
    // placeholder. A start on 2099-03-15 gives "Will be sent on 03/15/2099".
    return {
      key: isSentLater ? 'mobile.perf.feedback.startDate' : 'mobile.perf.feedback.past.requested',
      date: this.timeDisplayService.getEventTimeDiff(isSentLater ? startAt : createdAt),
    };
  }

  protected ask(): void {
    const draft = this.draft();
    // The button exists only while there is a draft; the check also satisfies the type.
    if (draft) void this.requestDialog.open(draft);
  }
}

/** Other names of the page. @public */
export {
  FeedbackDetailsListPage as ContextFeedbackDetailsListPage,
  FeedbackDetailsListPage as TopicFeedbackDetailsListPage,
};
