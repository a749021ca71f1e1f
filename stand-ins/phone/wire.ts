/** The window messages between the bridge in a web view and the phone. */

export type Platform = 'android' | 'ios';

export type FromWebView =
  /** `page` distinguishes the pages that load one after another in the same web view. */
  | { kind: 'loaded' | 'unloaded'; page: number }
  /** A message for the event bus, as JSON text. */
  | { kind: 'event'; text: string }
  /** Entries for the phone's log, each as JSON text. */
  | { kind: 'log'; entries: string[] }
  | { kind: 'call'; id: number; service: string; action: string; args: unknown[] }
  | { kind: 'emptied' };

export type ToWebView =
  | { kind: 'ready'; device: PhoneFacts }
  | { kind: 'message'; message: object }
  /** The result of a plug-in call. `more` is set if further results follow. */
  | { kind: 'result'; id: number; succeeded: boolean; value: unknown; more?: boolean }
  /** "pause", "resume", "online" or "offline". */
  | { kind: 'document-event'; name: string }
  | { kind: 'open-address'; address: string }
  /** Clears all storage of this web view. */
  | { kind: 'empty' };

export interface PhoneFacts {
  uuid: string;
  online: boolean;
}

/** Empty iframes by which a web view learns about its environment before its first script runs. */
export const MARKER = {
  android: 'phone-android',
  ios: 'phone-ios',
  withoutPlugins: 'phone-without-plugins',
  exampleHandler: 'phone-example-handler',
} as const;
