/*
 * Shows a question above a text area and offers the two to Angular forms as one control. The
 * form's value comes in through writeValue of QuestionControl and is passed down; typing comes
 * back through handleOnChange, which stores the text and reports it to the form. Marking flagged
 * words is left to the text area.
 */
import { Component, forwardRef, input } from '@angular/core';
import { NG_VALUE_ACCESSOR } from '@angular/forms';
import { PerformanceInterpolationPipe } from '../../shared/performance.pipes';
import type { FlaggedWords } from '../feedback-api';
import type { TenantConfig } from '../give/tenant-config.service';
import { QuestionControl } from './question-control';
import { TextAreaHighlightComponent } from './text-area-highlight.component';

/** A question with a written answer. */
@Component({
  selector: 'pla-long-text',
  imports: [PerformanceInterpolationPipe, TextAreaHighlightComponent],
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => LongTextComponent), multi: true }],
  template: `
    <h2 [id]="headingId()">{{ numbering() }}{{ promptContent() | performanceInterpolation: interpolationValues() }}</h2>
    <zuv-text-area-highlight
      [value]="value()"
      [newFlaggedWords]="flaggedWords()"
      [blockEnabled]="tenantConfig()?.blockEnabled"
      [warnEnabled]="tenantConfig()?.warnEnabled"
      [labelledBy]="headingId()"
      [invalid]="invalid()"
      (handleOnChange)="handleOnChange($event)" />
  `,
  styleUrl: './question.css',
})
export class LongTextComponent extends QuestionControl<string> {
  readonly promptContent = input<string | null>();
  /**
   * Until this is set, both switches are undefined, so no word is marked even if flaggedWords has
   * arrived.
   */
  readonly tenantConfig = input<TenantConfig | null>();
  readonly flaggedWords = input<FlaggedWords | null>();
}
