/*
 * Offers a hardware check to Android pages only; the phone's part returns without throwing, so the
 * check succeeds without a value.
 */
import type { PluginPage, PluginService } from './plug-in';

const SERVICE = 'CheckSecureHardware';

export function installSecureHardwareCheck({ window, platform, exec }: PluginPage): void {
  if (platform !== 'android') return;
  window.cordova!.plugins.CheckSecureHardware = {
    check: (succeed, fail) => exec(succeed, fail, SERVICE, 'check'),
  };
}

export const secureHardwareCheck: PluginService = { check: () => undefined };
