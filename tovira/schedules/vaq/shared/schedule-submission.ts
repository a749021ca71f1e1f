import { inject } from '@angular/core';
import { VaqTimeHelperService } from '@tovira/time/vaq';
import { FormSubmission } from '@tovira/ui';

/** The `FormSubmission` of a form: shows the product's own messages if it refuses the request. */
export function scheduleSubmission(): FormSubmission {
  const texts = inject(VaqTimeHelperService);
  return new FormSubmission(error => texts.getErrorMessageTranslated(error, 'sched'));
}
