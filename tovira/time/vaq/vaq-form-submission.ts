import { inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { FormSubmission } from '@tovira/ui/forms/form-submission';
import { vaqErrorText } from './vaq-error-text';
import type { VaqProduct } from './vaq-values';

/** A `FormSubmission` that can show why this product's server refused a change. */
export function injectVaqSubmission(product: VaqProduct): FormSubmission {
  const translation = inject(TranslationService);
  return new FormSubmission(error => vaqErrorText(translation, error, product));
}
