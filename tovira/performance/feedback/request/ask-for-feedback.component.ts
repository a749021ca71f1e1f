/*
 * Previews a topic's questions and leads on to the dialog in which the request is made. Opening
 * the modal starts two independent readings, one for the topic and one for the current user, and
 * the questions appear only when both have delivered. If either is missing once loading ends, or
 * the topic has no current version, the template offers a retry that runs load() again. The modal
 * itself closes only after the request dialog reports success.
 */
import { Component, Input, computed, inject, signal, type OnInit } from '@angular/core';
import { ZuvProgressCircular } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import { PerformanceUserService, type PerformanceUser } from '../../core';
import { Reading } from '../../shared/reading';
import { PerformanceFirstNamePipe } from '../../shared/performance.pipes';
import { contextValues, type FeedbackTopic } from '../feedback-topic';
import { PerformanceFeedbackService } from '../performance-feedback.service';
import { FeedbackPromptListComponent } from '../summary/feedback-prompt-list.component';
import { FeedbackRequestDialogService } from './feedback-request-dialog.service';

/** The modal that shows a topic's questions before the user asks them. It closes with true once a request is sent. */
@Component({
  selector: 'pla-ask-for-feedback',
  imports: [PlaSharedModule, PlaForms, FeedbackPromptListComponent, ZuvProgressCircular],
  template: `
    @let version = topic()?.currentVersion;
    <pla-form hideSubmitButton [title]="version?.name || ('mobile.perf.feedback' | translate)" [subtitle]="context">
      @if ((fetchingTopic$ | async) || (fetchingCurrentUser$ | async)) {
        <zuv-progress-circular size="small" indeterminate [attr.aria-label]="'mobile.app.loading' | translate" />
      } @else if (version && currentUser()) {
        <h2>{{ 'mobile.perf.feedback.aboutYourselfLabel' | translate }}</h2>
        <pla-feedback-prompt-list
          [anonymous]="version.isAnonymous"
          [prompts]="version.prompts"
          [interpolationValues]="interpolationValues()" />
      } @else {
        <pla-list-placeholder showRetry (retry)="load()">{{ 'mobile.core.error' | translate }}</pla-list-placeholder>
      }
      @if (version && currentUser()) {
        <zuv-button slot="actions" expand (zuvMenuTrigger)="onClickAskForFeedback()">
          {{ 'mobile.perf.feedback.askForFeedback' | translate }}
        </zuv-button>
      }
    </pla-form>
  `,
  styleUrl: './step.css',
})
export class AskForFeedbackComponent implements OnInit {
  private readonly performanceFeedbackService = inject(PerformanceFeedbackService);
  private readonly userService = inject(PerformanceUserService);
  private readonly requestDialog = inject(FeedbackRequestDialogService);
  private readonly translate = inject(TranslationService);
  private readonly firstNamePipe = inject(PerformanceFirstNamePipe);
  /**
   * Separate readings, so that each has its own loading state. The template shows the progress
   * circle while either is busy.
   */
  private readonly topicReading = new Reading();
  private readonly userReading = new Reading();
  private readonly submission = new FormSubmission();

  @Input({ required: true }) topicId!: string;
  /** The skill or project. */
  @Input() context?: string;

  /**
   * Null until the reading delivers, and still null after a failure, which is what brings up the
   * retry.
   */
  readonly topic = signal<FeedbackTopic | null>(null);
  readonly fetchingTopic$ = this.topicReading.loading$;
  readonly fetchingCurrentUser$ = this.userReading.loading$;
  protected readonly currentUser = signal<PerformanceUser | null>(null);
  protected readonly interpolationValues = computed(() => ({
    ...contextValues(this.context),
    SUBJECT_FIRST_NAME: this.firstNamePipe.transform(this.currentUser()),
    AUTHOR_FIRST_NAME: this.translate.instant('mobile.perf.feedback.authorPlaceholder'),
  }));

  ngOnInit(): void {
    // Not in the constructor, because Angular sets topicId only after that.
    this.load();
  }

  async onClickAskForFeedback(): Promise<void> {
    // Read once before the wait, so the dialog gets a matching pair and TypeScript can rule out
    // null for both.
    const [topic, initiator] = [this.topic(), this.currentUser()];
    // When the dialog ends without a request, this modal stays open and the user can try again.
    if (topic && initiator && (await this.requestDialog.open({ topic, initiator, context: this.context }))) {
      await this.submission.close(true);
    }
  }

  /**
   * Used for the first load and for the retry. Both readings start again, even if just one of them
   * failed.
   */
  protected load(): void {
    this.topicReading.start(this.performanceFeedbackService.getTopic(this.topicId), topic => this.topic.set(topic));
    this.userReading.start(this.userService.getCurrentUser(), user => this.currentUser.set(user));
  }
}
