import { inject } from '@angular/core';
import { ShowToast, ToastType } from '@frame/contracts';
import { randomUuid } from '@frame/device';
import { TranslationService } from '@frame/language';
import type { ValidationResponse } from '@tovira/ui/forms/validation-issues';
import { dangerToast, successToast } from '../pages/notices';

export const hasIssues = ({ hasErrors, hasWarnings }: ValidationResponse) => hasErrors || hasWarnings;

/** Shows the server's messages in red: why it refused a write. After a manager's decision, also its warnings. */
export const validationToast = ({ messages }: ValidationResponse) =>
  dangerToast(messages.map(({ text }) => text).join(','), 'pta.mob_unknown_system_error');

/** Shows the server's warnings about a write that it has accepted. */
export const warningToast = ({ messages }: ValidationResponse, accepted?: string) => {
  const texts = messages.map(({ text }) => text);
  return ShowToast({
    id: randomUuid(),
    type: ToastType.Informational,
    message: (accepted ? [accepted, ...texts] : texts).join(' – '),
  });
};

/**
 * The toast after a write: why the server refused it, or that it was accepted, together with the server's warnings. In one
 * toast, because the next one would replace it.
 */
export function injectOutcomeToast() {
  const translation = inject(TranslationService);
  return (response: ValidationResponse, successKey: string) => {
    if (response.hasErrors) return validationToast(response);
    return response.hasWarnings ? warningToast(response, translation.instant(successKey)) : successToast(successKey);
  };
}
