import { DestroyRef, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import * as Pta from '@tovira/time';
import { filter, firstValueFrom } from 'rxjs';

export interface AttestationOutcome {
  text: string;
  failed: boolean;
}

/**
 * Sends an approval or a reply and words its answer. The week's page and the day's live in the stack together, so each
 * hears only of its own request; when the page has gone by then, a toast tells of the answer, and nothing is returned.
 */
export function injectAttestationRequests() {
  const store = inject(Store);
  const actions = inject(Actions);
  const translation = inject(TranslationService);
  const destroyRef = inject(DestroyRef);

  return async (
    request: ReturnType<typeof Pta.SubmitPtaTimeApprovals | typeof Pta.SendPtaAttestReply>,
    [successKey, failureKey]: readonly [string, string],
  ): Promise<AttestationOutcome | undefined> => {
    const answer = firstValueFrom(
      actions.pipe(
        ofType(Pta.PtaAttestRequestSuccess, Pta.PtaAttestRequestFail),
        filter(({ payload }) => payload.request === request.payload),
      ),
    );
    store.dispatch(request);
    const { payload } = await answer;
    const response = 'response' in payload ? payload.response : null;
    const issues = response && (response.hasErrors || response.hasWarnings) ? response.messages : null;
    const failedKey = 'error' in payload ? Pta.changeFailureKey(payload.error, failureKey) : failureKey;
    const text = issues?.map(({ text }) => text).join(',') ?? translation.instant(response ? successKey : failedKey);
    const failed = !response || !!issues;
    const { current } = store.selectSignal(Pta.selectPtaEmployeeTimesheets)();
    if (current) store.dispatch(Pta.LoadPtaEmployeeTimesheet(current));
    if (!destroyRef.destroyed) return { text, failed };
    store.dispatch(failed ? Pta.dangerToast(text) : Pta.successToast(successKey));
    return undefined;
  };
}
