import { Injectable, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import type { PerformanceUser } from '../../core';
import { PerformanceFullNamePipe } from '../../shared/performance.pipes';
import type { Feedback, PromptWithResponses } from '../feedback';
import type { FeedbackRequest } from '../feedback-api';

/** A person who was asked. Where the feedback is anonymous, nobody knows which request is theirs. */
interface AuthorWithRequest {
  author: PerformanceUser;
  request?: FeedbackRequest;
  anonymous: boolean;
}

/** Arranges the answers to a request by question, and the requests by person. */
@Injectable({ providedIn: 'root' })
export class FeedbackResponseDetailsService {
  private readonly translate = inject(TranslationService);
  private readonly fullNamePipe = inject(PerformanceFullNamePipe);

  getPromptsWithResponses({ prompts, responses }: Feedback): PromptWithResponses[] {
    return prompts.map(({ prompt }) => ({
      prompt,
      responses: responses.filter(({ promptId }) => promptId === prompt.id),
    }));
  }

  getAuthorsWithRequests({ authors, requests, isAnonymous }: Feedback): AuthorWithRequest[] {
    return authors.map(author => ({
      author,
      request: isAnonymous ? undefined : requests.find(request => request.author?.id === author.id),
      anonymous: isAnonymous,
    }));
  }

  getAuthorNameForResponse({ responses }: PromptWithResponses, index: number): string {
    return (
      this.fullNamePipe.transform(responses[index]?.author) || this.translate.instant('mobile.perf.feedback.anonymous')
    );
  }
}
