import { WORKFORCE_TEXTS } from '@shell/common/workforce-texts';

/** The shell's tables hold these texts in English for every language. */
export const getLanguageValues = (_language: string) => WORKFORCE_TEXTS;

/** With neither title nor button label, the phone's own apply. */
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
