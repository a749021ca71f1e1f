/*
 * Lists questions with their numbers under a heading that says how many there are, preceded by a
 * note if the answers are anonymous. It keeps no state: everything comes from the inputs, and a
 * pipe fills interpolationValues into the question texts.
 */
import { Component, inject, input } from '@angular/core';
import { ZuvListSection } from '@bindings/generated/elements';
import { TranslationService } from '@frame/language';
import { PlaSharedModule } from '@tovira/ui';
import { PerformanceInterpolationPipe, type InterpolationValues } from '../../shared/performance.pipes';
import type { FeedbackPrompt } from '../feedback-topic';

/**
 * Asks for no more than the two texts that are shown, so a list of any items that wrap such a
 * prompt can be passed in.
 */
type Prompts = readonly { prompt: Pick<FeedbackPrompt, 'content' | 'responseTypeText'> }[];

/** The questions of a topic or request. */
@Component({
  selector: 'pla-feedback-prompt-list',
  imports: [PlaSharedModule, PerformanceInterpolationPipe, ZuvListSection],
  template: `
    <zuv-list-section size="small" [divider]="false">{{ getPromptLabel(prompts()) }}</zuv-list-section>
    @if (anonymous()) {
      <zuv-list-item hasDivider tabindex="-1">
        <zuv-icon slot="left" name="eye-off" />
        <p class="zuv-line-primary">{{ 'mobile.perf.feedback.anonymous' | translate }}</p>
        <p class="zuv-line-secondary">{{ 'mobile.perf.feedback.anonymous.description' | translate }}</p>
      </zuv-list-item>
    }
    @for (item of prompts(); track $index) {
      <zuv-list-item hasDivider tabindex="-1">
        <p class="zuv-line-primary" [attr.data-automation]="'prompt-list-content-' + $index">
          {{ $index + 1 }}. {{ item.prompt.content | performanceInterpolation: interpolationValues() }}
        </p>
        <p class="zuv-line-secondary" [attr.data-automation]="'prompt-list-description-' + $index">
          {{ item.prompt.responseTypeText }}
        </p>
      </zuv-list-item>
    }
  `,
  styles: ':host { display: block; }',
})
export class FeedbackPromptListComponent {
  private readonly translate = inject(TranslationService);

  readonly anonymous = input(false);
  readonly prompts = input<Prompts>([]);
  readonly interpolationValues = input<InterpolationValues | null>();

  /**
   * One question has a text of its own without a number; three questions use the plural text with
   * numQuestions set to 3.
   */
  getPromptLabel(prompts: Prompts | null | undefined): string {
    // Covers null, undefined and an empty list alike, so the heading stays blank instead of
    // announcing zero questions.
    if (!prompts?.length) return '';
    return prompts.length === 1
      ? this.translate.instant('mobile.perf.feedback.promptLabelSingular')
      : this.translate.instant('mobile.perf.feedback.promptLabelPlural', { numQuestions: prompts.length });
  }
}
