import type { ProductAnswer } from '@plugins/velquist/commands';
import { databaseOf } from '@plugins/velquist/database';
import type { PzrSessionInfo } from './records';

/** Session storage keys. */
export const PERSON_ID_KEY = 'mobilePersonId';
export const APP_FLAVOR_KEY = 'mobileAppFlavor';

/** What the app tells the library about itself. */
export const librarySettings: {
  /** Where links into the messaging product begin; without it, at the company's own address there. */
  linkHost?: string;
  /** Opens a page outside the app. */
  openPage: (address: string) => void;
  /** Why the phone asks to be unlocked before a punch. */
  punchPrompt: () => string;
  /** Set by an app that leaves its notices to the library. */
  ui?: { close(): void };
} = { openPage: () => undefined, punchPrompt: () => '' };

export const database = databaseOf(window);

/** Stands in for the plug-in's database where there is none. */
let sessionInBrowser: PzrSessionInfo | null = null;

/** The value of a plug-in's answer; throws the answer when it is a refusal. */
export function valueOf<Value>(answer: ProductAnswer): Value {
  if (!answer.status) throw answer;
  const value: unknown = JSON.parse(answer.value ?? 'null');
  // A record that was stored as JSON text comes back as the JSON text of that text.
  return (typeof value === 'string' ? JSON.parse(value) : value) as Value;
}

export async function setCurrentSession(session: PzrSessionInfo | null): Promise<void> {
  if (!window.morlekDatabase) return void (sessionInBrowser = session);
  const answer = await database.setCurrentSession(session && { ...session });
  // Otherwise the last user's punches would go out in this one's name.
  if (session) valueOf(answer);
}

export async function getCurrentSession(): Promise<PzrSessionInfo> {
  return sessionInBrowser ?? valueOf<PzrSessionInfo>(await database.getCurrentSession());
}
