import { inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { FormSubmission } from '@tovira/ui/forms/form-submission';
import { changeFailureKey, refusalOf } from '@tovira/ui/forms/refusal';

/**
 * The `FormSubmission` for forms that change a timesheet. Shows the text with this key if the server gives no reason.
 */
export function injectTimesheetSubmission(failureKey: string): FormSubmission {
  const translation = inject(TranslationService);
  return new FormSubmission(error => refusalOf(error) ?? translation.instant(changeFailureKey(error, failureKey)));
}
