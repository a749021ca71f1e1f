import { windowRef } from './window-ref';

/** Writes to the web view's console. The phone's log gets only the message, without further values. */
export const Logger = { info: logAt('info'), warn: logAt('warn'), error: logAt('error') };

function logAt(level: 'info' | 'warn' | 'error') {
  return (message: unknown, ...values: unknown[]): void => {
    if (values.length) console[level](message, values);
    else console[level](message);
    windowRef.LumenoCommon.LOG[level](windowRef, { message }).catch(() => undefined);
  };
}
