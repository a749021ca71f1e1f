import { Injectable, inject } from '@angular/core';
import { SenderName, appSenderName, runningInLumeno } from '@frame/contracts';
import { EventBusService } from '@shell/common/client';
import { FireEvents } from '@shell/common/constants';
import { firstValueFrom } from 'rxjs';

/** The user may take his time, in milliseconds. */
const PATIENCE = 24 * 60 * 60 * 1000;

/** Lets the shell ask, whose dialogs stand above all web views. The sign-in would cover those of the page that was left. */
@Injectable({ providedIn: 'root' })
export class ShellDialogService {
  private readonly eventBusService = inject(EventBusService);
  /** Whether the sign-in covers this page as soon as its user is signed out. */
  readonly isNeededAfterSignOut = inject(runningInLumeno) && inject(appSenderName) !== SenderName.ZUV_AUTH_FLOW;

  /** True once the user has pressed the first button. A dialog that cannot be shown counts as closed. */
  async ask(message: string, positiveButtonText: string, negativeButtonText?: string): Promise<boolean> {
    const question = { message, positiveButtonText, negativeButtonText };
    try {
      const { data } = await firstValueFrom(
        this.eventBusService.postMessageWithSingleResponse<{ buttonPressed?: string }>(
          FireEvents.CONF_DIALOG,
          question,
          undefined,
          PATIENCE,
        ),
      );
      return data?.buttonPressed === 'positive';
    } catch {
      return false;
    }
  }
}
