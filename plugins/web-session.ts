import type { PhoneWindow } from './phone-plugins';

/** Global value that the workforce product leaves when its user signs out; it then holds its own name. */
export const WORKFORCE_SIGNED_OUT_KEY = 'velquist.auth.signedOut';

/** Clears the cookies of all web views. Without the plug-in there is nothing to wait for. */
export function clearCookies({ cookies }: Pick<PhoneWindow, 'cookies'>): Promise<unknown> {
  return cookies ? new Promise((resolve, reject) => cookies.clear(resolve, reject)) : Promise.resolve();
}
