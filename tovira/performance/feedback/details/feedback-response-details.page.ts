/*
 * Shows one round of feedback that the user asked for, and reminds the people who haven't
 * answered. Loading fills a few signals, and what the page shows is computed from them, so a
 * reload needs no further updates. A reminder goes from the dialog through the sending to a toast,
 * and those that couldn't be confirmed are remembered by request id. The next dialog starts from
 * that memory, so people who were already reached are not reminded twice. Anonymous rounds differ
 * throughout: one message goes to all, without names or a note.
 */
import { Component, computed, inject, signal } from '@angular/core';
import { ActivatedRoute } from '@angular/router';
import { ZuvLabel, ZuvList, ZuvProgressCircular } from '@bindings/generated/elements';
import { ToastType } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { oneAtATime } from '@frame/ui/overlays';
import { PlaSharedModule, TextAlertService, ToastService, dayOfInstant, isoDay } from '@tovira/ui';
import { BehaviorSubject, catchError, forkJoin, map, of, type Observable } from 'rxjs';
import { PerformanceUserService, TimeDisplayService, type CurrentPerformanceUser } from '../../core';
import { Reading } from '../../shared/reading';
import { PerformanceFirstNamePipe, PerformanceFullNamePipe } from '../../shared/performance.pipes';
import { hasAnswered, isOutstanding, type Feedback } from '../feedback';
import type { FeedbackRequest } from '../feedback-api';
import { FeedbackType, RequestStatus } from '../feedback-enums';
import { PerformanceFeedbackService } from '../performance-feedback.service';
import { FeedbackRequestSummaryComponent } from '../summary/feedback-request-summary.component';
import { FeedbackResponseDetailsService } from '../summary/feedback-response-details.service';
import { PerformanceNotificationService, type NotificationResult } from './performance-notification.service';

/**
 * The values have to be strings: `segments` is made with `Object.values`, which for a numeric enum
 * would also return the names.
 */
export enum FeedbackResponseSegment {
  Feedback = 'Feedback',
  People = 'People',
}

type Requests = readonly FeedbackRequest[];
/**
 * What the dialog returns, keyed by the name of the input. An anonymous dialog has no input.
 */
type NudgeInputs = Record<string, string | undefined> | undefined;

/** One of the user's requests: what has come back, and the people asked, who can be reminded. */
@Component({
  selector: 'pla-feedback-response-details',
  imports: [
    PlaSharedModule,
    FeedbackRequestSummaryComponent,
    PerformanceFullNamePipe,
    ZuvLabel,
    ZuvList,
    ZuvProgressCircular,
  ],
  templateUrl: './feedback-response-details.page.html',
  styles: '.pla-buttons { align-items: center; justify-content: space-between; }',
})
export class FeedbackResponseDetailsPage {
  protected readonly performanceFeedbackService = inject(PerformanceFeedbackService);
  protected readonly timeDisplayService = inject(TimeDisplayService);
  private readonly feedbackResponseDetailsService = inject(FeedbackResponseDetailsService);
  private readonly userService = inject(PerformanceUserService);
  private readonly notificationService = inject(PerformanceNotificationService);
  private readonly translate = inject(TranslationService);
  private readonly fullNamePipe = inject(PerformanceFullNamePipe);
  private readonly firstNamePipe = inject(PerformanceFirstNamePipe);
  private readonly alerts = inject(TextAlertService);
  private readonly toasts = inject(ToastService);

  readonly FEEDBACK_ID_PARAM = 'feedbackId';
  /**
   * Reads the field above, so it has to stay below it: initializers run in the order in which they
   * are written.
   */
  private readonly feedbackId = inject(ActivatedRoute).snapshot.paramMap.get(this.FEEDBACK_ID_PARAM) ?? '';
  /**
   * Names the text field in the dialog and is the key under which its note is read back, so both
   * sides have to use it.
   */
  readonly NUDGE_TEXT_LABEL = 'nudgeText';

  protected readonly RequestStatus = RequestStatus;
  protected readonly hasAnswered = hasAnswered;
  protected readonly segments = Object.values(FeedbackResponseSegment);
  protected readonly reading = new Reading();
  readonly feedbackLoading$ = this.reading.loading$;
  /** Only before the first response: feedback stays visible while it is reloaded. */
  readonly showLoading$ = this.feedbackLoading$.pipe(map(loading => loading && !this.feedback()));
  readonly selectedSegment$ = new BehaviorSubject(FeedbackResponseSegment.Feedback);

