import type { PhoneWindow } from './phone-plugins';

/** Key of a global value that the workforce product sets, to this same text, when its user signs out. */
export const WORKFORCE_SIGNED_OUT_KEY = 'velquist.auth.signedOut';

/** Deletes the cookies of all web views. Without the plug-in, resolves at once. */
export function clearCookies({ cookies }: Pick<PhoneWindow, 'cookies'>): Promise<unknown> {
  return cookies ? new Promise((resolve, reject) => cookies.clear(resolve, reject)) : Promise.resolve();
}
