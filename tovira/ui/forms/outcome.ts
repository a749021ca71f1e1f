import { CancelledError, ChangedMeanwhileError, isNotSent } from '@frame/http/not-sent';
import { UnconfirmedError } from '@frame/http/explained-error';

/**
 * What a failed change has come to:
 * - `refused`: the server doesn't have it, and the user can change it.
 * - `cancelled`: the same, because the user has said no to a question. They need no message.
 * - `unconfirmed`: the server may have it.
 *
 * @param isRetry whether the same change got no answer before. An error that says nothing about that try leaves it open:
 * the change wasn't sent again, got no answer either, or the server didn't look at it. If somebody else has changed the same
 * value meanwhile, the user decides whose stays.
 */
export function outcomeOf(error: unknown, isRetry: boolean): 'refused' | 'cancelled' | 'unconfirmed' {
  const { name, status = 400 } = (error ?? {}) as { name?: string; status?: number };
  const isTooSlow = name === 'TimeoutError';
  if (error instanceof ChangedMeanwhileError) return 'refused';
  const saysNothing = isNotSent(error) || isTooSlow || [0, 401, 408, 429].includes(status) || status >= 500;
  if (error instanceof UnconfirmedError || (isRetry && saysNothing)) return 'unconfirmed';
  return error instanceof CancelledError ? 'cancelled' : 'refused';
}

/**
 * For the next of several changes: `await save().catch(afterAnother)`. If it wasn't sent, the ones before it have been made
 * all the same. So the form stays locked, and goes on with this one when the user tries again.
 */
export function afterAnother(error: unknown): never {
  throw isNotSent(error)
    ? new UnconfirmedError('Only some of the changes were sent.', 'mobile.form.unconfirmed')
    : error;
}