  /**
   * Null until the first load succeeds. The computed values below then fall back to empty lists or
   * false.
   */
  readonly feedback = signal<Feedback | null>(null);
  readonly currentUser = signal<CurrentPerformanceUser | null>(null);
  readonly availableFeedbackTopicIds = signal<string[]>([]);
  readonly feedbackRequests = computed(() => this.feedback()?.requests ?? []);
  /** Without those of people who have left. In anonymous feedback, no request has an author. */
  readonly outstandingRequests = computed(() =>
    this.feedbackRequests().filter(request => isOutstanding(request) && (request.author || this.isAnonymous())),
  );
  /**
   * Used by `outstandingRequests` above its own declaration, which works because a computed value
   * runs only when it is read.
   */
  readonly isAnonymous = computed(() => !!this.feedback()?.isAnonymous);
  readonly topicType = computed(() => this.feedback()?.topic.type);
  /**
   * Hidden for a count of 0 as well as before loading.
   */
  readonly showCanceledCount = computed(() => !!this.feedback()?.canceledRequests);
  /** Nobody is reminded of a request that they haven't received yet. */
  protected readonly hasStarted = computed(() => dayOfInstant(this.feedback()?.startAt ?? new Date()) <= isoDay());
  /** Whether people can be reminded ("nudged"): once the request has started, and while somebody hasn't answered. */
  readonly allowNudge = computed(() => this.hasStarted() && this.outstandingRequests().length > 0);
  readonly authorsWithRequests = this.fromFeedback(all =>
    this.feedbackResponseDetailsService.getAuthorsWithRequests(all),
  );
  readonly promptsWithResponses = this.fromFeedback(all =>
    this.feedbackResponseDetailsService.getPromptsWithResponses(all),
  );
  /**
   * The author's name comes last, so the neutral placeholder wins over a value that the feedback
   * may bring along.
   */
  readonly interpolationValues = computed(() => ({
    ...this.feedback()?.interpolationValues,
    AUTHOR_FIRST_NAME: this.translate.instant('mobile.perf.feedback.authorPlaceholder'),
  }));

  /** The requests whose reminders are being sent. */
  protected readonly nudging = signal<string[]>([]);
  /**
   * The notes of the reminders that couldn't be confirmed, by request id. The next try leaves out those that have been
   * sent.
   */
  private readonly unconfirmed = new Map<string, string | undefined>();

  /**
   * Ionic calls this on each return to the page, so answers that came in meanwhile appear.
   */
  ionViewWillEnter(): void {
    this.load();
  }

  /**
   * The new date isn't taken from the event but read again with the rest of the feedback. The
   * toast comes first and uses the title already loaded.
   */
  onChangedDueDate(_dueAt: string): void {
    this.toasts.showToastLocalized({
      header: this.feedback()?.title,
      translationKey: 'mobile.perf.feedback.dates.changed',
      type: ToastType.Success,
    });
    this.load();
  }

  /**
   * Asks for confirmation and then sends. It resolves once the dialog is closed, not once the
   * reminders are answered; `nudging` covers the time after that.
   */
  readonly onNudge = oneAtATime(async (wanted: Requests) => {
    // Tests with `has`, because a note may have been kept as undefined.
    const missing = wanted.filter(({ requestId }) => this.unconfirmed.has(requestId));
    // If a reminder to Cy arrived and one to Di didn't, a new try for both goes to Di alone. A try
    // for Cy alone finds nothing missing and goes ahead as asked.
    const requests = missing.length ? missing : wanted;
    const message = this.translate.instant('mobile.perf.feedback.header.note');
    // One note serves all the requests of the dialog. If several are being repeated, it is the one
    // kept for the first of them.
    const note = {
      name: this.NUDGE_TEXT_LABEL,
      value: this.unconfirmed.get(requests[0]?.requestId) ?? this.getNudgeDefaultMessage(),
      attributes: { 'aria-label': message, rows: 5 },
    };
    // An anonymous round gets a plain confirmation without a text field, as its reminder carries
    // no note.
    const alert = await this.alerts.create({
      header: this.buildNudgeHeader(requests),
      ...(!this.isAnonymous() && { message, inputs: [{ ...note, type: 'textarea' as const }] }),
      buttons: [
        { text: this.translate.instant('mobile.common.cancel'), role: 'cancel' },
        { text: this.translate.instant('mobile.perf.feedback.nudge'), role: 'confirm' },
      ],
    });
    // Registered before the dialog is presented, so that even a very quick dismissal is noticed.
    const dismissal = alert.onDidDismiss<{ values?: NudgeInputs }>();
    await alert.present();
    const { role, data } = await dismissal;
    // Closing the dialog in another way, such as by its backdrop, has a different role and sends
    // nothing.
    if (role === 'confirm') this.sendNudges(requests, data?.values);
  });

  sendNudgeNotification({ author, requestId }: FeedbackRequest, inputs: NudgeInputs): Observable<NotificationResult> {
    const user = this.currentUser();
    // Null means "not confirmed". It has to be emitted: `forkJoin` gives no results at all if one
    // of its sources completes without a value.
    if (!author || !user) return of(null);
    // A note of nothing but spaces is trimmed to nothing and replaced by the default.
    return this.notificationService.sendNudgeNotification(
      author.customFields?.ORVENTA_DIRECTORY_FIELD?.email ?? null,
      author.id,
      inputs?.[this.NUDGE_TEXT_LABEL]?.trim() || this.getNudgeDefaultMessage(),
      this.fullNamePipe.transform(user),
      // The gateway fills in the host.
      `\${host}/performance/feedback-response/${requestId}?t=${user.businessId}`,
    );
  }

