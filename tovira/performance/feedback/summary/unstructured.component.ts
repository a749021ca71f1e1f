/*
 * Lists the written answers to one question in a card, at first only a few of them. The question,
 * the answers, the authors' names and the open or closed state come from the base class
 * AnswersView; this class adds only the cut list that the template loops over. The list is
 * computed, so it follows when showDetails() changes.
 */
import { Component, computed } from '@angular/core';
import { ZuvCard } from '@bindings/generated/elements';
import { PlaSharedModule } from '@tovira/ui';
import { AnswersView, FEW_ANSWERS } from './answers-view';
import { FeedbackPromptHeaderComponent } from './prompt-header.component';

/** The written answers to a question. */
@Component({
  selector: 'pla-feedback-response-details-unstructured',
  imports: [PlaSharedModule, FeedbackPromptHeaderComponent, ZuvCard],
  template: `
    <zuv-card nonActionable role="group">
      <div class="body">
        <pla-feedback-response-details-prompt-header
          [questionNumber]="questionNumber()"
          [promptWithResponses]="promptWithResponses()"
          [interpolationValues]="interpolationValues()" />
        @for (response of shownResponses(); track $index) {
          <div>
            <p class="author">{{ authorName($index) }}</p>
            <blockquote>“{{ response.promptResponse.unstructured }}”</blockquote>
          </div>
        } @empty {
          <p class="none"><zuv-icon name="chat" />{{ 'mobile.perf.feedback.noResponses.unstructured' | translate }}</p>
        }
        @if (showToggleDetailsButton()) {
          <zuv-button emphasis="low" (zuvMenuTrigger)="onToggleDetailsButtonClicked()">
            {{
              (showDetails() ? 'mobile.perf.feedback.showFewerAnswers' : 'mobile.perf.feedback.showAllAnswers')
                | translate: { count: totalResponses() }
            }}
          </zuv-button>
        }
      </div>
    </zuv-card>
  `,
  styleUrl: './answers-view.css',
})
export class FeedbackUnstructuredComponent extends AnswersView {
  /**
   * An end of undefined makes slice run to the last answer, so the opened list is whole. The cut
   * is made from the front, which keeps $index the same in both states, and authorName depends on
   * that index.
   */
  protected readonly shownResponses = computed(() =>
    this.promptWithResponses().responses.slice(0, this.showDetails() ? undefined : FEW_ANSWERS),
  );
}
