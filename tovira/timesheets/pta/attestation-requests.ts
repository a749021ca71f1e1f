import { DestroyRef, inject } from '@angular/core';
import { TranslationService } from '@frame/language';
import { Actions, ofType } from '@ngrx/effects';
import { Store } from '@ngrx/store';
import { changeFailureKey, dangerToast, successToast } from '@tovira/time';
import {
  LoadPtaEmployeeTimesheet,
  PtaAttestRequestFail,
  PtaAttestRequestSuccess,
  selectPtaEmployeeTimesheets,
  type SendPtaAttestReply,
  type SubmitPtaTimeApprovals,
} from '@tovira/time/pta';
import { filter, firstValueFrom } from 'rxjs';

export interface AttestationOutcome {
  text: string;
  failed: boolean;
}

/**
 * Sends an approval or a reply, and returns the outcome as text. The pages of the week and of the day may both be in
 * the stack, so each only gets the outcome of its own request. If the page has been closed by then, a toast shows the
 * outcome instead and nothing is returned.
 */
export function injectAttestationRequests() {
  const store = inject(Store);
  const actions = inject(Actions);
  const translation = inject(TranslationService);
  const destroyRef = inject(DestroyRef);

  return async (
    request: ReturnType<typeof SubmitPtaTimeApprovals | typeof SendPtaAttestReply>,
    [successKey, failureKey]: readonly [string, string],
  ): Promise<AttestationOutcome | undefined> => {
    const answer = firstValueFrom(
      actions.pipe(
        ofType(PtaAttestRequestSuccess, PtaAttestRequestFail),
        filter(({ payload }) => payload.request === request.payload),
      ),
    );
    store.dispatch(request);
    const { payload } = await answer;
    const response = 'response' in payload ? payload.response : null;
    const issues = response && (response.hasErrors || response.hasWarnings) ? response.messages : null;
    const failedKey = 'error' in payload ? changeFailureKey(payload.error, failureKey) : failureKey;
    const text = issues?.map(({ text }) => text).join(',') ?? translation.instant(response ? successKey : failedKey);
    const failed = !response || !!issues;
    const { current } = store.selectSignal(selectPtaEmployeeTimesheets)();
    if (current) store.dispatch(LoadPtaEmployeeTimesheet(current));
    if (!destroyRef.destroyed) return { text, failed };
    store.dispatch(failed ? dangerToast(text) : successToast(successKey));
    return undefined;
  };
}
