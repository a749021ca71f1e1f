/*
 * Builds app bar actions from a translation key and a handler; only those from `primaryAction` set
 * `isPrimary`.
 */
import type { AppBarAction } from '@tovira/ui';

export const primaryAction = (translationKey: string, handler: () => unknown): AppBarAction => ({
  label: { translationKey },
  isPrimary: true,
  handler,
});

/** An action in the "more" menu. */
export const menuAction = (translationKey: string, handler: () => unknown): AppBarAction => ({
  label: { translationKey },
  handler,
});
