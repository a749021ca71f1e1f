/*
 * Lets the user search the contexts of a topic and ask about a known or a new one. The topic id
 * comes from the route; the contexts are read page by page through a PagedQuery, which takes in
 * the search text of the moment. Typing, entering the page and an event of requested$ each load
 * the list again. On asking, the typed text is matched with the loaded rows before it goes to the
 * dialog.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { ActivatedRoute } from '@angular/router';
import { TranslationService } from '@frame/language';
import { PlaSharedModule, SEARCH_DEBOUNCE_TIME } from '@tovira/ui';
import { NEVER, Subject, debounceTime, map, merge, switchMap, take } from 'rxjs';
import { PagedQuery, PerformanceUserService, TimeDisplayService } from '../../core';
import { Reading } from '../../shared/reading';
import { MAX_CONTEXT_LENGTH } from '../feedback-api';
import { FeedbackDialogsService } from '../feedback-dialogs.service';
import { FeedbackSubjectType } from '../feedback-enums';
import { contextKindOf, type FeedbackTopic } from '../feedback-topic';
import { PerformanceFeedbackService } from '../performance-feedback.service';
import { TopicContextSummariesService } from './topic-context-summaries.service';

/** For a skill, and for a project. */
const TOPIC_KEYS = {
  'mobile.perf.feedback.contextListTitle': [
    'mobile.perf.feedback.contextListTitle.skill',
    'mobile.perf.feedback.contextListTitle.project',
  ],
  contextSearch: ['mobile.perf.feedback.contextSearch.skill', 'mobile.perf.feedback.contextSearch.project'],
  noContexts: ['mobile.perf.feedback.noContexts.skill', 'mobile.perf.feedback.noContexts.project'],
  typePlural: ['mobile.perf.feedback.typePlural.skill', 'mobile.perf.feedback.typePlural.project'],
  askAbout: ['mobile.perf.feedback.askAboutSkill', 'mobile.perf.feedback.askAboutProject'],
} as const;

/** Picks the skill or project to ask about: one that was asked about before, or a new one. */
@Component({
  selector: 'pla-feedback-context-form',
  imports: [PlaSharedModule],
  templateUrl: './feedback-context-form.page.html',
  styles: `
    .ask {
      display: flex;
      align-items: center;
      gap: 12px;
      color: var(--ion-color-primary);
    }

    .ask.invalid {
      color: var(--pla-quiet);
    }

    .ask zuv-button {
      min-width: 0;
    }
  `,
})
export class FeedbackContextFormPage {
  protected readonly timeDisplayService = inject(TimeDisplayService);
  protected readonly dialogs = inject(FeedbackDialogsService);
  private readonly performanceFeedbackService = inject(PerformanceFeedbackService);
  private readonly summaries = inject(TopicContextSummariesService);
  private readonly userService = inject(PerformanceUserService);
  private readonly translate = inject(TranslationService);
  private readonly typed$ = new Subject<void>();

  protected readonly MAX_CONTEXT_LENGTH = MAX_CONTEXT_LENGTH;
  protected readonly topicReading = new Reading();
  protected readonly topic = signal<FeedbackTopic | null>(null);
  protected readonly contexts = new PagedQuery(page => this.readContexts(page));

  readonly topicId = inject(ActivatedRoute).snapshot.paramMap.get('topicId') ?? '';
  readonly currentContextSearch = signal('');
  readonly showLoading$ = this.topicReading.loading$;
  readonly topicType = computed(() => this.topic()?.type);
  readonly topicTypePlurali18n = computed(() => this.translate.instant(this.buildTopicI18NKey('typePlural')));
  /** The text becomes a segment of a URL, where "." and ".." have another meaning. */
  readonly isInputInvalid = computed(
    () => !/[\p{L}\p{N}]/u.test(this.currentContextSearch()) || this.currentContextSearch().length > MAX_CONTEXT_LENGTH,
  );

  constructor() {
    // Only typing is debounced; requested$ loads the list at once. Entering the page calls load()
    // and doesn't pass through here.
    merge(this.typed$.pipe(debounceTime(SEARCH_DEBOUNCE_TIME)), this.performanceFeedbackService.requested$)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.contexts.load());
  }

  ionViewWillEnter(): void {
    this.load();
  }

  /**
   * Whatever is not a skill gets the wording for projects. For a skill, 'askAbout' gives
   * 'mobile.perf.feedback.askAboutSkill'.
   */
  buildTopicI18NKey(key: keyof typeof TOPIC_KEYS): string {
    return TOPIC_KEYS[key][contextKindOf(this.topicType()) === 'skill' ? 0 : 1];
  }

  navigateToTopicDetails(): void {
    const [topic, typed] = [this.topic(), this.currentContextSearch()];
    // ".." has neither a letter nor a digit and is refused, whereas "C++" passes.
    if (!topic || this.isInputInvalid()) return;
    // Case is ignored and the spelling of the list wins: with "Baking" in the rows, typing
    // "baking" asks about "Baking". A context on a page that isn't loaded yet isn't found here,
    // and the typed spelling is used.
    const known = this.contexts.rows().find(({ context }) => context.toLowerCase() === typed.toLowerCase());
    void this.dialogs.askAbout(topic, known?.context ?? typed);
  }

  protected search(text: string): void {
    // "bread   rolls " becomes "bread rolls". Set before typed$ emits, so that the load after the
    // pause reads the new text.
    this.currentContextSearch.set(text.trim().replace(/\s+/g, ' '));
    this.typed$.next();
  }

  protected load(): void {
    // The contexts are read on each visit, the topic only until it is there; after a failed
    // reading of the topic, the next call tries again.
    this.contexts.load();
    if (this.topic()) return;
    this.topicReading.start(this.performanceFeedbackService.getTopic(this.topicId), topic => this.topic.set(topic));
  }

  private readContexts(page: number) {
    // The query is built once the user's id is there and takes in the search text at that moment.
    // take(1) ends the stream with the first result.
    return this.userService.getCurrentUser().pipe(
      map(({ id }) =>
        this.summaries.getTopicContextSummariesQuery(
          id,
          FeedbackSubjectType.PERSON,
          this.topicId,
          String(page),
          undefined,
          this.currentContextSearch(),
        ),
      ),
      switchMap(query => this.summaries.getTopicContextSummaries(query, NEVER)),
      take(1),
      map(({ items, page }) => {
        // A result without page data becomes an error rather than passing for an empty list;
        // absent items alone do count as empty.
        if (!page) throw new Error('The contexts of the topic could not be read.');
        // The text of the context serves as the id of its row.
        return { rows: (items ?? []).map(item => ({ ...item, id: item.context })), page };
      }),
    );
  }
}
