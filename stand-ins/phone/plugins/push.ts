/*
 * Gives a page a push object whose `init` opens one long-lived call and turns its results into
 * events. The phone's part keeps that call per web view, sends the push token through it first,
 * and later sends tapped notifications through the same call. A tap that finds no registered view
 * waits in `sessionStorage` until the next successful `init`.
 */
import type { PushNotice, PushPlugin, PushRegistration } from '@plugins/phone-plugins';
import type { WebViewName } from '../web-views';
import type { PluginCall, PluginPage, PluginService } from './plug-in';

const SERVICE = 'PushNotification';
type Notice = { registrationId: string } | PushNotice;

export function installPush({ window, exec }: PluginPage): void {
  const push: PushPlugin = {
    init(options) {
      const listeners: Record<string, ((value: never) => void)[]> = {};
      // An event without listeners is dropped, so the page has to attach its handlers with `on`
      // before the results of `init` arrive.
      const emit = (event: string, value: unknown) => listeners[event]?.forEach(listener => listener(value as never));
      exec(
        (notice: Notice) => emit('registrationId' in notice ? 'registration' : 'notification', notice),
        (reason: string) => emit('error', new Error(reason)),
        SERVICE,
        'init',
        [options],
      );
      return {
        on: (event: string, listener: (value: never) => void) => void (listeners[event] ??= []).push(listener),
        unregister: (succeed, fail) => exec(succeed, fail, SERVICE, 'unregister'),
      } as PushRegistration;
    },
    hasPermission: (succeed, fail) => exec(succeed, fail, SERVICE, 'hasPermission'),
  };
  window.PushNotification = push;
}

/** The pages that have registered for notifications. */
const registrations = new Map<WebViewName, PluginCall>();

const WAITING = 'stand-in.tapped-notification';

/**
 * Simulates a tap on a notification with this data. The app receives it when it comes to the foreground or has started.
 */
export function tapNotification(data: object): void {
  // `foreground` comes after the spread, so it is false even if `data` has a field with that name.
  const notice: PushNotice = { title: 'Notification', message: '', additionalData: { ...data, foreground: false } };
  // There is one slot: a second tap before registration replaces the first.
  if (!registrations.size) sessionStorage.setItem(WAITING, JSON.stringify(notice));
  for (const { report } of registrations.values()) report(notice);
}

export const push: PluginService = {
  async init(_, call) {
    const { phone, report } = call;
    if (!(await phone.permissionToNotify())) return new Promise(() => undefined); // Never resolves, as on a phone.
    registrations.set(call.view, call);
    // The token goes out before a waiting notice, so the page sees its registration first.
    report({ registrationId: phone.pushToken });
    const waiting = sessionStorage.getItem(WAITING);
    sessionStorage.removeItem(WAITING);
    if (waiting) report(JSON.parse(waiting) as PushNotice);
    // Staying pending keeps the call open; a returned value would be sent to the page as one more
    // result.
    return new Promise(() => undefined);
  },
  unregister: (_, { view }) => void registrations.delete(view),
  hasPermission: (_, { phone }) => ({ isEnabled: phone.settings.notifications === 'allowed' }),
};
