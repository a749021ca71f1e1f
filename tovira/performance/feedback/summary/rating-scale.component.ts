/*
 * Draws the ratings for one question in a card. Each selection is an index into the labels of the
 * scale, and from these indices come the average, the label nearest to it and the marker's place
 * on the bar. Above the limit set in AnswersView, the average appears with a button, and the
 * single ratings follow showDetails; up to the limit they are shown without an average.
 */
import { Component, computed, inject } from '@angular/core';
import { ZuvCard } from '@bindings/generated/elements';
import { PlaNumberPipe, PlaSharedModule } from '@tovira/ui';
import { AnswersView } from './answers-view';
import { FeedbackPromptHeaderComponent } from './prompt-header.component';

/** The ratings for a question: with a few answers, each person's; with more, their average. */
@Component({
  selector: 'pla-feedback-rating-scale',
  imports: [PlaSharedModule, FeedbackPromptHeaderComponent, ZuvCard],
  template: `
    <zuv-card nonActionable role="group">
      <div class="body">
        <pla-feedback-response-details-prompt-header
          [questionNumber]="questionNumber()"
          [promptWithResponses]="promptWithResponses()"
          [interpolationValues]="interpolationValues()" />
        @if (!totalResponses()) {
          <p class="none"><zuv-icon name="star" />{{ 'mobile.perf.feedback.noResponses.ratingScale' | translate }}</p>
        } @else {
          @if (showToggleDetailsButton()) {
            <div class="average">
              <p class="verbatim">{{ avgVerbatimText() }}</p>
              <div class="bar" [style.background]="gradient"><span [style]="avgIndicatorMargin()"></span></div>
              <p class="author">
                {{ figure(avgRating()) }} / {{ figure(maxRating()) }} {{ 'mobile.common.avg' | translate }}
              </p>
            </div>
            <zuv-button emphasis="low" (zuvMenuTrigger)="onToggleDetailsButtonClicked()">
              {{ (showDetails() ? 'mobile.common.hideDetails' : 'mobile.common.showDetails') | translate }}
            </zuv-button>
          }
          @if (showDetails() || !showToggleDetailsButton()) {
            <div class="labels" aria-hidden="true">
              @for (label of ratingScale(); track $index) {
                <span>{{ label }}</span>
              }
            </div>
            @for (selection of selections(); track $index) {
              <div>
                <div class="person">
                  <p class="author" [attr.data-automation]="'person-name-' + $index">{{ authorName($index) }}</p>
                  <p aria-hidden="true">{{ ratingScale()[selection] }}</p>
                </div>
                <div
                  class="columns"
                  role="img"
                  [attr.data-automation]="'person-rating-' + $index"
                  [attr.aria-label]="ratingScale()[selection]">
                  @for (label of ratingScale(); track point; let point = $index) {
                    <span [class]="point <= selection ? 'filled-rating-point' : 'empty-rating-point'"></span>
                  }
                </div>
              </div>
            }
          }
        }
      </div>
    </zuv-card>
  `,
  styleUrls: ['./answers-view.css', './rating-scale.component.css'],
})
export class FeedbackRatingScaleComponent extends AnswersView {
  private readonly numbers = inject(PlaNumberPipe);

  /**
   * Keeps the order of the responses, because the template passes the same $index to authorName().
   * The non-null assertion relies on a list like that of getPromptsWithResponses(), which leaves
   * out ratings without a numeric index.
   */
  protected readonly selections = computed(() =>
    this.promptWithResponses().responses.map(({ promptResponse }) => promptResponse.selectionIndex!),
  );

  readonly gradient = 'linear-gradient(to right, var(--pla-tint), var(--ion-color-primary))';
  readonly ratingScale = computed(() => this.promptWithResponses().prompt.response?.ratingScalePoints ?? []);
  /** Like `avgRating`, an index from 0. */
  readonly maxRating = computed(() => Math.max(this.ratingScale().length - 1, 0));
  /**
   * Selections of 1, 2, 3 and 4 add up to 10 and average 2.5. Without answers the divisor becomes
   * 1, which gives 0 instead of NaN.
   */
  readonly avgRating = computed(
    () => this.selections().reduce((sum, index) => sum + index, 0) / (this.totalResponses() || 1),
  );
  /**
   * Math.round() takes a half upwards, so an average of 2.5 shows the label at index 3. Without a
   * scale the text is empty.
   */
  readonly avgVerbatimText = computed(() => this.ratingScale()[Math.round(this.avgRating())] ?? '');
  /**
   * On a scale of five points maxRating is 4, so an average of 2.5 puts the marker at 62.5%. With
   * one point or none maxRating is 0, and the divisor 1 avoids a division by zero.
   */
  readonly avgIndicatorMargin = computed(() => ({
    'margin-left': `${(100 * this.avgRating()) / (this.maxRating() || 1)}%`,
  }));

  /** Some scales begin with 0. */
  protected figure(index: number): string {
    // Turns an index into the figure to show: 2.5 becomes 3.5, but stays 2.5 if the first label is
    // '0'. The template uses this for the average and the maximum alike, so a scale of five points
    // reads 3.5 / 5.0 or 2.5 / 4.0.
    const first = this.ratingScale()[0] === '0' ? 0 : 1;
    return this.numbers.transform(first + index, '1.1-1');
  }
}
