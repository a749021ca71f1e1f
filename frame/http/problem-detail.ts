import { HttpErrorResponse } from '@angular/common/http';

/** What a server says about a failure in an answer of the type "application/problem+json". */
export interface ProblemDetail {
  type: string;
  title: string;
  detail?: string;
  instance?: string;
  errors?: unknown;
  isProblemDetail: true;
  status: number;
}

/** The gateway had no answer from the server behind it. */
const NO_ANSWER_BEHIND = [502, 504];

/** Whether no answer came: a change may have arrived all the same, and would be made twice if it were simply sent again. */
export const isUnanswered = (error: unknown): boolean =>
  (error instanceof HttpErrorResponse && [0, ...NO_ANSWER_BEHIND].includes(error.status)) ||
  (error instanceof Error && error.name === 'TimeoutError');

/** Whether to load anew what an unanswered change may have changed. Offline, that would only lose what is shown. */
export const mayShowAfterReload = (error: unknown): boolean => isUnanswered(error) && navigator.onLine;

const PROBLEM_TYPE = 'application/problem+json';

/** The problem that a failed answer describes, or null when it describes none. */
export function toProblemDetail(response: HttpErrorResponse | null | undefined): ProblemDetail | null {
  const contentType = response?.headers?.get('Content-Type') ?? '';
  if (!response || !contentType.split(';').some(part => part.trim().toLowerCase() === PROBLEM_TYPE)) return null;
  const { type, title, detail, instance, errors } = bodyOf(response.error);
  if (!type || !title) return null;
  return { type, title, detail, instance, errors, isProblemDetail: true, status: response.status };
}

/** Requests for text get a failure's body as text, too. */
function bodyOf(body: unknown): Partial<ProblemDetail> {
  if (typeof body !== 'string') return body ?? {};
  try {
    return (JSON.parse(body) as Partial<ProblemDetail> | null) ?? {};
  } catch {
    return {};
  }
}
