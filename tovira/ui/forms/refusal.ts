import { isUnanswered } from '@frame/http/request-timeout.interceptor';

/** Why the server has refused a request, in its words. Other failures say nothing that a user could act on. */
export function refusalOf(error: unknown): string | undefined {
  const { status, error: body } = (error ?? {}) as { status?: number; error?: { title?: string } | null };
  return status && [400, 403, 409, 422].includes(status) ? body?.title : undefined;
}

/** What to say of a change that the server gives no reason to refuse: without its answer, it may have been made. */
export const changeFailureKey = (error: unknown, translationKey = 'mobile.core.error') =>
  isUnanswered(error) ? 'mobile.common.changeUnconfirmed' : translationKey;
