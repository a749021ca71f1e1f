/*
 * Tells Android pages which web view packages the phone has. Both answers carry the version of the
 * browser that really runs the page.
 */
import type { WebViewPackage } from '@plugins/phone-plugins';
import type { PluginPage, PluginService } from './plug-in';

const SERVICE = 'WebViewChecker';

export function installWebViewChecker({ window, platform, exec }: PluginPage): void {
  if (platform !== 'android') return;
  // Returns a function, so the call is made when the page asks and not during installation.
  const ask = (action: string) => () =>
    new Promise<WebViewPackage>((resolve, reject) => exec(resolve, reject, SERVICE, action));
  window.plugins!.webViewChecker = {
    getCurrentWebViewPackageInfo: ask('current'),
    getAndroidWebViewPackageInfo: ask('system'),
  };
}

/**
 * Falls back to a fixed version in browsers whose user agent doesn't mention Chrome.
 */
const chromeVersion = () => /Chrome\/([\d.]+)/.exec(navigator.userAgent)?.[1] ?? '124.0.0.0';

export const webViewChecker: PluginService = {
  current: () => ({ packageName: 'com.android.chrome', versionName: chromeVersion() }),
  system: () => ({ packageName: 'com.google.android.webview', versionName: chromeVersion() }),
};
