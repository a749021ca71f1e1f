import { PluginFailure, type PluginPage, type PluginService } from './plug-in';

const SERVICE = 'FingerprintAuth';
const ERRORS = {
  FINGERPRINT_CANCELLED: 'FINGERPRINT_CANCELLED',
  FINGERPRINT_ERROR: 'FINGERPRINT_ERROR',
  INIT_CIPHER_FAILED: 'INIT_CIPHER_FAILED',
};

export function installFingerprint({ window, platform, exec }: PluginPage): void {
  if (platform !== 'android') return;
  window.FingerprintAuth = {
    errors: ERRORS,
    isAvailable: (succeed, fail) => exec(succeed, fail, SERVICE, 'isAvailable'),
    encrypt: (options, succeed, fail) => exec(succeed, fail, SERVICE, 'encrypt', [options]),
    delete: (options, succeed, fail) => exec(succeed, fail, SERVICE, 'delete', [options]),
  };
}

export const fingerprint: PluginService = {
  isAvailable(_, { phone }) {
    const isAvailable = phone.settings.biometrics !== 'none';
    return { isAvailable, isHardwareDetected: true, hasEnrolledFingerprints: isAvailable };
  },
  encrypt(_, { phone }) {
    const answer = phone.settings.biometrics;
    if (answer === 'cancel') throw new PluginFailure(ERRORS.FINGERPRINT_CANCELLED);
    if (answer !== 'success') throw new PluginFailure(ERRORS.FINGERPRINT_ERROR);
    return { withFingerprint: true };
  },
  delete: () => ({ deleted: true }),
};
