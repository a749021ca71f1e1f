import { HttpErrorResponse } from '@angular/common/http';
import { inject } from '@angular/core';
import { isUnansweredStatus } from '@frame/http/request-timeout.interceptor';
import { TranslationService } from '@frame/language';
import { FormSubmission } from '@tovira/ui/forms';
import { filter, firstValueFrom, map, merge, type Observable } from 'rxjs';
import { toRequestError, type RequestError } from '../core';

/** Thrown within `submission.run` to keep the form open, with a translation key that says why, or without a word. */
export class Refusal extends Error {
  constructor(readonly translationKey = '') {
    super(translationKey);
  }
}

/** @param keyOf the text for a failure that the form knows more about */
export function makeSubmission(keyOf?: (error: RequestError) => string | undefined): FormSubmission {
  const translation = inject(TranslationService);
  return new FormSubmission(error => {
    if (error instanceof Refusal) return error.translationKey && translation.instant(error.translationKey);
    // Those of the store's slices are records already.
    const isRecord = !(error instanceof HttpErrorResponse || error instanceof Error);
    const failure = isRecord ? (error as RequestError) : toRequestError(error);
    const key = keyOf?.(failure);
    if (!key && failure.refusal) return failure.refusal;
    const isUnconfirmed = isUnansweredStatus(failure.status);
    const otherwise = 'cxhr.positionStructure.structuresDataError.errorTextMessage';
    return translation.instant(key ?? (isUnconfirmed ? 'mobile.common.changeUnconfirmed' : otherwise));
  });
}

/** For `submission.run`: the answer that a facade gives to a write, or a rejection with its error. */
export function outcomeOf<Answer>(
  answer$: Observable<Answer>,
  error$: Observable<RequestError | null>,
): Promise<Answer> {
  const failure$ = error$.pipe(
    filter(Boolean),
    map((error): never => {
      throw error as unknown as Error;
    }),
  );
  return firstValueFrom(merge(answer$, failure$));
}
