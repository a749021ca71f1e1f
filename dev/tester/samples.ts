/*
 * Supplies example data for messages to the shell, looked up in two steps: an option value gives a
 * label through `typesMap`, and the label gives its data through `getDataForType`. The table of
 * samples is a function, so each lookup builds it anew, while the labels are numbered just once,
 * when the module loads. Numbers follow the order of the entries: "1" is `AuthFlowDone` and "2" is
 * `cancelGlobalDataSubscription`, so an entry added in the middle moves the numbers of those after
 * it.
 */
import { ExamplePages, examplePageAddress } from '../../handlers/example/example-pages';
import { DevServers } from '../shared/servers';

/**
 * Shared by the samples that read, delete and cancel, for both global and user data, so that they
 * all address the same entry.
 */
const KEY = { key: 'myKey' };
/**
 * Spreads `KEY`, so that what a set sample stores is found by the get and delete samples. The
 * value is Base64: 38 characters become 52, with one "=" at the end.
 */
const KEY_AND_VALUE = { ...KEY, value: btoa('A short sentence to keep in the shell.') };
/**
 * The `.example` ending is reserved and belongs to no real host, so the DELETE and POST samples
 * need another address before a server can answer them. GET and PUT use the workforce development
 * server.
 */
const PLACEHOLDER_URL = 'https://your.server.example/your/path';
/**
 * Headers are a list of name and value pairs here, not an object keyed by name. The POST and PUT
 * samples share the list.
 */
const HEADERS = [
  { name: 'First-Header', value: 'first value' },
  { name: 'Second-Header', value: 'second value' },
];
/**
 * Four names in one string, put into the query of the GET sample without encoding. A name with
 * "&", "#" or a space would have to be encoded first.
 */
const FACP_NAMES =
  'EMPLOYEE_OFFLINE_MOBILE_PUNCH,TS_CANCEL_MEAL_DEDUCTS,EMPLOYEE_LOCATION_RECORD_DATA,EMPLOYEE_VIEW_KNOWNPLACE_AREA';
/**
 * `btoa` throws on characters above U+00FF, so keep typographic quotes and dashes out of this
 * text. Its 454 characters are padded with 14 spaces to 468, which divides by three: the Base64
 * has 624 characters and no "=" at the end. `padEnd` doesn't shorten a longer text.
 */
const PROSE =
  'The shell keeps the attributes of a tenant as one text and never looks inside. A real record holds the addresses ' +
  'of the products that a company uses, written as JSON. This sample holds plain prose instead, so that a developer ' +
  'can see what each page does with attributes that it cannot read. Send it, ask for the current tenant, and the same ' +
  'text comes back. Afterwards enter the company again, because no product can start from a tenant such as this one.';

/**
 * The PUT sample sends this as its body, turned into a JSON string first, because
 * `configData.body` holds text in these samples.
 */
const DEVICE = {
  personId: 247,
  appInstanceId: '7b0e6c1a-52f4-4d3b-9a87-0c5d1e2f3a4b',
  mobileDevice: {
    description: {
      isEMMManaged: false,
      appReviewRequested: false,
      appVersion: '0.00.01.0000 (Dev Build)',
      device: 'android',
      manufacturer: 'Google',
      model: 'sdk_gphone64_x86_64',
      locale: 'en_US',
      os: { platform: 'android', osCodeName: 'TIRAMISU', osApiLevel: 33, osVersion: '13' },
    },
    permissions: { push: false, location: false, scan: false },
  },
  mobileDeviceType: 'ANDROID',
  mobileAppName: 'Tovira',
};

/** The data of each sample by its label, in the order of the list. */
const samples = (): Record<string, object | undefined> => ({
  AuthFlowDone: undefined,
  cancelGlobalDataSubscription: KEY,
  cancelUserDataSubscription: KEY,
  clearPageStack: undefined,
  confirmationDialog: { message: 'Will the app ship on time?', positiveButtonText: 'Yes', negativeButtonText: 'No' },
  deleteGlobalData: KEY,
  deleteUserData: KEY,
  fatalError: { component: 'AuthFlowWebView', details: 'Unable to persist tenant info.' },
  getCurrentUser: undefined,
  getCurrentTenant: undefined,
  getDeviceInfo: undefined,
  getVlqMobileAppHeader: undefined,
  getGlobalData: KEY,
  getGlobalDataSubscription: KEY,
  getLoggerOptions: undefined,
  getMenuItems: undefined,
  getUserData: KEY,
  getUserDataSubscription: KEY,
  goModal: { modal: true },
  gotoAuthFlow: undefined,
  hideToolbar: undefined,
  hideBottomNav: undefined,
  'httpRequest (DELETE)': { url: PLACEHOLDER_URL, method: 'DELETE' },
  'httpRequest (GET)': {
    url: `${DevServers.workforce}/mobileapp/clientstartup?facpNames=${FACP_NAMES}`,
    method: 'GET',
  },
  'httpRequest (POST)': { url: PLACEHOLDER_URL, method: 'POST', configData: { headers: HEADERS, body: 'your body' } },
  'httpRequest (PUT)': {
    url: `${DevServers.workforce}/mobileapp/deviceinfo`,
    method: 'PUT',
    configData: { headers: HEADERS, body: JSON.stringify(DEVICE) },
  },
  navigateForward: {
    id: 'example.5',
    type: 'WEB_CORDOVA',
    label: ExamplePages.localPluginLabel,
    url: examplePageAddress('webLocal'),
  },
  navigateBack: undefined,
  onPause: undefined,
  onResume: undefined,
  onSessionTimeout: undefined,
  onSubModuleError: {
    success: false,
    error: {
      type: 'https://go.lumeno.example/mobile/errors/session-timeout',
      title: 'Unable to authenticate the Submodule',
      detail: 'Session timed out',
    },
  },
  onUserInactivityTimeout: undefined,
  primaryAuthDone: undefined,
  secondaryAuthDone: undefined,
  setGlobalData: KEY_AND_VALUE,
  setLoggerOptions: { level: 3, maxRecords: 5000, logUploadPeriodMillis: 20000 },
  setUserData: KEY_AND_VALUE,
  showBottomNav: undefined,
  showToolbar: undefined,
  signOut: undefined,
  subscribe: { messages: ['getMenuItems', 'areYouThere'] },
  tenantFlowDone: undefined,
  toggleNav: undefined,
  toolbarButtonPressed: { id: 'vlq.button.0' },
  upsertTenant: { name: 'Acme, Inc.', products: ['tov', 'velquist'], attributes: btoa(PROSE.padEnd(468)) },
  upsertUser: {
    velquistID: 'Ou812',
    tovID: '2Cool4U',
    vocoraID: 'PB4WeG0',
    tenantName: 'Acme, Inc.',
    loginTimeMS: Date.now(),
  },
});

/** Labels by option value, from "1". */
export const typesMap = new Map(Object.keys(samples()).map((label, index) => [String(index + 1), label]));

/**
 * Undefined has two meanings here: the label has no data, as with `signOut`, or there is no such
 * label. Since the table is built on each call, `loginTimeMS` of `upsertUser` is the time of the
 * lookup and not of the page's start.
 */
export const getDataForType = (label: string): object | undefined => samples()[label];
