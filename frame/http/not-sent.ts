import { HttpContextToken } from '@angular/common/http';
import { ExplainedError } from './explained-error';

/** A change never left the device, so the server knows nothing of it. */
export class NotSentError extends ExplainedError {
  readonly isNotSent = true;

  constructor(message = 'The device is offline.', translationKey = 'mobile.common.notSent') {
    super(message, translationKey);
  }
}

/** The user was asked something before a change was sent, and said no. They need no message. */
export class CancelledError extends Error {
  readonly isNotSent = true;
}

/** Whether the request never left the device. Errors of several libraries say so with `isNotSent`. */
export const isNotSent = (error: unknown): boolean => !!(error as { isNotSent?: boolean } | null)?.isNotSent;

/** Set it on a request that changes nothing although its method says so, such as a search by POST. */
export const CHANGES_NOTHING = new HttpContextToken(() => false);
