export interface ValidationAnswer {
  messages?: readonly { error?: boolean | null; text?: string | null }[] | null;
}

export interface ValidationResponse {
  hasErrors: boolean;
  hasWarnings: boolean;
  messages: { text: string }[];
}

function split(text: string): { date: string; message: string } {
  const [, date, message] = /Date:(.*?)Message:(.*)/s.exec(text) ?? [];
  if (date === undefined) return { date: '', message: text.trim() };
  return { date: date.includes('null') ? '' : date.trim(), message: message.trim() };
}

/**
 * Turns the time server's validation messages into lines of text: first those without a date, then the others sorted by
 * date.
 */
export function formatValidationIssues(answer: ValidationAnswer | null | undefined): ValidationResponse {
  const messages = answer?.messages ?? [];
  return {
    hasErrors: messages.some(({ error }) => error === true),
    hasWarnings: messages.some(({ error }) => error !== true),
    messages: messages
      .map(({ text }) => split(text ?? ''))
      .sort((a, b) => (a.date || b.date ? a.date.localeCompare(b.date) : a.message.localeCompare(b.message)))
      .map(({ date, message }) => ({ text: date ? `${date} - ${message}` : message })),
  };
}

/**
 * The time products' server also refuses a change with HTTP 200, and with messages that are errors. Then this fails with
 * them, so that forms show them (`refusalOf`).
 */
export function acceptedAnswer(answer: ValidationAnswer | null | undefined): ValidationResponse {
  const response = formatValidationIssues(answer);
  if (response.hasErrors) throw response;
  return response;
}
