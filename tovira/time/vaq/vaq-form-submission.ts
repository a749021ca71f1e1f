import { inject } from '@angular/core';
import { FormSubmission } from '@tovira/ui/forms/form-submission';
import { VaqTimeHelperService } from './vaq-time-helper.service';
import type { VaqProduct } from './vaq-values';

/** A `FormSubmission` that can show why this product's server refused a change. */
export function injectVaqSubmission(product: VaqProduct): FormSubmission {
  const texts = inject(VaqTimeHelperService);
  return new FormSubmission(error => texts.getErrorMessageTranslated(error, product));
}
