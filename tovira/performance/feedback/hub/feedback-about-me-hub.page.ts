/*
 * Shows a few attention cards and the topics to ask about, or sends the user to another page if
 * the permission is missing. load() runs on each visit and after a card was handled; it checks the
 * permission, then reads cards, topics and the person's settings together and fills the signals.
 * Afterwards it asks for the pledge if that is still due. Two flags guard what happens after a
 * wait: isInView against acting on a page that the user has left, and isPledgeSettled against
 * asking twice.
 */
import { Component, inject, signal } from '@angular/core';
import { NavigationDataService } from '@frame/navigation';
import { PlaSharedModule, type AppBarAction } from '@tovira/ui';
import { forkJoin, map, of, switchMap } from 'rxjs';
import { FEEDBACK_PERMISSION, PerformancePermissionService, PerformanceUserService } from '../../core';
import { Reading } from '../../shared/reading';
import type { PersonSettings } from '../feedback-api';
import { FeedbackDialogsService } from '../feedback-dialogs.service';
import type { FeedbackTopic } from '../feedback-topic';
import { PerformanceFeedbackService, type AttentionCard } from '../performance-feedback.service';
import { FeedbackCardCarouselComponent } from '../ui/feedback-card-carousel.component';
import { PerformancePersonService } from './performance-person.service';
import { SelectFeedbackTopicListComponent } from './select-feedback-topic-list.component';

/**
 * Limits the cards that are read, not the total: with 12 cards waiting, the page asks for 5, and
 * totalCards is 12.
 */
const CAROUSEL_SIZE = 5;

/** The way into feedback: what needs the user's attention, and the topics to ask about. */
@Component({
  selector: 'pla-feedback-about-me-hub',
  imports: [PlaSharedModule, FeedbackCardCarouselComponent, SelectFeedbackTopicListComponent],
  template: `
    <ion-header>
      <pla-app-bar defaultHref="/home">
        <ion-title role="heading" aria-level="1" data-automation="feedback-about-me-hub-title">
          <span>{{ 'mobile.perf.feedback' | translate }}</span>
        </ion-title>
      </pla-app-bar>
    </ion-header>
    <ion-content>
      <pla-infinite-list
        [wrapInCard]="false"
        [items]="!!feedbackTopicList()"
        [loading]="showLoading$ | async"
        [error]="reading.error()"
        (refreshData)="load()">
        @if (totalCards()) {
          <pla-section-heading [label]="'mobile.perf.feedback.whatNeedsMyAttention' | translate" [actions]="seeAll" />
          <pla-feedback-card-carousel [cards]="cards()" (cardClicked)="selectCard($event.card)" />
        } @else {
          <p class="pla-note">{{ 'mobile.perf.feedback.nothingNeedsAttention' | translate }}</p>
        }
        <select-feedback-topic-list [feedbackTopicList]="feedbackTopicList()" />
      </pla-infinite-list>
    </ion-content>
  `,
})
export class FeedbackAboutMeHubPage {
  private readonly userService = inject(PerformanceUserService);
  private readonly personService = inject(PerformancePersonService);
  private readonly performancePermissionService = inject(PerformancePermissionService);
  private readonly performanceFeedbackService = inject(PerformanceFeedbackService);
  private readonly dialogs = inject(FeedbackDialogsService);
  private readonly nav = inject(NavigationDataService);
  private isInView = true;
  /** The pledge is open, or agreed to; the gateway may not know that yet. */
  private isPledgeSettled = false;

  protected readonly reading = new Reading();
  protected readonly seeAll: AppBarAction[] = [
    {
      label: { translationKey: 'pellora.ViewAll' },
      isPrimary: true,
      daKey: 'feedback-what-needs-attention-see-all',
      handler: () => this.nav.forward('FeedbackAttentionPage'),
    },
  ];

  readonly showLoading$ = this.reading.loading$;
  readonly totalCards = signal(0);
  readonly cards = signal<AttentionCard[]>([]);
  /**
   * Null until the first load succeeds. An empty list counts as loaded, since an empty array is
   * truthy.
   */
  readonly feedbackTopicList = signal<FeedbackTopic[] | null>(null);

  ionViewWillEnter(): void {
    this.isInView = true;
    this.load();
  }

  ionViewWillLeave(): void {
    this.isInView = false;
  }

  protected async selectCard(card: AttentionCard): Promise<void> {
    if (await this.dialogs.openCard(card)) this.load();
  }

  protected load(): void {
    // forkJoin gives nothing until all three have arrived, and fails as a whole if one fails, so
    // the signals are never filled from a partial reading.
    const content$ = forkJoin({
      attention: this.performanceFeedbackService.getAttentionCards(0, CAROUSEL_SIZE),
      topics: this.performanceFeedbackService.getTopics(),
      person: this.userService
        .getCurrentUser()
        .pipe(
          switchMap(({ id }) =>
            this.personService.getPersonFeedbackSettingsById(id).pipe(map(settings => ({ id, settings }))),
          ),
        ),
    });
    // content$ is subscribed to only after a positive answer; null stands for a missing
    // permission, not for a failure.
    const allowedContent$ = this.performancePermissionService
      .currentUserHasPermission(FEEDBACK_PERMISSION)
      .pipe(switchMap(isAllowed => (isAllowed ? content$ : of(null))));
    this.reading.start(allowedContent$, content => {
      if (!content) {
        // The answer may come after the user has left, and then mustn't navigate. replaceUrl takes
        // this page out of the history, so that going back doesn't lead here and on again.
        if (this.isInView) this.nav.forward('FeedbackAboutMeNoAccessPage', { replaceUrl: true });
        return;
      }
      this.totalCards.set(content.attention.page.totalElements);
      this.cards.set(content.attention.items);
      this.feedbackTopicList.set(content.topics);
      // Not awaited, so the content is there while the dialog waits for an answer.
      void this.askForPledge(content.person.id, content.person.settings);
    });
  }

  private async askForPledge(userId: string, settings: PersonSettings): Promise<void> {
    if (settings.feedbackSettings?.confirmedPledge || this.isPledgeSettled || !this.isInView) return;
    // Set before the wait, so that a second load while the dialog is open doesn't open another.
    // Agreement leaves it true, even if the next settings still lack confirmedPledge; a refusal
    // sets it back to false, and the next load asks again.
    this.isPledgeSettled = true;
    let hasAgreed = false;
    try {
      hasAgreed = await this.dialogs.showPledge(userId, !!settings.id);
    } finally {
      // Also if the dialog couldn't be loaded: the next visit tries again.
      this.isPledgeSettled = hasAgreed;
    }
  }
}
