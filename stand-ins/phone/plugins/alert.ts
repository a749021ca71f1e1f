/*
 * Offers pages `navigator.notification.alert` and shows it as a dialog on the phone's screen; both
 * halves must keep the argument order message, title, button, since `exec` passes them by
 * position.
 */
import type { PluginPage, PluginService } from './plug-in';

const SERVICE = 'Notification';

export function installAlert({ window, exec }: PluginPage): void {
  const notification = {
    alert: (message: string, closed: () => void, title = 'Alert', button = 'OK') =>
      exec(closed, null, SERVICE, 'alert', [message, title, button]),
  };
  Object.defineProperty(window.navigator, 'notification', { value: notification, configurable: true });
}

export const alert: PluginService = {
  alert: ([message, title, button], { phone }) =>
    phone.screen.ask({ title: String(title), message: String(message), buttons: { close: String(button) } }),
};
