/*
 * Guides the user through choosing people and days, and then sends the request for feedback. The
 * form holds the authors and the two date options; the handlers for the child forms write to it,
 * and the `value` signal mirrors it for the checks. Submitting moves one step on until the review
 * step, where it sends the request instead. Steps are compared and counted as numbers, so the
 * order of FeedbackRequestStep matters.
 */
import { NgTemplateOutlet } from '@angular/common';
import { Component, Input, computed, inject, signal, viewChild } from '@angular/core';
import { toSignal } from '@angular/core/rxjs-interop';
import { NonNullableFormBuilder } from '@angular/forms';
import { ZuvLabel, ZuvList } from '@bindings/generated/elements';
import {
  FormSubmission,
  InitialsPipe,
  PlaDatePipe,
  PlaForms,
  PlaSharedModule,
  endOfDay,
  isoDay,
  localDay,
} from '@tovira/ui';
import { map } from 'rxjs';
import type { PerformanceUser } from '../../core';
import { dueTimeOf } from '../../shared/due-time';
import type { PersonName } from '../../shared/performance-person';
import { PerformanceFullNamePipe } from '../../shared/performance.pipes';
import { FeedbackRequestStep } from '../feedback-enums';
import type { FeedbackTopic } from '../feedback-topic';
import { PerformanceFeedbackService } from '../performance-feedback.service';
import { DUE_OPTIONS, START_OPTIONS, dayOfOption, type DateOptionRecord } from './date-options';
import { FeedbackDateSelectionFormComponent } from './feedback-date-selection-form.component';
import { FeedbackRespondentSelectionFormComponent } from './feedback-respondent-selection-form.component';

/** The request that the wizard prepares. */
export interface FeedbackDraft {
  topic: FeedbackTopic;
  initiator: Pick<PerformanceUser, 'id'>;
  /** The skill or project. */
  context: string | undefined;
}

/** How many people a late message names at most. */
const MOST_NAMES = 3;

/** The modal that asks colleagues for feedback. It closes with the id of the new feedback. */
@Component({
  selector: 'pla-feedback-request-wizard',
  imports: [
    PlaSharedModule,
    PlaForms,
    FeedbackDateSelectionFormComponent,
    FeedbackRespondentSelectionFormComponent,
    NgTemplateOutlet,
    PerformanceFullNamePipe,
    ZuvLabel,
    ZuvList,
  ],
  templateUrl: './feedback-request-wizard.component.html',
  styleUrl: './step.css',
})
export class FeedbackRequestWizardComponent {
  private readonly formBuilder = inject(NonNullableFormBuilder);
  private readonly fullNamePipe = inject(PerformanceFullNamePipe);
  private readonly performanceFeedbackService = inject(PerformanceFeedbackService);
  private readonly dates = inject(PlaDatePipe);

  /**
   * A plain property and not a signal. The computed values below read it when first used and do
   * not react when it is replaced, so it has to be set before they are read.
   */
  @Input({ required: true }) feedback!: FeedbackDraft;

  readonly fields = { authors: 'authors', startDate: 'startDate', dueDate: 'dueDate' } as const;
  readonly form = this.formBuilder.group({
    [this.fields.authors]: this.formBuilder.control<PerformanceUser[]>([]),
    [this.fields.startDate]: this.formBuilder.control(START_OPTIONS[0]),
    [this.fields.dueDate]: this.formBuilder.control(DUE_OPTIONS[1]),
  });

  protected readonly Step = FeedbackRequestStep;
  protected readonly respondentForm = viewChild(FeedbackRespondentSelectionFormComponent);
  protected readonly currentStep = signal(FeedbackRequestStep.SELECT_PEOPLE);
  /** The user has tried to go on without choosing anybody. */
  protected readonly lacksPeople = signal(false);
  protected readonly submission = new FormSubmission();
  /**
   * valueChanges emits on changes only, so the defaults have to come in as the initial value.
   */
  protected readonly value = toSignal(this.form.valueChanges.pipe(map(() => this.form.getRawValue())), {
    initialValue: this.form.getRawValue(),
  });
  protected readonly version = computed(() => this.feedback.topic.currentVersion);
  protected readonly topicTitle = computed(() => this.feedback.topic.titleWith(this.feedback.context));
  protected readonly excludedPersonList = computed(() => [this.feedback.initiator.id]);

