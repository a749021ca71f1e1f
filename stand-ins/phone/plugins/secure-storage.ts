/*
 * Gives pages a class for named key-value stores and keeps their entries in the phone's own
 * storage. Each instance remembers its store name and puts it in front of the key in every call,
 * from which the phone's part builds one flat path.
 */
import type { Fail, SecureStore, Succeed } from '@plugins/phone-plugins';
import { PluginFailure, type PluginPage, type PluginService } from './plug-in';

const SERVICE = 'SecureStorage';

export function installSecureStorage({ window, exec }: PluginPage): void {
  window.cordova!.plugins.SecureStorage = class implements SecureStore {
    constructor(
      succeed: Succeed,
      fail: Fail,
      private readonly store: string,
    ) {
      exec(succeed, fail, SERVICE, 'init', [store]);
    }

    get(succeed: Succeed<string>, fail: Fail, key: string): void {
      exec(succeed, fail, SERVICE, 'get', [this.store, key]);
    }

    set(succeed: Succeed<string>, fail: Fail, key: string, value: string): void {
      exec(succeed, fail, SERVICE, 'set', [this.store, key, value]);
    }

    remove(succeed: Succeed<string>, fail: Fail, key: string): void {
      exec(succeed, fail, SERVICE, 'remove', [this.store, key]);
    }
  };
}

/**
 * Uses just the first two arguments, so `set` can pass its value along: ['main', 'pin', '1234']
 * gives 'secure.main.pin'.
 */
const pathOf = ([store, key]: unknown[]) => `secure.${String(store)}.${String(key)}`;

export const secureStorage: PluginService = {
  init: () => undefined,
  get(args, { phone }) {
    const value = phone.storage.get(pathOf(args));
    // Only a missing entry fails; a stored empty string is returned as it is.
    if (value === undefined) throw new PluginFailure(`Key [${String(args[1])}] not found.`);
    return value;
  },
  set(args, { phone }) {
    const [, key, value] = args;
    if (typeof value !== 'string') throw new PluginFailure('Value should be a String');
    phone.storage.set(pathOf(args), value);
    return key;
  },
  remove(args, { phone }) {
    phone.storage.delete(pathOf(args));
    return args[1];
  },
};
