import { FIRE_EVENT_RESULTS, INTERVAL, Platform, READY_TIMEOUT, ZERO, ZUV_READY_RESULTS } from './constants';
import type { NativeObjects, OperationResult } from './types';

export type HandOffResult = OperationResult & { data: string };

export function devicePlatform(page: NativeObjects): 'android' | 'ios' {
  return Object.hasOwn(page, 'ZuvPlatform') ? Platform.Android : Platform.iOS;
}

export function isAndroid(page: NativeObjects): boolean {
  return devicePlatform(page) === Platform.Android;
}

export function isIos(page: NativeObjects): boolean {
  return devicePlatform(page) === Platform.iOS;
}

export function providerReady(page: NativeObjects): boolean {
  return Object.hasOwn(page, 'ZUVIdProvider');
}

/** The id of this web view. Throws before the bridge is ready: wait with `zuvReady` first. */
export function getProvider(page: NativeObjects): unknown {
  if (!page.ZUVIdProvider) throw new Error('The page has no ZUVIdProvider: wait with zuvReady before using the shell.');
  return page.ZUVIdProvider.getID();
}

/** Passes a text to a native object: by a call on Android, by the script message handler of that name on iOS. */
export function callNative(page: NativeObjects, name: 'ZUVEvent' | 'ZUVMobileLog', text: string): void {
  if (!isAndroid(page)) page.webkit!.messageHandlers![name]!.postMessage(text);
  else if (name === 'ZUVEvent') page.ZUVEvent!.fireEvent(text);
  else page.ZUVMobileLog!.log(text);
}

/** Passes a message to the shell. Success means that the shell has it, not that anybody has received it. */
export async function fireEvent(page: NativeObjects, text: string): Promise<HandOffResult> {
  try {
    callNative(page, 'ZUVEvent', text);
  } catch {
    throw { ...FIRE_EVENT_RESULTS.FAIL, data: text };
  }
  return { ...FIRE_EVENT_RESULTS.SUCCESS, data: text };
}

/** Waits until the shell's bridge is on the page. Checks for the first time after one interval. */
export function zuvReady(page: NativeObjects, polls: number = READY_TIMEOUT): Promise<OperationResult> {
  return new Promise((resolve, reject) => {
    let count: number = ZERO;
    const timer = setInterval(() => {
      if (providerReady(page)) {
        clearInterval(timer);
        resolve({ ...ZUV_READY_RESULTS.SUCCESS });
      } else if (++count >= polls) {
        clearInterval(timer);
        reject({ ...ZUV_READY_RESULTS.FAIL });
      }
    }, INTERVAL);
  });
}
