import { PluginFailure, type PluginPage, type PluginService } from './plug-in';

const TAB_SERVICE = 'BrowserTab';
const SESSION_SERVICE = 'ASWebAuthSession';

/** Opens the identity server's page: in a browser tab on Android, in the system's authentication session on iOS. */
export function installIdentityBrowser({ window, platform, exec }: PluginPage): void {
  const { plugins } = window.cordova!;
  if (platform === 'android') {
    plugins.browsertab = {
      isAvailable: (succeed, fail) => exec(succeed, fail, TAB_SERVICE, 'isAvailable'),
      openUrl: (address, succeed, fail) => exec(succeed, fail, TAB_SERVICE, 'openUrl', [address]),
      close: (succeed, fail) => exec(succeed, fail, TAB_SERVICE, 'close'),
    };
  } else {
    plugins.ASWebAuthSession = {
      start: (callbackScheme, address, succeed, fail) =>
        exec(succeed, fail, SESSION_SERVICE, 'start', [callbackScheme, address]),
    };
  }
}

/**
 * The tab covers the app: the page gets "pause" and "resume" events, and `handleOpenURL` is called with the returned
 * URL.
 */
export const browserTab: PluginService = {
  isAvailable: () => true,
  openUrl([address], { phone, view }) {
    phone.tell(view, { kind: 'document-event', name: 'pause' });
    void phone.screen.browse(String(address), 'Sign-in page').then(returned => {
      if (returned) phone.tell(view, { kind: 'open-address', address: returned });
      phone.tell(view, { kind: 'document-event', name: 'resume' });
    });
  },
  close: (_, { phone }) => phone.screen.closeBrowser(),
};

export const authenticationSession: PluginService = {
  async start([callbackScheme, address], { phone }) {
    const returned = await phone.screen.browse(String(address), 'Sign-in page');
    const scheme = String(callbackScheme).replace(/:.*$/, '');
    if (!returned?.startsWith(`${scheme}:`)) throw new PluginFailure('The user cancelled the sign-in.');
    return returned;
  },
};
