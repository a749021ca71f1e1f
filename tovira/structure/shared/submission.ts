import { inject } from '@angular/core';
import { ExplainedError } from '@frame/http/explained-error';
import { TranslationService } from '@frame/language';
import { FormSubmission } from '@tovira/ui/forms';
import { changeFailureKey } from '@tovira/ui/forms/refusal';
import { toRequestError, type RequestError } from '../core';

/** Throw this in `submission.run` to keep the form open. The translation key says why. */
export class Refusal extends Error {
  constructor(readonly translationKey: string) {
    super(translationKey);
  }
}

/** @param keyOf the text for a failure that the form knows more about */
export function makeSubmission(keyOf?: (error: RequestError) => string | undefined): FormSubmission {
  return new FormSubmission(injectReasonOf(keyOf));
}

/** The message for an error of a change. */
export function injectReasonOf(keyOf?: (error: RequestError) => string | undefined): (error: unknown) => string {
  const translation = inject(TranslationService);
  return error => {
    if (error instanceof Refusal) return translation.instant(error.translationKey);
    const failure = toRequestError(error);
    const key = error instanceof ExplainedError ? error.translationKey : keyOf?.(failure);
    if (!key && failure.refusal) return failure.refusal;
    const otherwise = 'cxhr.positionStructure.structuresDataError.errorTextMessage';
    return translation.instant(key ?? changeFailureKey(error, otherwise));
  };
}
