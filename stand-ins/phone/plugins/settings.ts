/*
 * Lets a page open the phone's settings, played here by a dialog. The page named 'location' leads
 * to the location mode, and any other name to this app's permissions. The call ends when the user
 * has tapped a button, and a changed setting is already applied by then.
 */
import type { PluginPage, PluginService } from './plug-in';

const SERVICE = 'NativeSettings';

export function installSettings({ window, exec }: PluginPage): void {
  window.cordova!.plugins.settings = {
    open: (page, succeed, fail) => exec(succeed, fail, SERVICE, 'open', [page]),
  };
}

export const settings: PluginService = {
  /** Opens the phone's location settings, or the settings of this app, where the user can change its permissions. */
  async open([page], { phone }) {
    if (page === 'location') {
      const buttons = { change: 'Use high accuracy', close: 'Close' };
      const choice = await phone.screen.ask({ title: 'Phone settings', message: 'Location services', buttons });
      if (choice === 'change') phone.change({ locationMode: 'high_accuracy' });
      return;
    }
    // The location button appears only after a denial; otherwise the spread below adds nothing.
    const location: Record<string, string> =
      phone.settings.locationPermission === 'denied' ? { location: 'Allow location' } : {};
    // 'undecided' counts as not allowed, so the button then offers to allow.
    const isAllowed = phone.settings.notifications === 'allowed';
    const choice = await phone.screen.ask({
      title: 'Phone settings',
      message: `Notifications of this app are ${isAllowed ? 'allowed' : 'not allowed'}.`,
      buttons: { change: isAllowed ? 'Forbid notifications' : 'Allow notifications', ...location, close: 'Close' },
    });
    if (choice === 'location') phone.change({ locationPermission: 'allowed' });
    if (choice === 'change') phone.change({ notifications: isAllowed ? 'denied' : 'allowed' });
  },
};
