/*
 * Keeps an app's review events and configuration on the phone. The page's three functions only
 * forward their arguments; the service answers them from the phone's storage, where both are held
 * as JSON text.
 */
import type { PluginPage, PluginService } from './plug-in';

const SERVICE = 'AppReview';
const CONFIG = 'appReview.config';
const EVENTS = 'appReview.events';

export function installAppReview({ window, exec }: PluginPage): void {
  window.morlekAppReview = {
    saveEvent: (event, succeed, fail) => exec(succeed, fail, SERVICE, 'saveEvent', [event]),
    saveConfig: (config, succeed, fail) => exec(succeed, fail, SERVICE, 'saveConfig', [config]),
    readConfig: (succeed, fail) => exec(succeed, fail, SERVICE, 'readConfig'),
  };
}

export const appReview: PluginService = {
  saveEvent([event], { phone }) {
    // Nothing stored yet reads as an empty list, so the first event produces a list of one.
    const events = JSON.parse(phone.storage.get(EVENTS) ?? '[]') as unknown[];
    phone.storage.set(EVENTS, JSON.stringify([...events, event]));
  },
  saveConfig: ([config], { phone }) => phone.storage.set(CONFIG, JSON.stringify(config)),
  readConfig: (_, { phone }) => JSON.parse(phone.storage.get(CONFIG) ?? '{}') as unknown,
};
