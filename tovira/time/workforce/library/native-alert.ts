import { WORKFORCE_TEXTS } from '@shell/common/workforce-texts';

/** In the shell, these texts are in English for every language. */
export const getLanguageValues = (_language: string) => WORKFORCE_TEXTS;

/** Without a title or button label, the phone uses its defaults. */
export function showNativeAlert(
  message: string,
  title: string | null = null,
  callback: (() => void) | null = null,
  buttonLabel: string | null = null,
): void {
  const texts = title === null && buttonLabel === null ? undefined : getLanguageValues(navigator.language);
  navigator.notification?.alert(
    message,
    () => callback?.(),
    title ?? texts?.INJECT_DEFAULT_TITLE,
    buttonLabel ?? texts?.INJECT_DIALOG_DEFAULT_OK,
  );
}
