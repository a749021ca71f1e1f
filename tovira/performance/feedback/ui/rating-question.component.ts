import { Component, forwardRef, input } from '@angular/core';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import { ZuvAssistiveMessage } from '@bindings/generated/elements';
import { TranslatePipe } from '@frame/language';
import { PerformanceInterpolationPipe } from '../../shared/performance.pipes';
import { QuestionControl } from './question-control';

/** A question that is answered on a scale. Its value is the index of the chosen point. */
@Component({
  selector: 'pla-rating-question',
  imports: [PerformanceInterpolationPipe, TranslatePipe, ZuvAssistiveMessage],
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => RatingQuestionComponent), multi: true }],
  template: `
    <h2 [id]="headingId()">{{ numbering() }}{{ prompt() | performanceInterpolation: interpolationValues() }}</h2>
    <div
      class="points"
      role="radiogroup"
      aria-required="true"
      [attr.aria-invalid]="invalid()"
      [attr.aria-labelledby]="headingId()"
      [style.--points-margin]="getPointsMargin()">
      @for (point of points(); track $index) {
        <label>
          <input type="radio" [name]="headingId()" [checked]="value() === $index" (change)="handleOnChange($index)" />
          <span>{{ point }}</span>
        </label>
      }
    </div>
    <div role="status">
      @if (invalid()) {
        <zuv-assistive-message role="none" type="error">{{
          'mobile.perf.feedback.give.ratingMissing' | translate
        }}</zuv-assistive-message>
      }
    </div>
  `,
  styleUrls: ['./question.css', './rating-question.component.css'],
})
export class RatingQuestionComponent extends QuestionControl<number> {
  readonly prompt = input<string | null>();
  /** The labels of the scale's points, the lowest first. */
  readonly points = input<readonly string[] | null>();

  /** The distance of the outer points, and of the line between them, from the edges: half a column. */
  getPointsMargin(): string {
    return `${50 / (this.points()?.length || 1)}%`;
  }
}
