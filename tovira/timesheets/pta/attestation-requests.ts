import { inject } from '@angular/core';
import { isOutcomeOf } from '@frame/contracts';
import { TranslationService } from '@frame/language';
import { injectPage } from '@frame/navigation';
import { Actions, ofType } from '@ngrx/effects';
import { Store, type Action } from '@ngrx/store';
import { dangerToast, withHeader } from '@tovira/time';
import { changeFailureKey, refusalOf } from '@tovira/ui/forms/refusal';
import {
  injectOutcomeToast,
  LoadPtaEmployeeTimesheet,
  PtaAttestRequestFail,
  PtaAttestRequestSuccess,
  selectPtaEmployeeTimesheets,
  type SendPtaAttestReply,
  type SubmitPtaTimeApprovals,
} from '@tovira/time/pta';
import { filter, firstValueFrom } from 'rxjs';
import { injectPtaTimesheetTitle } from './shown-timesheet';

export interface AttestationOutcome {
  text: string;
  /** The same as a toast. */
  toast: Action;
  failed: boolean;
  /** The request's error, unless the server has answered with the reason. */
  error?: unknown;
}

/**
 * Sends an approval or a reply, and returns the outcome. If the user sees another page, week or day by then, a toast shows
 * the outcome instead and nothing is returned.
 * @param subject what the page shows, such as the week
 */
export function injectAttestationRequests(subject: () => unknown) {
  const store = inject(Store);
  const actions = inject(Actions);
  const translation = inject(TranslationService);
  const page = injectPage();
  const titleOf = injectPtaTimesheetTitle();
  const outcomeToast = injectOutcomeToast();

  return async (
    write: ReturnType<typeof SubmitPtaTimeApprovals | typeof SendPtaAttestReply>,
    [successKey, failureKey]: readonly [string, string],
  ): Promise<AttestationOutcome | undefined> => {
    const [sentFrom, title] = [subject(), titleOf()];
    const answer = firstValueFrom(
      actions.pipe(
        ofType(PtaAttestRequestSuccess, PtaAttestRequestFail),
        filter(outcome => isOutcomeOf(write, outcome)),
      ),
    );
    store.dispatch(write);
    const { payload } = await answer;
    const response = 'response' in payload ? payload.response : null;
    const issues = response && (response.hasErrors || response.hasWarnings) ? response.messages : null;
    const error = 'error' in payload ? payload.error : undefined;
    const failedKey = error ? changeFailureKey(error, failureKey) : failureKey;
    const refusal = refusalOf(error);
    const text =
      issues?.map(({ text }) => text).join(',') ?? refusal ?? translation.instant(response ? successKey : failedKey);
    const failed = !response || response.hasErrors;
    const { current } = store.selectSignal(selectPtaEmployeeTimesheets)();
    if (current) store.dispatch(LoadPtaEmployeeTimesheet(current));
    const toast = response ? outcomeToast(response, successKey) : dangerToast(text);
    if (page.isShown() && subject() === sentFrom) return { text, toast, failed, error };
    store.dispatch(withHeader(title, toast));
    return undefined;
  };
}
