/*
 * Answers a page's questions about the wireless network through promises. The network is the one
 * that the workforce plug-in reports, and the `online` setting decides whether the phone is
 * connected.
 */
import { PluginFailure, type PluginPage, type PluginService } from './plug-in';
import { WIFI } from './workforce';

const SERVICE = 'WifiWizard2';

export function installWifi({ window, exec }: PluginPage): void {
  const ask =
    <T>(action: string) =>
    () =>
      new Promise<T>((resolve, reject) => exec(resolve, reject, SERVICE, action));
  window.WifiWizard2 = {
    isWifiEnabled: ask('isWifiEnabled'),
    getConnectedSSID: ask('getConnectedSSID'),
    getConnectedBSSID: ask('getConnectedBSSID'),
  };
}

/**
 * Builds an action that returns a fixed value while online and fails offline, whereas
 * `isWifiEnabled` answers false then.
 */
const whenConnected =
  (value: string): PluginService[string] =>
  (_, { phone }) => {
    if (!phone.settings.online) throw new PluginFailure('GET_CONNECTED_NET_ID_ERROR');
    return value;
  };

export const wifi: PluginService = {
  isWifiEnabled: (_, { phone }) => phone.settings.online,
  getConnectedSSID: whenConnected(WIFI.ssid),
  getConnectedBSSID: whenConnected(WIFI.bssid),
};
