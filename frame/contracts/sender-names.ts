/** Names under which our pages speak on the shell's event bus. Each page takes answers, and drops its own messages, by name. */
export const SenderName = {
  /** The product app. */
  ZUV_TOV: 'ZUV_TOV',
  /** The sign-in app's stored data and the end of its flow. */
  ZUV_AUTH_FLOW: 'ZUV_AUTH_FLOW',
  /** The sign-in app's notices that a product's sign-in is done. */
  ZUV_AUTH: 'ZUV_AUTH',
} as const;
export type SenderName = (typeof SenderName)[keyof typeof SenderName];
