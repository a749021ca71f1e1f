import type { PluginPage, PluginService } from './plug-in';

const SERVICE = 'AppConfig';

export function installAppConfig({ window, exec }: PluginPage): void {
  window.plugins!.appConfig = { get: (succeed, fail) => exec(succeed, fail, SERVICE, 'get') };
}

/** This phone isn't managed by a company, so there is no configuration. */
export const appConfig: PluginService = { get: () => ({}) };
