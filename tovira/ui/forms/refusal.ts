import { ExplainedError } from '@frame/http/explained-error';
import { isUnanswered } from '@frame/http/request-timeout.interceptor';

/** The server's own message if it refused a request. For other errors there is none, as it wouldn't help the user. */
export function refusalOf(error: unknown): string | undefined {
  const { status, error: body } = (error ?? {}) as { status?: number; error?: { title?: string } | null };
  return status && [400, 403, 409, 422].includes(status) ? body?.title : undefined;
}

/**
 * The message for a failed change without a reason from the server. If there was no response, the change may have been
 * saved.
 */
export function changeFailureKey(error: unknown, translationKey = 'mobile.core.error'): string {
  if (error instanceof ExplainedError) return error.translationKey;
  return isUnanswered(error) ? 'mobile.common.changeUnconfirmed' : translationKey;
}
