import type { PluginPage, PluginService } from './plug-in';

const SERVICE = 'NativeSettings';

export function installSettings({ window, exec }: PluginPage): void {
  window.cordova!.plugins.settings = {
    open: (page, succeed, fail) => exec(succeed, fail, SERVICE, 'open', [page]),
  };
}

export const settings: PluginService = {
  /** The phone's page about this app: here the user decides about notifications. */
  async open([page], { phone }) {
    const isAllowed = phone.settings.notifications === 'allowed';
    const choice = await phone.screen.ask({
      title: 'Phone settings',
      message: `Page "${String(page)}". Notifications of this app are ${isAllowed ? 'allowed' : 'not allowed'}.`,
      buttons: { change: isAllowed ? 'Do not allow' : 'Allow', close: 'Close' },
    });
    if (choice === 'change') phone.change({ notifications: isAllowed ? 'denied' : 'allowed' });
  },
};
