import type { Fail, Succeed } from '@plugins/phone-plugins';
import type { Platform } from '../wire';
import type { WebViewName } from '../web-views';
import type { Phone } from '../phone-device';

/**
 * A plug-in has two parts in the same file: what it adds to a page's `window`, and what the phone does when the page
 * uses it. Calls have a service name, an action name and a list of arguments.
 */

/** Passed to the page's part of a plug-in. */
export interface PluginPage {
  window: Window;
  platform: Platform;
  /** `succeed` is called once, or repeatedly for actions that continue. */
  exec(
    succeed: Succeed<never> | null | undefined,
    fail: Fail<never> | null | undefined,
    service: string,
    action: string,
    args?: unknown[],
  ): void;
}

/**
 * The phone's part of a plug-in: one function for each action. Its return value is sent to the page; if it throws, the
 * call fails.
 */
export type PluginService = Record<string, (args: unknown[], call: PluginCall) => unknown>;

export interface PluginCall {
  phone: Phone;
  view: WebViewName;
  /** Sends a result to the page and keeps the call open for more. */
  report(value: unknown): void;
}

/** Makes a call fail with a value that is passed to the page unchanged. */
export class PluginFailure extends Error {
  constructor(readonly value: unknown) {
    super(String(value));
  }
}
