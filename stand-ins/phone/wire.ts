/** What the bridge in a web view and the phone say to each other, by window messages. */

export type Platform = 'android' | 'ios';

export type FromWebView =
  /** `page` tells the pages of one web view apart. */
  | { kind: 'loaded' | 'unloaded'; page: number }
  /** A message for the event bus, as JSON text. */
  | { kind: 'event'; text: string }
  | { kind: 'log'; text: string }
  | { kind: 'call'; id: number; service: string; action: string; args: unknown[] }
  | { kind: 'emptied' };

export type ToWebView =
  | { kind: 'ready'; device: PhoneFacts }
  | { kind: 'message'; message: object }
  /** An answer to a plug-in call; `more` when further ones follow. */
  | { kind: 'result'; id: number; succeeded: boolean; value: unknown; more?: boolean }
  /** "pause", "resume", "online" or "offline". */
  | { kind: 'document-event'; name: string }
  | { kind: 'open-address'; address: string }
  /** Empty all storage of this web view. */
  | { kind: 'empty' };

export interface PhoneFacts {
  uuid: string;
  online: boolean;
}

/** Frames without content that tell a web view, before its first script runs, what it runs in. */
export const MARKER = {
  android: 'phone-android',
  ios: 'phone-ios',
  withoutPlugins: 'phone-without-plugins',
  exampleHandler: 'phone-example-handler',
} as const;
