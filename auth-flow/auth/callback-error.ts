import { ShowToastLocalized, ToastType, type LoggerService } from '@frame/contracts';
import { randomUuid } from '@frame/device';

/** For an identity server that returned with an error: notes it, and gives the notice for the user. */
export function callbackErrorToast(logger: LoggerService, code: string | null, description?: string | null) {
  logger.error(`Identity callback error. Code: ${code}, Description: ${description}`);
  return ShowToastLocalized({
    id: randomUuid(),
    translationKey: 'mobile.login.genericMobileErrorMessage',
    type: ToastType.Danger,
  });
}
