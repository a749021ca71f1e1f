import type { ValidationResponse } from '@tovira/ui/forms/validation-issues';
import { dangerToast } from '../pages/notices';

export const hasIssues = ({ hasErrors, hasWarnings }: ValidationResponse) => hasErrors || hasWarnings;

export const messageOf = ({ messages }: ValidationResponse) => messages.map(({ text }) => text).join(',');

/** Shows the server's own messages about a refused write. */
export const validationToast = (response: ValidationResponse) =>
  dangerToast(messageOf(response), 'pta.mob_unknown_system_error');
