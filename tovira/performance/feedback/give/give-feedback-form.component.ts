import { Component, ElementRef, Input, computed, inject, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed, toObservable } from '@angular/core/rxjs-interop';
import { FormControl, FormRecord, Validators } from '@angular/forms';
import { LoggerService, ToastType } from '@frame/contracts';
import { ModalController } from '@frame/ui/overlays';
import { PlaForms, PlaSharedModule, ToastService } from '@tovira/ui';
import {
  BehaviorSubject,
  EMPTY,
  catchError,
  combineLatest,
  distinctUntilChanged,
  firstValueFrom,
  forkJoin,
  map,
  switchMap,
  throwError,
  timer,
  type Observable,
} from 'rxjs';
import { PerformanceUserService } from '../../core';
import { Reading } from '../../shared/loading';
import { PerformanceFirstNamePipe, PerformanceFullNamePipe } from '../../shared/performance.pipes';
import { DISCARD, injectConfirm } from '../../shared/confirm';
import { isOutstanding, type Feedback } from '../feedback';
import type { FlaggedWords, PromptAnswer } from '../feedback-api';
import { FeedbackStatus, InterpolationValueKey, PromptResponseTypeEnum, RequestStatus } from '../feedback-enums';
import { PerformanceFeedbackService } from '../performance-feedback.service';
import { LongTextComponent } from '../ui/long-text.component';
import { RatingQuestionComponent } from '../ui/rating-question.component';
import { markWords } from '../ui/text-area-highlight.component';
import { TenantConfig, TenantConfigService } from './tenant-config.service';
import { ToxicWordsService } from './toxic-words.service';

/** Milliseconds after the last letter. */
const CHECK_DELAY = 600;

const SEND_DESPITE_WARNING = {
  header: 'mobile.perf.feedback.words.confirm.header',
  message: 'mobile.perf.feedback.words.warned',
  no: 'mobile.perf.feedback.discard.keepEditing',
  yes: 'mobile.perf.feedback.words.confirm.send',
};

