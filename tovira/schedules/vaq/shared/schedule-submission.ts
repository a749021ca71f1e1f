import { inject } from '@angular/core';
import { VaqTimeHelperService } from '@tovira/time/vaq';
import { FormSubmission } from '@tovira/ui';

/** For a field of a form: the product's refusals are told in its own words. */
export function scheduleSubmission(): FormSubmission {
  const texts = inject(VaqTimeHelperService);
  return new FormSubmission(error => texts.getErrorMessageTranslated(error, 'sched'));
}
