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

/** The time server's validation messages as lines to show: those without a date first, the others by their date. */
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
