import type { Fail, Succeed } from '@plugins/phone-plugins';
import type { Platform } from '../wire';
import type { WebViewName } from '../web-views';
import type { Phone } from '../phone-device';

/**
 * A plug-in has two halves, kept in one file: what it puts on a page's window, and what the phone does when the page
 * uses it. They meet in a service name, an action name and a list of arguments.
 */

/** The page's half gets this. */
export interface PluginPage {
  window: Window;
  platform: Platform;
  /** `succeed` is called once, or again and again for actions that go on. */
  exec(
    succeed: Succeed<never> | null | undefined,
    fail: Fail<never> | null | undefined,
    service: string,
    action: string,
    args?: unknown[],
  ): void;
}

/** The phone's half: one function for each action. What it returns reaches the page; what it throws fails the call. */
export type PluginService = Record<string, (args: unknown[], call: PluginCall) => unknown>;

export interface PluginCall {
  phone: Phone;
  view: WebViewName;
  /** Gives the page a result and keeps the call open for more. */
  report(value: unknown): void;
}

/** Fails a call with a value that the page gets as it is. */
export class PluginFailure extends Error {
  constructor(readonly value: unknown) {
    super(String(value));
  }
}
