/*
 * Offers biometric checks to iOS pages, with the outcome taken from the phone's `biometrics`
 * setting instead of a prompt. Failures reach the page as bare numbers, which `PluginFailure`
 * carries unchanged.
 */
import { PluginFailure, type PluginPage, type PluginService } from './plug-in';

const SERVICE = 'TouchID';
const CANCELLED = -128;
const NO_MATCH = -1;
const NOT_AVAILABLE = -6;

export function installTouchId({ window, platform, exec }: PluginPage): void {
  if (platform !== 'ios') return;
  window.plugins!.touchid = {
    isAvailable: (succeed, fail) => exec(succeed, fail, SERVICE, 'isAvailable'),
    verifyFingerprintWithCustomPasswordFallbackAndEnterPasswordLabel: (message, label, succeed, fail) =>
      exec(succeed, fail, SERVICE, 'verify', [message, label]),
  };
}

export const touchId: PluginService = {
  isAvailable(_, { phone }) {
    if (phone.settings.biometrics === 'none') throw new PluginFailure(NOT_AVAILABLE);
    return 'face';
  },
  verify(_, { phone }) {
    const answer = phone.settings.biometrics;
    if (answer === 'none') throw new PluginFailure(NOT_AVAILABLE);
    // 'cancel' fails with -128 and any other unsuccessful setting with -1; 'success' falls through
    // and returns nothing.
    if (answer !== 'success') throw new PluginFailure(answer === 'cancel' ? CANCELLED : NO_MATCH);
  },
};
