import {
  formatValidationIssues,
  type ValidationAnswer,
  type ValidationResponse,
} from '@tovira/ui/forms/validation-issues';

/** The server answers a change that it refuses with HTTP 200 and error messages. Throws these, so that forms show them. */
export function acceptedAnswer(answer: ValidationAnswer | null): ValidationResponse {
  const response = formatValidationIssues(answer);
  if (response.hasErrors) throw response;
  return response;
}
