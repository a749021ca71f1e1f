/*
 * Regroups the flat lists of a feedback for display, with the answers under their question and
 * each request beside its author, and supplies the name shown with an answer. For anonymous
 * feedback, no request is matched to a person and no author's name is returned.
 */
import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import type { PerformanceUser } from '../../core';
import { PerformanceFullNamePipe } from '../../shared/performance.pipes';
import type { Feedback, PromptWithResponses } from '../feedback';
import type { FeedbackRequest, ResponseRecord } from '../feedback-api';
import { PromptResponseTypeEnum } from '../feedback-enums';
import type { FeedbackPrompt } from '../feedback-topic';

/** A person who was asked. Where the feedback is anonymous, nobody knows which request is theirs. */
interface AuthorWithRequest {
  author: PerformanceUser;
  request?: FeedbackRequest;
  anonymous: boolean;
}

/** Somebody may have left out a question. */
const isGiven = ({ promptResponse }: ResponseRecord, { responseType }: FeedbackPrompt): boolean =>
  responseType === PromptResponseTypeEnum.RATING_SCALE
    ? typeof promptResponse.selectionIndex === 'number'
    : !!promptResponse.unstructured;

/** Arranges the answers to a request by question, and the requests by person. */
@Injectable({ providedIn: 'root' })
export class FeedbackResponseDetailsService {
  private readonly translate = inject(TranslationService);
  private readonly fullNamePipe = inject(PerformanceFullNamePipe);

  getPromptsWithResponses({ prompts, responses, isAnonymous }: Feedback): PromptWithResponses[] {
    // Keeps the order of the questions, including those without answers, which get an empty list.
    // A rating counts if its index is a number, so index 0 stays, whereas an empty text is left
    // out.
    return prompts.map(({ prompt }) => ({
      prompt,
      isAnonymous,
      responses: responses.filter(response => response.promptId === prompt.id && isGiven(response, prompt)),
    }));
  }

  getAuthorsWithRequests({ authors, requests, isAnonymous }: Feedback): AuthorWithRequest[] {
    return authors.map(author => ({
      author,
      request: isAnonymous ? undefined : requests.find(request => request.author?.id === author.id),
      anonymous: isAnonymous,
    }));
  }

  /**
   * `index` refers to the filtered answers of this one question, not to the feedback's whole list.
   */
  getAuthorNameForResponse({ isAnonymous, responses }: PromptWithResponses, index: number): string {
    if (isAnonymous) return this.translate.instant('mobile.perf.feedback.anonymous');
    // The substitute text applies whenever the pipe returns an empty name.
    return (
      this.fullNamePipe.transform(responses[index]?.author) || this.translate.instant('mobile.perf.formerColleague')
    );
  }
}
