import type { ProductAnswer } from '@plugins/velquist/commands';
import { databaseOf } from '@plugins/velquist/database';
import type { PzrSessionInfo } from './records';

/** Session storage keys. */
export const PERSON_ID_KEY = 'mobilePersonId';
export const APP_FLAVOR_KEY = 'mobileAppFlavor';

/** Set by the app that uses this library. */
export const librarySettings: {
  /** The host of links into the messaging product; by default, the company's own host there. */
  linkHost?: string;
  /** Opens a page outside the app. */
  openPage: (address: string) => void;
  /** The reason that the phone shows when it asks the user to unlock it before a punch. */
  punchPrompt: () => string;
  /** Set by an app that lets the library show its notices. */
  ui?: { close(): void };
} = { openPage: () => undefined, punchPrompt: () => '' };

export const database = databaseOf(window);

/** Used instead of the plug-in's database in a browser. */
let sessionInBrowser: PzrSessionInfo | null = null;

/** Returns the value of a plug-in's answer, or throws the answer if it is an error. */
export function valueOf<Value>(answer: ProductAnswer): Value {
  if (!answer.status) throw answer;
  const value: unknown = JSON.parse(answer.value ?? 'null');
  // A record that was stored as JSON text is returned as JSON encoded twice.
  return (typeof value === 'string' ? JSON.parse(value) : value) as Value;
}

export async function setCurrentSession(session: PzrSessionInfo | null): Promise<void> {
  if (!window.morlekDatabase) return void (sessionInBrowser = session);
  const answer = await database.setCurrentSession(session && { ...session });
  // Otherwise the previous user's punches would be sent as this user's.
  if (session) valueOf(answer);
}

export async function getCurrentSession(): Promise<PzrSessionInfo> {
  return sessionInBrowser ?? valueOf<PzrSessionInfo>(await database.getCurrentSession());
}
