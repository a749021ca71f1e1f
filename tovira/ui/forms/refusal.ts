import { ExplainedError } from '@frame/http/explained-error';
import { isNotSent } from '@frame/http/not-sent';
import { isUnanswered, isUnansweredStatus } from '@frame/http/request-timeout.interceptor';

/** The server's own message if it refused a request. For other errors there is none, as it wouldn't help the user. */
export function refusalOf(error: unknown): string | undefined {
  const { status, error: body } = (error ?? {}) as { status?: number; error?: { title?: string } | null };
  return status && [400, 403, 409, 422].includes(status) ? body?.title : undefined;
}

/** The message for a failed change if its status says more than that it failed. */
export function failureKeyOfStatus(status: number | undefined): string | undefined {
  if (status === 404) return 'mobile.common.noLongerExists';
  return status !== undefined && isUnansweredStatus(status) ? 'mobile.common.changeUnconfirmed' : undefined;
}

/**
 * Whether an error of a repeated change leaves open what became of the earlier try: it wasn't sent, got no answer, or the
 * server didn't look at it.
 */
export function settlesNothing(error: unknown): boolean {
  const { status } = (error ?? {}) as { status?: number };
  return isNotSent(error) || isUnanswered(error) || (!!status && ([401, 408, 429].includes(status) || status >= 500));
}

/** The message for a failed change without a reason from the server. `translationKey` is for errors that say nothing. */
export function changeFailureKey(error: unknown, translationKey = 'mobile.core.error'): string {
  if (error instanceof ExplainedError) return error.translationKey;
  if (isNotSent(error)) return 'mobile.common.notSent';
  // Also true for a timeout, which has no status.
  if (isUnanswered(error)) return 'mobile.common.changeUnconfirmed';
  return failureKeyOfStatus((error as { status?: number } | null)?.status) ?? translationKey;
}
