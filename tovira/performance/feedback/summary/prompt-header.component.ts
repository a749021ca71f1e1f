/*
 * Renders a question's heading from its number and its text, with interpolationValues filled in by
 * a pipe. The number is printed as passed in, so a caller that has an index from 0 must add 1.
 */
import { Component, input } from '@angular/core';
import { PerformanceInterpolationPipe, type InterpolationValues } from '../../shared/performance.pipes';
import type { PromptWithResponses } from '../feedback';

@Component({
  selector: 'pla-feedback-response-details-prompt-header',
  imports: [PerformanceInterpolationPipe],
  template: `
    <h3>
      {{ questionNumber() }}.
      {{ promptWithResponses().prompt.content | performanceInterpolation: interpolationValues() }}
    </h3>
  `,
  styles: `
    h3 {
      margin: 0;
      font-size: 1rem;
      font-weight: 600;
      line-height: 1.4;
    }
  `,
})
export class FeedbackPromptHeaderComponent {
  readonly questionNumber = input.required<number>();
  readonly promptWithResponses = input.required<PromptWithResponses>();
  readonly interpolationValues = input<InterpolationValues | null>();
}
