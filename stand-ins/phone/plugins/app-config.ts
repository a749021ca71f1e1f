import type { PluginPage, PluginService } from './plug-in';

const SERVICE = 'AppConfig';

export function installAppConfig({ window, exec }: PluginPage): void {
  window.plugins!.appConfig = { get: (succeed, fail) => exec(succeed, fail, SERVICE, 'get') };
}

/** No company manages this phone. */
export const appConfig: PluginService = { get: () => ({}) };
