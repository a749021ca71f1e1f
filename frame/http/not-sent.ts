import { HttpContextToken } from '@angular/common/http';
import { ExplainedError } from './explained-error';

/** A change never left the device, so the server knows nothing of it. */
export class NotSentError extends ExplainedError {
  readonly isNotSent = true;

  constructor(
    message = 'The device is offline.',
    translationKey = 'mobile.common.notSent',
    translationParams?: Record<string, string>,
  ) {
    super(message, translationKey, translationParams);
  }
}

/**
 * Somebody else has changed a value after the user's form had opened, and the user has changed it, too. The form shows
 * what it is now. If the user sends the form again, it is replaced.
 */
export class ChangedMeanwhileError extends NotSentError {
  constructor(now: string) {
    super('Somebody else has changed the same value.', 'mobile.common.changedMeanwhile', { now });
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
