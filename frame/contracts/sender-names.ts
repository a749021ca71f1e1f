/** Our pages' names on the shell's event bus. By its name, a page recognises answers and ignores its own messages. */
export const SenderName = {
  /** The product app. */
  ZUV_TOV: 'ZUV_TOV',
  /** The sign-in app, for stored data and the end of its flow. */
  ZUV_AUTH_FLOW: 'ZUV_AUTH_FLOW',
  /** The sign-in app, for messages that a product's sign-in is done. */
  ZUV_AUTH: 'ZUV_AUTH',
} as const;
export type SenderName = (typeof SenderName)[keyof typeof SenderName];
