import { PluginFailure, type PluginPage, type PluginService } from './plug-in';

const SERVICE = 'AppAvailability';

export function installAppAvailability({ window, exec }: PluginPage): void {
  window.appAvailability = { check: (app, succeed, fail) => exec(succeed, fail, SERVICE, 'check', [app]) };
}

/** The workforce product's own app is the only other one that a phone may have. */
export const appAvailability: PluginService = {
  check([app], { phone }) {
    if (!phone.settings.workforceApp || !/velquist/i.test(String(app))) throw new PluginFailure(false);
    return { appId: app, version: '1.0' };
  },
};