/** The modal in which somebody answers a request. It closes with true when the request needs no more answer. */
@Component({
  selector: 'pla-give-feedback-form',
  imports: [PlaSharedModule, PlaForms, LongTextComponent, PerformanceFullNamePipe, RatingQuestionComponent],
  templateUrl: './give-feedback-form.component.html',
  styles: `
    .intro {
      margin-bottom: var(--zuv_ref_spacing_24);
    }

    .intro p {
      margin: var(--zuv_ref_spacing_04) 0;
      color: var(--pla-quiet);
      line-height: 1.4;
    }

    .intro h2 {
      margin: 0;
      font-size: 1.25rem;
      overflow-wrap: anywhere;
    }

    .question {
      margin-bottom: 28px;
    }
  `,
})
export class GiveFeedbackFormComponent implements OnInit {
  private readonly logger = inject(LoggerService);
  private readonly performanceFeedbackService = inject(PerformanceFeedbackService);
  private readonly userService = inject(PerformanceUserService);
  private readonly tenantConfigService = inject(TenantConfigService);
  private readonly toxicWordsService = inject(ToxicWordsService);
  private readonly firstNamePipe = inject(PerformanceFirstNamePipe);
  private readonly modals = inject(ModalController);
  private readonly toasts = inject(ToastService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly confirm = injectConfirm();

  @Input({ required: true }) requestId!: string;

  protected readonly PromptResponseTypeEnum = PromptResponseTypeEnum;
  protected readonly closeAction = [{ label: { value: 'Close' }, handler: () => this.dismiss() }];
  protected readonly reading = new Reading();
  protected readonly form = new FormRecord<FormControl<string | number | null>>({});
  protected readonly feedback = signal<Feedback | null>(null);
  protected readonly state = signal<'open' | 'cancelled' | 'closed'>('open');
  protected readonly tenantConfig = signal(new TenantConfig());
  protected readonly showsErrors = signal(false);
  private readonly authorFirstName = signal('');
  protected readonly interpolationValues = computed(() => ({
    ...this.feedback()?.interpolationValues,
    [InterpolationValueKey[InterpolationValueKey.AUTHOR_FIRST_NAME]]: this.authorFirstName(),
  }));

  readonly feedbackModelsLoading$ = this.reading.loading$;
  /** The answers are being checked and sent. */
  readonly formLoading$ = new BehaviorSubject(false);
  readonly toxicWords$ = new BehaviorSubject<FlaggedWords>({});
  /** They hold the answers back only until the text changes: sending checks once more anyway. */
  protected readonly blockedWords = signal<readonly string[]>([]);
  /** The gateway may know a word in another form than the text has. No field can mark it then. */
  protected readonly unmarkedWords = computed(() => {
    const isMarked = (word: string) => markWords(this.writtenText(), [word], []).some(({ level }) => level);
    return this.blockedWords().filter(word => !isMarked(word));
  });
  readonly disableSubmit$ = combineLatest([
    this.feedbackModelsLoading$,
    this.formLoading$,
    toObservable(computed(() => this.blockedWords().length > 0)),
  ]).pipe(map(reasons => reasons.includes(true)));

  constructor() {
    this.form.valueChanges
      .pipe(
        map(() => this.writtenText()),
        distinctUntilChanged(),
        switchMap(() => {
          this.blockedWords.set([]);
          return timer(CHECK_DELAY).pipe(
            switchMap(() => this.check()),
            // The next change, or sending, checks again.
            catchError(() => EMPTY),
          );
        }),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  ngOnInit(): void {
    this.load();
  }

  async dismiss(): Promise<void> {
    const isOpen = this.state() === 'open';
    if (isOpen && this.form.dirty && !(await this.confirm(DISCARD))) return;
    await this.modals.dismiss(!isOpen, 'cancel', 'GiveFeedbackForm');
  }

  protected load(): void {
    const all$ = forkJoin([
      this.performanceFeedbackService.getRequestToAnswer(this.requestId),
      this.tenantConfigService.getTenantConfig$(),
      this.userService.getCurrentUser(),
    ]);
    this.reading.start(all$, ([{ status, feedback }, tenantConfig, user]) => {
      for (const { prompt } of feedback.prompts) {
        const control = new FormControl<string | number | null>(null, [Validators.required, Validators.pattern(/\S/)]);
        if (prompt.responseType && prompt.responseType in PromptResponseTypeEnum) {
          this.form.setControl(prompt.id, control, { emitEvent: false });
        }
      }
      const isCancelled =
        status === RequestStatus.CANCELLED ||
        [FeedbackStatus.CANCELLED, FeedbackStatus.DELETED].includes(feedback.status);
      this.state.set(isCancelled ? 'cancelled' : isOutstanding({ status }) ? 'open' : 'closed');
      this.tenantConfig.set(tenantConfig);
      this.authorFirstName.set(this.firstNamePipe.transform(user));
      this.feedback.set(feedback);
    });
  }

  protected isMissing(promptId: string): boolean {
    return this.showsErrors() && !!this.form.controls[promptId]?.invalid;
  }

  protected async send(): Promise<void> {
    if (this.formLoading$.value) return;
    this.showsErrors.set(true);
    if (this.form.invalid) return this.focusFirstMissing();
    this.formLoading$.next(true);
    try {
      // Taken now, so that what is sent is what was checked.
      const answers = this.answers();
      const { blocked, warned } = await firstValueFrom(this.check());
      if (blocked.length) return;
      if (warned.length && !(await this.confirm(SEND_DESPITE_WARNING, { words: warned.join(', ') }))) return;
      await firstValueFrom(
        this.performanceFeedbackService
          .sendAnswers(this.requestId, answers)
          .pipe(catchError(error => this.failUnlessArrived(error))),
      );
      this.toasts.showToastLocalized({ translationKey: 'mobile.perf.feedback.give.sent', type: ToastType.Success });
      await this.modals.dismiss(true, 'sent', 'GiveFeedbackForm');
    } catch (error) {
      this.logger.error('GiveFeedbackFormComponent: Failed to send the answers', { error });
      this.toasts.showToastLocalized({ translationKey: 'mobile.perf.feedback.give.failed', type: ToastType.Danger });
    } finally {
      this.formLoading$.next(false);
    }
  }

  /** Of this try or the one before only the answer may have been lost, and nobody can answer twice. */
  private failUnlessArrived(error: unknown): Observable<unknown> {
    return this.performanceFeedbackService.getRequestToAnswer(this.requestId).pipe(
      catchError(() => throwError(() => error)),
      map(({ status }) => {
        if (status !== RequestStatus.SUBMITTED && status !== RequestStatus.COMPLETED) throw error;
      }),
    );
  }

  /** The flagged words of the levels that are on. An answer about an older text marks nothing. */
  private check() {
    const { toxicWordsEnabled, blockEnabled, warnEnabled } = this.tenantConfig();
    const text = this.writtenText();
    return this.toxicWordsService.getToxicWords(toxicWordsEnabled ? text : '').pipe(
      map(words => {
        const blocked = (blockEnabled && words.flaggedBlockWords) || [];
        if (text === this.writtenText()) {
          this.toxicWords$.next(words);
          this.blockedWords.set(blocked);
        }
        return { blocked, warned: (warnEnabled && words.flaggedWarnWords) || [] };
      }),
    );
  }

  private answers(): PromptAnswer[] {
    return Object.entries(this.form.getRawValue()).map(([promptId, value]) =>
      typeof value === 'string' ? { promptId, unstructured: value.trim() } : { promptId, selectionIndex: value },
    );
  }

  private writtenText(): string {
    return this.answers()
      .flatMap(({ unstructured }) => unstructured || [])
      .join('\n');
  }

  private focusFirstMissing(): void {
    this.host.querySelector<HTMLElement>('.question > .ng-invalid :is(textarea, input)')?.focus();
  }
}
