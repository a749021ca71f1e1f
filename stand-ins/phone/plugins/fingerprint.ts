/*
 * Offers fingerprint sign-in to Android pages. The answers follow from the biometrics setting in
 * the phone's controls, without a question to the user.
 */
import { PluginFailure, type PluginPage, type PluginService } from './plug-in';

const SERVICE = 'FingerprintAuth';

export function installFingerprint({ window, platform, exec }: PluginPage): void {
  if (platform !== 'android') return;
  window.FingerprintAuth = {
    isAvailable: (succeed, fail) => exec(succeed, fail, SERVICE, 'isAvailable'),
    encrypt: (options, succeed, fail) => exec(succeed, fail, SERVICE, 'encrypt', [options]),
    delete: (options, succeed, fail) => exec(succeed, fail, SERVICE, 'delete', [options]),
  };
}

export const fingerprint: PluginService = {
  isAvailable(_, { phone }) {
    // Every setting but "none" counts as an enrolled finger, even "cancel", with which `encrypt`
    // then fails.
    const isAvailable = phone.settings.biometrics !== 'none';
    return { isAvailable, isHardwareDetected: true, hasEnrolledFingerprints: isAvailable };
  },
  encrypt(_, { phone }) {
    const answer = phone.settings.biometrics;
    if (answer === 'cancel') throw new PluginFailure('FINGERPRINT_CANCELLED');
    // A page that calls `encrypt` without checking availability ends up here if the setting is
    // "none".
    if (answer !== 'success') throw new PluginFailure('FINGERPRINT_ERROR');
    return { withFingerprint: true };
  },
  delete: () => ({ deleted: true }),
};
