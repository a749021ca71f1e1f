import { HttpErrorResponse } from '@angular/common/http';

/** The body of an error response with the type "application/problem+json". */
export interface ProblemDetail {
  type: string;
  title: string;
  detail?: string;
  instance?: string;
  errors?: unknown;
  isProblemDetail: true;
  status: number;
}

const PROBLEM_TYPE = 'application/problem+json';

/** Reads the problem from an error response. Null if there is none. */
export function toProblemDetail(response: HttpErrorResponse | null | undefined): ProblemDetail | null {
  const contentType = response?.headers?.get('Content-Type') ?? '';
  if (!response || !contentType.split(';').some(part => part.trim().toLowerCase() === PROBLEM_TYPE)) return null;
  const { type, title, detail, instance, errors } = jsonOf<ProblemDetail>(response.error);
  if (!type || !title) return null;
  return { type, title, detail, instance, errors, isProblemDetail: true, status: response.status };
}

export const isNotFound = (error: unknown): boolean => error instanceof HttpErrorResponse && error.status === 404;

/** The fields of an error's body. Requests with the response type "text" get it as text. Anything but JSON has none. */
export function jsonOf<Body extends object>(body: unknown): Partial<Body> {
  if (typeof body !== 'string') return body ?? {};
  try {
    return (JSON.parse(body) as Partial<Body> | null) ?? {};
  } catch {
    return {};
  }
}