  /** Null while they are missing or out of order. The due date counts from the start. */
  protected days(): { start: string; due: string } | null {
    // Worked out on each call and not in a computed, because isoDay() is no signal: a computed
    // would go on using yesterday's date after midnight.
    const start = dayOfOption(this.value().startDate);
    const due = start && dayOfOption(this.value().dueDate, start);
    // ISO days sort as text in date order, so comparing strings is enough: '2030-09-30' <=
    // '2030-10-01'. A start today and a due day equal to the start are both accepted.
    return start && due && isoDay() <= start && start <= due ? { start, due } : null;
  }

  handleRespondentListUpdate(people: PerformanceUser[]): void {
    this.form.markAsDirty();
    this.form.controls.authors.setValue(people);
    // Any update of the list withdraws the message, even one that leaves the list empty; next()
    // checks again.
    this.lacksPeople.set(false);
  }

  handleStartDateSelectionChange(option: DateOptionRecord): void {
    this.form.markAsDirty();
    this.form.controls.startDate.setValue(option);
  }

  handleDueDateSelectionChange(option: DateOptionRecord): void {
    this.form.markAsDirty();
    this.form.controls.dueDate.setValue(option);
  }

  currentStepIsInValidState(): boolean {
    const hasAuthors = this.value().authors.length > 0;
    // The first step needs people only. Later steps need people and valid days, because either may
    // have been changed after going back.
    return this.currentStep() === FeedbackRequestStep.SELECT_PEOPLE ? hasAuthors : hasAuthors && !!this.days();
  }

  previous(): void {
    // Stops at the first step. next() has no upper limit of its own and relies on onFormSubmit()
    // not calling it from the review step.
    this.currentStep.update(step => Math.max(step - 1, FeedbackRequestStep.SELECT_PEOPLE));
  }

  next(): void {
    this.lacksPeople.set(!this.value().authors.length);
    if (this.currentStepIsInValidState()) this.currentStep.update(step => step + 1);
  }

  async onFormSubmit(): Promise<void> {
    if (this.currentStep() !== FeedbackRequestStep.REVIEW_AND_SEND) return this.next();
    // Checked once more before sending, since a picked start day may lie in the past if the wizard
    // stayed open over midnight.
    const days = this.days();
    if (!days) return;
    const { topic, context } = this.feedback;
    const names = this.value().authors.map(author => this.fullNamePipe.transform(author));
    // Up to three names are listed in full; five authors give the first three and '…'.
    this.submission.about = names.length > MOST_NAMES ? [...names.slice(0, MOST_NAMES), '…'] : names;
    const isSentLater = days.start > isoDay();
    const saved = {
      translationKey: isSentLater ? 'mobile.perf.feedback.startDate' : 'mobile.perf.feedback.request.sent',
      translationParams: { date: this.dates.transform(days.start) },
    };
    // Runs inside submission.run(), so the author ids are read at that moment, while the days are
    // those checked above. A start today goes out as null, a later one as the instant that
    // localDay() gives for that day.
    const send = () =>
      this.performanceFeedbackService.requestFeedback({
        topicId: topic.id,
        context,
        authorIds: this.value().authors.map(({ id }) => id),
        startAt: days.start === isoDay() ? null : localDay(days.start).toISOString(),
        // The usual time may have passed.
        dueAt: days.due === isoDay() ? endOfDay(days.due) : dueTimeOf(days.due),
      });
    await this.submission.run(send, { saved });
  }

  /**
   * The full name pipe works on a person, so the bare name is wrapped in an object that has
   * nothing else.
   */
  getInitials(name?: PersonName | null): string {
    return new InitialsPipe().transform(this.fullNamePipe.transform({ name }));
  }
}
