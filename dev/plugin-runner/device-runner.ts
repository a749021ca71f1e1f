/*
 * Shows the phone's position, network, device facts and trace log, and lets a tester replace some
 * of them with presets. A chosen preset is kept in a field and also stored as a global property.
 * The methods that show the position and the network answer from the field first and ask the phone
 * if it is null. The trace buttons follow the options that the utilities report, which are read
 * again after each action.
 */
import { UtilityAction } from '@plugins/velquist/commands';
import { answerOf } from '@plugins/velquist/database';
import { morlekWifiLocation } from '@plugins/velquist/faces';
import { byId } from '../shared/dom';
import { DevServers } from '../shared/servers';
import { mlkDatabase, mlkUtilities, page, show, showMessage, showValue, valueOf } from './faces';
import type { Area } from './maps';

const FROM_UTILITIES = 'Response From Utils';

/** The options of the automation controls. With the first network and position, the phone's real values are used. */
const NETWORKS = [
  null,
  ...[1, 2, 3].map(number => ({ ssid: `Site-${number * 3}`, bssid: `02:00:00:00:01:0${number}` })),
];
const POSITIONS = [
  null,
  { latitude: 42.3601, longitude: -71.0589 },
  { latitude: 45.5019, longitude: -73.5674 },
  { latitude: -33.8688, longitude: 151.2093 },
];
const RADII = [0, 50, 200, 1000];
/**
 * The second entry leaves out `isCorporateDevice`, so a missing value can be tried as well as
 * false and true.
 */
const MANAGED_CONFIGS = [
  null,
  { serverUrl: DevServers.workforce },
  { serverUrl: DevServers.workforce, isCorporateDevice: false },
  { serverUrl: DevServers.workforce, isCorporateDevice: true },
];
/**
 * Maps each trace option to the id of the button that it enables.
 */
const TRACE_BUTTONS = {
  [UtilityAction.START_TRACE]: 'tracingStart',
  [UtilityAction.STOP_TRACE]: 'tracingStop',
  [UtilityAction.SHARE_TRACE]: 'tracingShare',
};

/** The phone's position, network, device data and trace log, and the presets that replace them in automated runs. */
export class DeviceRunner {
  private network: (typeof NETWORKS)[number] = null;
  private position: (typeof POSITIONS)[number] = null;
  private radius = RADII[2]!;

  /** The location of the maps' test data. */
  get area(): Area {
    // Without a preset this is the first fixed position, not the phone's: 42.3601, -71.0589 with a
    // radius of 200 at the start.
    return { ...(this.position ?? POSITIONS[1]!), radius: this.radius };
  }

  /**
   * The control passes its index as text: `2` picks `Site-6`. The field is assigned while the
   * arguments are evaluated, so it holds the preset before storing begins.
   */
  readonly presetWifi = (index: string) => this.store('AUTOMATION_WIFI', (this.network = NETWORKS[Number(index)]));
  readonly presetPosition = (index: string) => this.store('AUTOMATION_GEO', (this.position = POSITIONS[Number(index)]));
  readonly presetRadius = (index: string) => this.store('AUTOMATION_RADIUS', (this.radius = RADII[Number(index)]));
  /**
   * Has no field, because no method here reads this preset back.
   */
  readonly presetManagedConfig = (index: string) => this.store('AUTOMATION_EMM', MANAGED_CONFIGS[Number(index)]);

  listFacts(): void {
    // Methods of the device object are left out, and without a device object the list becomes
    // empty.
    const facts = Object.entries(page.device ?? {}).filter(([, value]) => typeof value !== 'function');
    const lines = facts.map(([name, value]) => `${name}: ${String(value)}`);
    byId('device').replaceChildren(
      ...lines.map(textContent => Object.assign(document.createElement('li'), { textContent })),
    );
  }

  getLocation(): void {
    const tell = ({ latitude, longitude }: Omit<Area, 'radius'>) => show(`${latitude}, ${longitude}`, 'Location');
    if (this.position) return tell(this.position);
    navigator.geolocation.getCurrentPosition(
      ({ coords }) => tell(coords),
      ({ message }) => show(message, 'Error'),
    );
  }

  async getWifiLocation(): Promise<void> {
    // Wraps the preset like an answer from the phone, with its value as JSON, so `showValue` can
    // take either. A null network stays null and leads to the phone.
    const preset = this.network && { status: true, value: JSON.stringify(this.network) };
    showValue(preset ?? (await answerOf(morlekWifiLocation.getWiFiLocation)), 'WIFI Location');
  }

  async canShowOptIn(): Promise<void> {
    const state = valueOf<Record<string, unknown>>(await mlkUtilities.canShowOptInDialog());
    if (!state) return;
    const fields = ['canShowOptinDialog', 'currentPermissionSetting', 'notificationOptinCounter'];
    show(fields.map(field => `${field}: ${String(state[field])}`).join('\n'), FROM_UTILITIES);
  }

  async updateTraceMenu(): Promise<void> {
    const offer = (options: string[]) =>
      Object.entries(TRACE_BUTTONS).forEach(
        ([option, id]) => (byId<HTMLButtonElement>(id).disabled = !options.includes(option)),
      );
    // Disables the three buttons while the answer is awaited, so an outdated option can't be
    // clicked; without a list they stay disabled.
    offer([]);
    offer(valueOf<string[]>(await mlkUtilities.getTraceMenuOptions()) ?? []);
  }

  async trace(action: string): Promise<void> {
    showMessage(await mlkUtilities.perform('WRITE', action), FROM_UTILITIES);
    // An action can change what is possible next, so the options are read again after it.
    await this.updateTraceMenu();
  }

  /** A global property, from which automation tools read the active preset. */
  private async store(key: string, preset: unknown): Promise<void> {
    // The test is for null, not for falsy values, so a radius of 0 is stored as `0`.
    const value = preset === null ? '' : JSON.stringify(preset);
    // The later `value` replaces the one in the answer, so the text just stored is shown with the
    // answer's other fields.
    showValue({ ...(await mlkDatabase.setGlobalProperty(key, value)), value }, key);
  }
}
