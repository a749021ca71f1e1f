import type { AppBarAction } from '@tovira/ui';

export const primaryAction = (translationKey: string, handler: () => unknown): AppBarAction => ({
  label: { translationKey },
  isPrimary: true,
  handler,
});

/** One that lies behind "more". */
export const menuAction = (translationKey: string, handler: () => unknown): AppBarAction => ({
  label: { translationKey },
  handler,
});
