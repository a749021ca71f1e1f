import { inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { changeFailureKey, refusalOf } from '@tovira/time';
import type { PtaValidationResponse } from '@tovira/time/pta';
import { FormSubmission } from '@tovira/ui';

/** For a field of a form: a refusal is told in the server's messages, any other failure by the text with this key. */
export function ptaSubmission(failureKey: string): FormSubmission {
  const translation = inject(TranslationService);
  return new FormSubmission(error => {
    const { messages } = (error ?? {}) as Partial<PtaValidationResponse>;
    return (
      messages?.map(({ text }) => text).join(' ') ??
      refusalOf(error) ??
      translation.instant(changeFailureKey(error, failureKey))
    );
  });
}
