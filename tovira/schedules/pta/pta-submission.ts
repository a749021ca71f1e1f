import { inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { changeFailureKey, refusalOf } from '@tovira/ui/forms/refusal';
import { FormSubmission } from '@tovira/ui';

/**
 * The `FormSubmission` of a form: shows the server's messages if it refuses the request, and the text with this key
 * after any other failure.
 */
export function ptaSubmission(failureKey: string): FormSubmission {
  const translation = inject(TranslationService);
  return new FormSubmission(error => refusalOf(error) ?? translation.instant(changeFailureKey(error, failureKey)));
}