  /**
   * Takes the array apart by its length and first element. `first` is undefined for an empty
   * array, so the length is checked before it is used.
   */
  buildNudgeHeader({ length: number, 0: first }: Requests): string {
    if (number > 1) return this.translate.instant('mobile.perf.feedback.nudge.multiple', { number });
    if (!number) return '';
    return this.isAnonymous()
      ? this.translate.instant('mobile.perf.feedback.nudge.single.anonymous')
      : this.translate.instant('mobile.perf.feedback.nudge.single', {
          name: this.firstNamePipe.transform(first.author),
        });
  }

  /**
   * Uses the full name where the dialog's header uses the first: "Nudge Di" is followed by "You
   * nudged Di Lee".
   */
  buildNudgeToastMessage({ length: number, 0: first }: Requests): string {
    if (number > 1) return this.translate.instant('mobile.perf.feedback.nudge.success.multiple', { number });
    if (!number) return '';
    return this.isAnonymous()
      ? this.translate.instant('mobile.perf.feedback.nudge.success.single.anonymous', { number })
      : this.translate.instant('mobile.perf.feedback.nudge.success.single', {
          name: this.fullNamePipe.transform(first.author),
        });
  }

  getNudgeDefaultMessage(): string {
    const dueDate = this.feedback()?.dueDate();
    const { skillName, projectName } = this.feedback()?.context ?? {};
    // The type chooses which context name goes into the text. For the skill Baking due on March
    // 15, the note says "on my Baking by March 15"; other types mention just the date.
    switch (this.topicType()) {
      case FeedbackType.SKILL_FEEDBACK_FIRST_PERSON:
        return this.translate.instant('mobile.perf.feedback.reminder.placeholder.skills', { skillName, dueDate });
      case FeedbackType.PROJECT_ASSESSMENT_FIRST_PERSON:
        return this.translate.instant('mobile.perf.feedback.reminder.placeholder.project', { projectName, dueDate });
      default:
        return this.translate.instant('mobile.perf.feedback.reminder.placeholder.general', { dueDate });
    }
  }

  showNudgeToast(requests: Requests): void {
    this.toasts.showToast({ message: this.buildNudgeToastMessage(requests), type: ToastType.Success });
  }

  showNudgeErrorToast(requests: Requests): void {
    // After an anonymous one, the next try reminds everybody again.
    const canSendMissing = requests.length > 1 && !this.isAnonymous();
    // Only after a named reminder to several people can the next try be limited to those who were
    // missed, so only then does the text say so.
    const translationKey = canSendMissing
      ? 'mobile.perf.feedback.nudge.error.multiple'
      : 'mobile.perf.feedback.nudge.error.single';
    // Names the whole attempt, not just the part that failed: if Di's of two reminders is missing,
    // it still says "Nudge 2 people".
    const header = this.buildNudgeHeader(requests);
    this.toasts.showToastLocalized({ header, translationKey, type: ToastType.Danger });
  }

  private sendNudges(requests: Requests, inputs: NudgeInputs): void {
    // An anonymous reminder is one message to all, and has one result.
    const isAnonymous = this.isAnonymous();
    // Named results come in the order of `requests`, which the loop below relies on to match them
    // by index.
    const sendings = isAnonymous
      ? [this.notificationService.sendAnonymousNudgeNotification(this.feedbackId)]
      : requests.map(request => this.sendNudgeNotification(request, inputs));
    this.nudging.set(requests.map(({ requestId }) => requestId));
    // Waits for the last answer before showing one toast for all. A failure has to arrive as null:
    // an error would skip this callback and leave `nudging` filled.
    forkJoin(sendings).subscribe(results => {
      this.nudging.set([]);
      for (const [index, { requestId }] of requests.entries()) {
        // An anonymous round has one result, at index 0, which applies to each of its requests.
        // Success also removes an entry left by an earlier try.
        if (results[isAnonymous ? 0 : index]) this.unconfirmed.delete(requestId);
        else this.unconfirmed.set(requestId, inputs?.[this.NUDGE_TEXT_LABEL]);
      }
      // A single missing confirmation is enough for the error toast, even if the others arrived.
      if (results.includes(null)) this.showNudgeErrorToast(requests);
      else this.showNudgeToast(requests);
    });
  }

  protected load(): void {
    // The feedback and the user are both required: if either fails, there is no result and the
    // signals keep their old values. Failing topics merely become an empty list.
    const all$ = forkJoin([
      this.performanceFeedbackService.getFeedback(this.feedbackId),
      this.userService.getCurrentUser(),
      // Only "ask again" needs them.
      this.performanceFeedbackService.getTopics().pipe(catchError(() => of([]))),
    ]);
    this.reading.start(all$, ([feedback, user, topics]) => {
      this.feedback.set(feedback);
      this.currentUser.set(user);
      this.availableFeedbackTopicIds.set(topics.map(({ id }) => id));
    });
  }

  /**
   * Lets the row lists share one rule: no rows until there is feedback, and new ones whenever it
   * is replaced.
   */
  private fromFeedback<Row>(rowsOf: (feedback: Feedback) => Row[]) {
    return computed(() => {
      const feedback = this.feedback();
      return feedback ? rowsOf(feedback) : [];
    });
  }
}
