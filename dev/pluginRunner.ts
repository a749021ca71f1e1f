import { ExamplePages } from '../handlers/example/example-pages';
import { DeviceRunner } from './plugin-runner/device-runner';
import { mlkAppReview, mlkDatabase, page, show, showValue } from './plugin-runner/faces';
import { showPunchMap, showTimecardMap } from './plugin-runner/maps';
import { OfflineRunner } from './plugin-runner/offline-runner';
import { onDeviceReady } from './shared/dom';

const offline = new OfflineRunner();
const device = new DeviceRunner();

function openInAppBrowser(url: string): void {
  if (page.cordova?.InAppBrowser) page.cordova.InAppBrowser.open(url, '_blank', 'location=yes');
  else show('The in-app browser is missing.', 'Error');
}

/** Functions by a button's `data-run`. Its `data-with` contains the arguments, separated by "|". */
const ACTIONS: Record<string, (...args: string[]) => unknown> = {
  backToServerPage: () => location.assign('../modules/velquist/index.html'),
  presetWifi: device.presetWifi,
  presetPosition: device.presetPosition,
  presetRadius: device.presetRadius,
  presetManagedConfig: device.presetManagedConfig,
  getAppId: () => show(page.device?.uuid ?? 'This is no phone.', 'AppID'),
  canShowOptIn: () => device.canShowOptIn(),
  showPunchMap: () => showPunchMap(device.area),
  showTimecardMap: () => showTimecardMap(device.area),
  getAppReviewConfig: async () => show(JSON.stringify(await mlkAppReview.readConfig()), 'App Review'),
  sendLoginEvent: async () => {
    await mlkAppReview.saveEvent({ name: 'login', time: Date.now() });
    show('The login event is saved.', 'App Review');
  },
  startInAppBrowser: () => openInAppBrowser(ExamplePages.publicWebSite),
  getLocation: () => device.getLocation(),
  getWifiLocation: () => device.getWifiLocation(),
  chooseServer: key => offline.chooseServer(key),
  toggleOffline: () => offline.toggleOffline(),
  setSession: (key, name, id) => offline.setSession(key, name, id),
  getSession: async () => showValue(await mlkDatabase.getCurrentSession()),
  clearSession: () => offline.clearSession(),
  listServers: () => offline.listServers(),
  listUsers: () => offline.listUsers(),
  toggleDbServer: () => offline.toggleDbServer(),
  toggleDbUser: () => offline.toggleDbUser(),
  setDbSession: () => offline.setDbSession(),
  savePunch: () => offline.savePunch(),
  resetDevice: () => offline.setDeviceReset(true),
  listPunches: () => offline.listPunches(),
  deletePunches: () => offline.deletePunches(),
  listUsersWithPunches: () => offline.listUsersWithPunches(),
  setValue: command => offline.setValue(command),
  getValue: command => offline.getValue(command),
  toggleClearProperty: () => offline.toggleClearProperty(),
  setProperty: key => offline.setProperty(key),
  getProperty: async key => showValue(await mlkDatabase.getGlobalProperty(key)),
  updateTraceMenu: () => device.updateTraceMenu(),
  trace: action => device.trace(action),
};

async function run({ dataset }: HTMLElement): Promise<void> {
  try {
    await ACTIONS[dataset['run']!](...(dataset['with']?.split('|') ?? []));
  } catch (error) {
    show(error instanceof Error ? error.message : JSON.stringify(error), 'Error');
  }
}

for (const button of document.querySelectorAll<HTMLElement>('[data-run]')) {
  button.addEventListener('click', () => void run(button));
}
// Messages from the test frame.
window.addEventListener('HCM', event => openInAppBrowser((event as CustomEvent<{ url: string }>).detail.url));
offline.chooseServer('S1');
onDeviceReady(() => {
  device.listFacts();
  void device.updateTraceMenu();
});
