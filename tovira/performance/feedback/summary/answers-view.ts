/*
 * Holds the inputs and the collapse rule that the views of a question's answers inherit. Whether
 * details are visible is up to the parent: the button emits the wanted state, and showDetails has
 * to be bound back.
 */
import { Directive, computed, inject, input, output } from '@angular/core';
import type { InterpolationValues } from '../../shared/performance.pipes';
import type { PromptWithResponses } from '../feedback';
import { FeedbackResponseDetailsService } from './feedback-response-details.service';

/** If a question has more answers than this, they are collapsed. */
export const FEW_ANSWERS = 3;

/** What the views of a question's answers share. */
@Directive()
export abstract class AnswersView {
  private readonly feedbackResponseDetailsService = inject(FeedbackResponseDetailsService);

  readonly questionNumber = input.required<number>();
  readonly promptWithResponses = input.required<PromptWithResponses>();
  readonly interpolationValues = input<InterpolationValues | null>();
  readonly showDetails = input(false);
  readonly toggleDetails = output<boolean>();

  readonly totalResponses = computed(() => this.promptWithResponses().responses.length);
  /**
   * Three answers give no button; it takes four.
   */
  readonly showToggleDetailsButton = computed(() => this.totalResponses() > FEW_ANSWERS);

  onToggleDetailsButtonClicked(): void {
    this.toggleDetails.emit(!this.showDetails());
  }

  /**
   * `index` counts within promptWithResponses().responses, so a subclass has to list the answers
   * in that order.
   */
  protected authorName(index: number): string {
    return this.feedbackResponseDetailsService.getAuthorNameForResponse(this.promptWithResponses(), index);
  }
}
