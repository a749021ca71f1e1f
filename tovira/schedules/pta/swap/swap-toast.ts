/*
 * Wraps a message in a toast with its own id, as success or danger.
 */
import { ShowToast, ToastType } from '@frame/contracts';
import { randomUuid } from '@frame/device';

export const swapToast = (message: string, wasAccepted: boolean) =>
  ShowToast({ id: randomUuid(), type: wasAccepted ? ToastType.Success : ToastType.Danger, message });
