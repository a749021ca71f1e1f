/*
 * Presents the answers to one request together with where it stands in time, and lets the user
 * extend the due date, ask again or expand long lists of answers. What is shown derives from the
 * inputs through computed signals; the component itself keeps just the expansion and whether a
 * prolongation is running. A new due date is saved first and then emitted, which leaves it to the
 * parent to update `feedback`. Asking again loads the topic, opens the request wizard with it and
 * then shows the new feedback.
 */
import { Component, computed, inject, input, output, signal } from '@angular/core';
import { ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { injectPage } from '@frame/navigation';
import { AppBarActionService, PlaSharedModule, ToastService, changeFailureKey, dayOfInstant, isoDay } from '@tovira/ui';
import { Subject, exhaustMap, firstValueFrom } from 'rxjs';
import { TimeDisplayService, type PerformanceUser } from '../../core';
import { dueTimeOf } from '../../shared/due-time';
import type { InterpolationValues } from '../../shared/performance.pipes';
import { isOutstanding, type Feedback, type PromptWithResponses } from '../feedback';
import { FeedbackDialogsService } from '../feedback-dialogs.service';
import { FeedbackDateOption, PromptResponseTypeEnum } from '../feedback-enums';
import { PerformanceFeedbackService } from '../performance-feedback.service';
import { dayOfOption } from '../request/date-options';
import { FeedbackRequestDialogService } from '../request/feedback-request-dialog.service';
import { FEW_ANSWERS } from './answers-view';
import { FeedbackRatingScaleComponent } from './rating-scale.component';
import { FeedbackUnstructuredComponent } from './unstructured.component';

/**
 * The order here is the order in the action sheet. prolong() has dayOfOption() turn the option
 * into a day.
 */
const PROLONGATIONS = [
  { option: FeedbackDateOption.ONE_MORE_DAY, translationKey: 'mobile.perf.feedback.dates.oneMoreDay' },
  { option: FeedbackDateOption.ONE_MORE_WEEK, translationKey: 'mobile.perf.feedback.dates.oneMoreWeek' },
];

/** The answers to a request, question by question. */
@Component({
  selector: 'pla-feedback-request-summary',
  imports: [PlaSharedModule, FeedbackRatingScaleComponent, FeedbackUnstructuredComponent],
  templateUrl: './feedback-request-summary.component.html',
  styles: `
    h2 {
      margin: 0 0 var(--zuv_ref_spacing_04);
      font-size: 1.25rem;
      font-weight: 600;
      overflow-wrap: anywhere;
    }

    .when {
      margin: 0;
      color: var(--pla-quiet);
    }

    .pla-padded .pla-buttons {
      justify-content: start;
      margin: 12px 0 0;
    }

    .pla-buttons:empty {
      display: none;
    }
  `,
})
export class FeedbackRequestSummaryComponent {
  private readonly timeDisplayService = inject(TimeDisplayService);
  private readonly performanceFeedbackService = inject(PerformanceFeedbackService);
  private readonly dialogs = inject(FeedbackDialogsService);
  private readonly requestDialog = inject(FeedbackRequestDialogService);
  private readonly translation = inject(TranslationService);
  private readonly sheets = inject(AppBarActionService);
  private readonly toasts = inject(ToastService);
  private readonly page = injectPage();

  readonly feedback = input.required<Feedback>();
  readonly promptsWithResponses = input<readonly PromptWithResponses[]>([]);
  readonly interpolationValues = input<InterpolationValues | null>();
  readonly currentPerson = input<PerformanceUser | null>();
  /** The topics that can still be asked about. */
  readonly availableFeedbackTopicIds = input<readonly string[]>([]);
  readonly changedDueDate = output<string>();

  readonly askAgainStepper$ = new Subject<void>();
  readonly showAllDetails = signal(false);
  /**
   * Needs at least two questions that can collapse: with 5, 2 and 4 answers, two exceed the limit
   * of 3 and the button shows; with 5, 2 and 3 only one does, and its own button is enough.
   */
  readonly showToggleAllDetailsButton = computed(
    () => this.promptsWithResponses().filter(({ responses }) => responses.length > FEW_ANSWERS).length > 1,
  );

  protected readonly PromptResponseTypeEnum = PromptResponseTypeEnum;
  protected readonly isProlonging = signal(false);
  /**
   * False if there are no requests at all, since some() is false for an empty array; `when` then
   * treats the feedback as completed, unless it is cancelled.
   */
  protected readonly isWaiting = computed(() => this.feedback().requests.some(isOutstanding));
  protected readonly canAskAgain = computed(
    () => !!this.currentPerson() && this.availableFeedbackTopicIds().includes(this.feedback().topic.id),
  );
  /**
   * The first state that fits wins: cancelled, completed, not yet started, and finally due or
   * overdue. Cancellation has to come first, because the later checks do not look at it.
   */
  protected readonly when = computed(() => {
    const feedback = this.feedback();
    if (feedback.isCancelled) return { key: 'mobile.common.canceled', date: '' };
    const relative = (time: string | undefined) => this.timeDisplayService.getEventTimeDiff(time);
    if (!this.isWaiting()) {
      // map() creates a new array, so sort() does not reorder the input. Sorting as text puts the
      // latest time last as long as the timestamps share one ISO format. Without requests, the due
      // date stands in.
      const lastChange = feedback.requests
        .map(({ updatedAt }) => updatedAt)
        .sort()
        .at(-1);
      return { key: 'mobile.perf.feedback.completedDate', date: relative(lastChange ?? feedback.dueAt) };
    }
    // Compares days and not times, so a start later today already counts as started.
    if (dayOfInstant(feedback.startAt) > isoDay())
      return { key: 'mobile.perf.feedback.startDate', date: relative(feedback.startAt) };
    const isOverDue = this.timeDisplayService.isOverDue(feedback.dueAt);
    return {
      key: isOverDue ? 'mobile.perf.feedback.wasDueDate' : 'mobile.perf.feedback.dueDate',
      date: feedback.dueDate(),
    };
  });
  /** By the question's index; the others follow `showAllDetails`. */
  private readonly details = signal<Record<number, boolean | undefined>>({});

  constructor() {
    // exhaustMap ignores further events until askAgain() has settled, so repeated taps do not open
    // a second wizard.
    this.askAgainStepper$.pipe(exhaustMap(() => this.askAgain())).subscribe();
  }

  getShowDetails(index: number): boolean {
    // Uses ?? and not ||, because a stored false has to win over showAllDetails.
    return this.details()[index] ?? this.showAllDetails();
  }

  toggleDetails(index: number, show: boolean): void {
    // Builds a new record, because a signal compares by identity and would not notice a change
    // inside the old one.
    this.details.update(details => ({ ...details, [index]: show }));
  }

  toggleAllDetails(): void {
    this.showAllDetails.update(show => !show);
    // Drops the individual choices so that the switch reaches every question. After
    // toggleDetails(1, false), the question with index 1 would otherwise stay closed when all are
    // opened.
    this.details.set({});
  }

  protected offerMoreTime(): void {
    void this.sheets.showActionSheet(
      PROLONGATIONS.map(({ option, translationKey }) => ({
        label: { translationKey },
        handler: () => this.prolong(option),
      })),
      this.translation.instant('mobile.perf.feedback.dates.giveMoreTime'),
    );
  }

  /** For an overdue request, the extra time counts from today. */
  private async prolong(option: FeedbackDateOption): Promise<void> {
    // Read once at the start, so that the id and the old due date belong to the same feedback.
    const { id, dueAt: oldDueAt } = this.feedback();
    const from = this.timeDisplayService.isOverDue(oldDueAt) ? isoDay() : dayOfInstant(oldDueAt);
    // Keeps the starting day itself if the option yields none, so dueTimeOf() gets a day in either
    // case.
    const dueAt = dueTimeOf(dayOfOption({ option }, from) ?? from);
    this.isProlonging.set(true);
    try {
      await firstValueFrom(this.performanceFeedbackService.changeDueDate(id, dueAt));
      // Reached only after the change has succeeded; a failure goes to the toast and the parent
      // hears nothing.
      this.changedDueDate.emit(dueAt);
    } catch (error) {
      const translationKey = changeFailureKey(error, 'mobile.perf.feedback.dates.failed');
      this.toasts.showToastLocalized({ header: this.feedback().title, translationKey, type: ToastType.Danger });
    } finally {
      // Runs after success and failure alike, so the flag cannot stay set once the call has ended.
      this.isProlonging.set(false);
    }
  }

  /** With the topic's current questions, which may differ from this request's. */
  private async askAgain(): Promise<void> {
    const [{ topic: asked, contextName: context }, initiator] = [this.feedback(), this.currentPerson()];
    if (!initiator) return;
    const topic$ = this.performanceFeedbackService.getTopic(asked.id);
    // The draft is handed over as a promise, so the topic is already loading while the wizard
    // opens.
    const draft = firstValueFrom(topic$).then(topic => ({ topic, initiator, context }));
    const id = await this.requestDialog.open(draft);
    // Without an id nothing was sent. The user may also have left the page in the meantime, and
    // then the new feedback must not open over another one.
    if (id && this.page.isShown()) this.dialogs.showFeedback(id);
  }
}
