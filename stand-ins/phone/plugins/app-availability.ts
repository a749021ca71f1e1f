import { PluginFailure, type PluginPage, type PluginService } from './plug-in';

const SERVICE = 'AppAvailability';

export function installAppAvailability({ window, exec }: PluginPage): void {
  window.appAvailability = { check: (app, succeed, fail) => exec(succeed, fail, SERVICE, 'check', [app]) };
}

/** The only other app that can be installed is the workforce product's own. */
export const appAvailability: PluginService = {
  check([app], { phone }) {
    if (!phone.settings.workforceApp || !/velquist/i.test(String(app))) throw new PluginFailure(false);
    return { appId: app, version: '1.0' };
  },
};
