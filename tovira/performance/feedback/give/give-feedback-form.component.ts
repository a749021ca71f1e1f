/*
 * Loads a request together with the company's word-check settings and the current user, builds the
 * form controls from the prompts, and sends the answers. The written text is checked for flagged
 * words along two paths that share check(): after a pause in typing, where a failure is ignored,
 * and before sending, where a failure prevents it. Both publish the words found for the text that
 * is still in the form. Sending runs through the submission, and a HeldBack error ends it when
 * words stand in the way.
 */
import { Component, DestroyRef, ElementRef, Input, computed, inject, signal, type OnInit } from '@angular/core';
import { takeUntilDestroyed } from '@angular/core/rxjs-interop';
import { FormControl, FormRecord, Validators } from '@angular/forms';
import { TranslationService } from '@frame/language';
import { DialogService } from '@frame/ui/dialog.service';
import { readForWrite } from '@tovira/core/http/record-writes';
import { FormSubmission, PlaForms, PlaSharedModule } from '@tovira/ui';
import {
  BehaviorSubject,
  EMPTY,
  catchError,
  distinctUntilChanged,
  firstValueFrom,
  forkJoin,
  map,
  switchMap,
  timer,
} from 'rxjs';
import { PerformanceUserService } from '../../core';
import { Reading } from '../../shared/reading';
import { PerformanceFirstNamePipe, PerformanceFullNamePipe } from '../../shared/performance.pipes';
import { isOutstanding, type Feedback } from '../feedback';
import type { FlaggedWords, PromptAnswer } from '../feedback-api';
import { InterpolationValueKey, PromptResponseTypeEnum, RequestStatus } from '../feedback-enums';
import { PerformanceFeedbackService } from '../performance-feedback.service';
import { LongTextComponent } from '../ui/long-text.component';
import { RatingQuestionComponent } from '../ui/rating-question.component';
import { markWords } from '../ui/text-area-highlight.component';
import { TenantConfig, TenantConfigService } from './tenant-config.service';
import { ToxicWordsService } from './toxic-words.service';

/** The delay after the last change, in ms. */
const CHECK_DELAY = 600;

const SEND_DESPITE_WARNING = {
  header: 'mobile.perf.feedback.words.confirm.header',
  message: 'mobile.perf.feedback.words.warned',
  cancel: 'mobile.form.discard.keepEditing',
  confirm: 'mobile.perf.feedback.words.confirm.send',
};

/** The answers were not sent because of flagged words; `reason` is a translation key, or empty if the user knows. */
class HeldBack {
  constructor(
    readonly reason = '',
    readonly params = {},
  ) {}
}

