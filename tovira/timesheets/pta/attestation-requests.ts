import { DestroyRef, inject } from '@angular/core';
import { isUnanswered } from '@frame/http';
import { TranslationService } from '@frame/language';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import * as Pta from '@tovira/time';
import { first } from 'rxjs';

export interface AttestationOutcome {
  text: string;
  failed: boolean;
}

/**
 * Sends an approval or a reply and words its answer, once. The week's page and the day's live in the stack together,
 * so each hears only of its own request; when the page has gone by then, a toast tells of a failure.
 */
export function injectAttestationRequests() {
  const store = inject(Store);
  const actions = inject(Actions);
  const translation = inject(TranslationService);
  const destroyRef = inject(DestroyRef);

  return (
    request: ReturnType<typeof Pta.SubmitPtaTimeApprovals | typeof Pta.SendPtaAttestReply>,
    [successKey, failureKey]: readonly [string, string],
    show: (outcome: AttestationOutcome) => void,
  ): void => {
    actions
      .pipe(
        ofType(Pta.PtaAttestRequestSuccess, Pta.PtaAttestRequestFail),
        first(({ payload }) => payload.request === request.payload),
      )
      .subscribe(({ payload }) => {
        const response = 'response' in payload ? payload.response : null;
        const issues = response && (response.hasErrors || response.hasWarnings) ? response.messages : null;
        const isUnconfirmed = 'error' in payload && isUnanswered(payload.error);
        const failedKey = isUnconfirmed ? 'mobile.common.changeUnconfirmed' : failureKey;
        const text =
          issues?.map(({ text }) => text).join(',') ?? translation.instant(response ? successKey : failedKey);
        const failed = !response || !!issues;
        if (!destroyRef.destroyed) return show({ text, failed });
        const { current } = store.selectSignal(Pta.selectPtaEmployeeTimesheets)();
        if (current) store.dispatch(Pta.LoadPtaEmployeeTimesheet(current));
        store.dispatch(failed ? Pta.dangerToast(text) : Pta.successToast(successKey));
      });
    store.dispatch(request);
  };
}
