import type { ValidationResponse } from '@tovira/ui/forms/validation-issues';
import { dangerToast } from '../pages/notices';

export const hasIssues = ({ hasErrors, hasWarnings }: ValidationResponse) => hasErrors || hasWarnings;

/** Shows the server's own messages about a refused write. */
export const validationToast = ({ messages }: ValidationResponse) =>
  dangerToast(messages.map(({ text }) => text).join(','), 'pta.mob_unknown_system_error');
