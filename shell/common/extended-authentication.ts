import type { ProductPlugins } from '@plugins/install';
import { DataKeys } from './constants';

/** The functions of the workforce plug-in that are used here. Missing outside the native app. */
interface PluginPage {
  morlekDatabase?: Pick<
    NonNullable<ProductPlugins['morlekDatabase']>,
    'setStringPropertyValue' | 'getStringPropertyValue'
  >;
  morlekUtilities?: ProductPlugins['morlekUtilities'];
}

const COMMAND = 'GLOBAL_PROPERTY';
const PLUGIN_FAILURE = { status: false, msg: 'Plugin call has failed.' };

/** Calls of the workforce product's plug-in. They never reject, and stay pending until the plug-in answers. */
export const CORDOVA = {
  setGlobalEAStatus: (page: PluginPage, value: string) =>
    callPlugin((done, failed) =>
      page.morlekDatabase!.setStringPropertyValue(COMMAND, DataKeys.VLQ.eaStatus, value, done, failed),
    ),
  getGlobalEAStatus: (page: PluginPage) =>
    callPlugin((done, failed) =>
      page.morlekDatabase!.getStringPropertyValue(COMMAND, DataKeys.VLQ.eaStatus, done, failed),
    ),
  /** Throws when the url is not a whole web address. */
  checkForEA: (page: PluginPage, url: string) => performHostCommand(page, 'EXTENDED_AUTH_CHECK', url),
  /** Throws when the url is not a whole web address. */
  clearAllTokens: (page: PluginPage, url: string) => performHostCommand(page, 'CLEAR_ALL_TOKENS', url),
  EA_Statuses: { FORCE_LOGON: 'FORCE_LOGON', SUCCESS: 'EA_SUCCESS' },
} as const;

function performHostCommand(page: PluginPage, action: string, url: string): Promise<unknown> {
  const command = JSON.stringify({ type: 'READ', action, value: new URL(url).hostname });
  return callPlugin((done, failed) => page.morlekUtilities!.performCommand(command, done, failed));
}

function callPlugin(call: (done: (result: unknown) => void, failed: () => void) => void): Promise<unknown> {
  return new Promise(resolve => {
    const fail = () => resolve({ ...PLUGIN_FAILURE });
    try {
      call(resolve, fail);
    } catch {
      fail();
    }
  });
}