/** The modal in which somebody answers a request. */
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
  private readonly performanceFeedbackService = inject(PerformanceFeedbackService);
  private readonly userService = inject(PerformanceUserService);
  private readonly tenantConfigService = inject(TenantConfigService);
  private readonly toxicWordsService = inject(ToxicWordsService);
  private readonly firstNamePipe = inject(PerformanceFirstNamePipe);
  private readonly dialogs = inject(DialogService);
  private readonly translation = inject(TranslationService);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly lifetime = inject(DestroyRef);

  @Input({ required: true }) requestId!: string;

  protected readonly PromptResponseTypeEnum = PromptResponseTypeEnum;
  protected readonly closeAction = [
    { label: { translationKey: 'mobile.common.close' }, handler: () => this.dismiss() },
  ];
  /**
   * Gives a HeldBack's translated reason, or an empty string if it has none, and null for other
   * errors, so that a user's own decision not to send can be told from a failure.
   */
  protected readonly submission = new FormSubmission(error =>
    error instanceof HeldBack ? error.reason && this.translation.instant(error.reason, error.params) : null,
  );
  protected readonly reading = new Reading();
  /**
   * Keyed by prompt id. A text answer is a string, a rating a number, and null means unanswered.
   */
  protected readonly form = new FormRecord<FormControl<string | number | null>>({});
  protected readonly feedback = signal<Feedback | null>(null);
  protected readonly state = signal<'open' | 'cancelled' | 'closed'>('open');
  protected readonly tenantConfig = signal(new TenantConfig());
  protected readonly showsErrors = signal(false);
  private readonly authorFirstName = signal('');
  /**
   * The reverse lookup in the enum gives the name of the member, so the key has the same form as
   * SUBJECT_FIRST_NAME, which the feedback supplies.
   */
  protected readonly interpolationValues = computed(() => ({
    ...this.feedback()?.interpolationValues,
    [InterpolationValueKey[InterpolationValueKey.AUTHOR_FIRST_NAME]]: this.authorFirstName(),
  }));

  readonly feedbackModelsLoading$ = this.reading.loading$;
  readonly toxicWords$ = new BehaviorSubject<FlaggedWords>({});
  /** The blocked words that the last check has found, until the text changes. */
  protected readonly blockedWords = signal<readonly string[]>([]);
  /** The gateway may return a word in another form than in the text. No field can mark it then. */
  protected readonly unmarkedWords = computed(() => {
    // writtenText() is not a signal, so this is computed anew only when blockedWords is set. That
    // suffices, because the words are cleared when the text changes and set only for the text that
    // is still in the form.
    const isMarked = (word: string) => markWords(this.writtenText(), [word], []).some(({ level }) => level);
    return this.blockedWords().filter(word => !isMarked(word));
  });

  constructor() {
    // A changed rating leaves the text as it was and gets no further than distinctUntilChanged. A
    // new text cancels the timer or check of the one before: of two changes 200 ms apart, only the
    // second is checked, 600 ms later. Failures are caught on the inner stream, as an error on the
    // outer one would end the checks while typing for good.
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
    await this.submission.close();
  }

  protected load(): void {
    const all$ = forkJoin([
      this.performanceFeedbackService.getRequestToAnswer(this.requestId),
      this.tenantConfigService.getTenantConfig$(),
      this.userService.getCurrentUser(),
    ]);
    this.reading.start(all$, ([{ status, feedback }, tenantConfig, user]) => {
      for (const { prompt } of feedback.prompts) {
        // The pattern refuses text of nothing but blanks, which "required" lets through. A rating
        // of 0 passes both, since only null and empty values count as missing.
        const control = new FormControl<string | number | null>(null, [Validators.required, Validators.pattern(/\S/)]);
        if (prompt.responseType && prompt.responseType in PromptResponseTypeEnum) {
          // A prompt of an unknown type gets no control, so it can't keep the form from being
          // valid.
          this.form.setControl(prompt.id, control, { emitEvent: false });
        }
      }
      // Cancelled comes before the other states: an OPEN request of a cancelled round is
      // 'cancelled'. In a running round, a COMPLETED request is 'closed', and so is an OPEN one
      // without prompts.
      const isCancelled = status === RequestStatus.CANCELLED || feedback.isCancelled;
      const takesAnswers = isOutstanding({ status }) && feedback.prompts.length > 0;
      this.state.set(isCancelled ? 'cancelled' : takesAnswers ? 'open' : 'closed');
      this.tenantConfig.set(tenantConfig);
      this.authorFirstName.set(this.firstNamePipe.transform(user));
      this.feedback.set(feedback);
    });
  }

  protected isMissing(promptId: string): boolean {
    return this.showsErrors() && !!this.form.controls[promptId]?.invalid;
  }

  protected async send(): Promise<void> {
    this.showsErrors.set(true);
    if (this.form.invalid) return this.focusFirstMissing();
    const saved = { translationKey: 'mobile.perf.feedback.give.sent' };
    await this.submission.run(() => this.checkAndSend(), { saved });
  }

  private async checkAndSend(): Promise<void> {
    // Read the answers only once, so that what is sent is what was checked.
    const answers = this.answers();
    // With both levels off, this gives empty lists without a request. If it fails, the error
    // leaves the method before sendAnswers is reached.
    const { blocked, warned } = await firstValueFrom(readForWrite(this.check()));
    // Users who have left the form can't go on editing, so they are neither asked nor told to change anything.
    if (this.lifetime.destroyed && blocked.length + warned.length)
      throw new HeldBack('mobile.perf.feedback.words.notSent', { words: [...blocked, ...warned].join(', ') });
    if (blocked.length) throw new HeldBack('mobile.perf.feedback.words.cannotSend');
    const words = warned.join(', ');
    if (words && !(await this.dialogs.confirm(SEND_DESPITE_WARNING, { words }))) throw new HeldBack();
    await firstValueFrom(this.performanceFeedbackService.sendAnswers(this.requestId, answers));
  }

  /** The flagged words of the levels that are on. A response for an older text marks nothing. */
  private check() {
    const { toxicWordsEnabled, blockEnabled, warnEnabled } = this.tenantConfig();
    const text = this.writtenText();
    return this.toxicWordsService.getToxicWords(toxicWordsEnabled ? text : '').pipe(
      map(words => {
        // A level that is off gives an empty list, even if the gateway names words for it;
        // toxicWords$ still gets them all.
        const blocked = (blockEnabled && words.flaggedBlockWords) || [];
        if (text === this.writtenText()) {
          this.toxicWords$.next(words);
          this.blockedWords.set(blocked);
        }
        return { blocked, warned: (warnEnabled && words.flaggedWarnWords) || [] };
      }),
    );
  }

  /**
   * The type of the value decides: " Knead on. " becomes the text "Knead on.", the number 0 a
   * selectionIndex of 0. An unanswered prompt becomes a selectionIndex of null, which the
   * validation in send() keeps from being sent.
   */
  private answers(): PromptAnswer[] {
    return Object.entries(this.form.getRawValue()).map(([promptId, value]) =>
      typeof value === 'string' ? { promptId, unstructured: value.trim() } : { promptId, selectionIndex: value },
    );
  }

  /**
   * Ratings and empty texts are left out. The line break keeps the last word of one answer apart
   * from the first of the next. As the parts are trimmed, a space typed at the end starts no new
   * check.
   */
  private writtenText(): string {
    return this.answers()
      .flatMap(({ unstructured }) => unstructured || [])
      .join('\n');
  }

  private focusFirstMissing(): void {
    this.host.querySelector<HTMLElement>('.question > .ng-invalid :is(textarea, input)')?.focus();
  }
}
