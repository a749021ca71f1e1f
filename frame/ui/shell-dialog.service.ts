import { Injectable, inject } from '@angular/core';
import { SenderName, appSenderName, runningInLumeno } from '@frame/contracts';
import { EventBusService } from '@shell/common/client';
import { FireEvents } from '@shell/common/constants';
import { firstValueFrom } from 'rxjs';

/** How long the user may take to answer, in milliseconds. */
const ANSWER_TIMEOUT = 24 * 60 * 60 * 1000;

/** Opens dialogs of the shell, which are above all web views. The sign-in would cover a dialog of this page. */
@Injectable({ providedIn: 'root' })
export class ShellDialogService {
  private readonly eventBusService = inject(EventBusService);
  /** Whether the sign-in covers this page after a sign-out. */
  readonly isNeededAfterSignOut = inject(runningInLumeno) && inject(appSenderName) !== SenderName.ZUV_AUTH_FLOW;

  /** Resolves to whether the user has pressed the first button. False if the dialog can't be shown. */
  async ask(message: string, positiveButtonText: string, negativeButtonText?: string): Promise<boolean> {
    const question = { message, positiveButtonText, negativeButtonText };
    try {
      const { data } = await firstValueFrom(
        this.eventBusService.postMessageWithSingleResponse<{ buttonPressed?: string }>(
          FireEvents.CONF_DIALOG,
          question,
          undefined,
          ANSWER_TIMEOUT,
        ),
      );
      return data?.buttonPressed === 'positive';
    } catch {
      return false;
    }
  }
}
