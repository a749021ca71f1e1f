import { ExplainedError } from '@frame/http/explained-error';
import { isNotSent } from '@frame/http/not-sent';
import { jsonOf } from '@frame/http/problem-detail';
import { formatValidationIssues, type ValidationAnswer } from './validation-issues';

/** What a server says when it refuses a request. Each kind of server has its own fields. */
interface RefusalBody extends ValidationAnswer {
  title?: string | null;
  detail?: string | null;
  /** Of GraphQL. */
  errors?: readonly { message?: string | null; extensions?: { code?: unknown } }[] | null;
}

/** With these, the server says nothing that helps the user. */
const STATUSES_WITHOUT_REASON = [401, 404, 405, 408, 426, 429];

/** GraphQL servers write the messages of these errors for developers. */
const FOR_DEVELOPERS = /^(GRAPHQL_|INTERNAL)/;

function reasonIn({ messages, detail, title, errors }: RefusalBody): string | undefined {
  const issues = formatValidationIssues({ messages }).messages.map(({ text }) => text);
  const errorTexts = Array.isArray(errors)
    ? errors.filter(({ extensions }) => !FOR_DEVELOPERS.test(String(extensions?.code))).map(({ message }) => message)
    : [];
  return issues.join(' ') || detail || title || errorTexts.filter(Boolean).join(' ') || undefined;
}

/**
 * The server's own message if it refused a request. For other errors there is none, as it wouldn't help the user. `error`
 * may also be a GraphQL error, or the validation messages with which `acceptedAnswer` fails.
 */
export function refusalOf(error: unknown): string | undefined {
  const { status, error: body } = (error ?? {}) as { status?: number; error?: unknown };
  if (status === undefined) return reasonIn((error ?? {}) as RefusalBody);
  const isRefusal = status >= 400 && status < 500 && !STATUSES_WITHOUT_REASON.includes(status);
  return isRefusal ? reasonIn(jsonOf<RefusalBody>(body)) : undefined;
}

/** The message for a failed change without a reason from the server. `translationKey` is for errors that say nothing. */
export function changeFailureKey(error: unknown, translationKey = 'mobile.core.error'): string {
  if (error instanceof ExplainedError) return error.translationKey;
  // The access token may not have been renewed although the device is online.
  if (isNotSent(error) && !navigator.onLine) return 'mobile.common.notSent';
  return (error as { status?: number } | null)?.status === 404 ? 'mobile.common.noLongerExists' : translationKey;
}
