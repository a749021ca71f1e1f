import { inner, mount, nextEvent, page, settled, userEvent } from '.';

export const PHONE = [390, 844] as const;
export const DESK = [1280, 800] as const;

/** Mounts markup in a language, and returns its first element once dates are in that language. */
export async function mountIn<E extends HTMLElement>(
  language: 'en-US' | 'fr-FR' | 'de-DE',
  markup: string,
  [width, height]: readonly [number, number] = DESK,
): Promise<E> {
  await page.viewport(width, height);
  await mount(`<zuv-tembra-shell language="${language}"></zuv-tembra-shell>`);
  return (await mount(`<div>${markup}<button id="after">After</button></div>`)).firstElementChild as E;
}

/** The texts of a date field's three parts, in their order. */
export function shownDate(input: Element): string[] {
  return Array.from(inner(input, 'zuv-date-input-text').shadowRoot!.querySelectorAll('input'), ({ value }) => value);
}

export async function typeDate(input: Element, keys: string): Promise<void> {
  await userEvent.click(inner(inner(input, 'zuv-date-input-text'), 'input'));
  await userEvent.keyboard(keys);
}

export async function leaveField(): Promise<void> {
  document.getElementById('after')!.focus();
  await settled();
}

export const day = (date: string) => inner(document.body, `zuv-calendar-day[date="${date}"] button`);
export const focusedDay = () => document.activeElement?.closest('zuv-calendar-day')?.date;

/** Resolves when the picker that the action opens has taken the focus. */
export async function openPicker(action: () => Promise<unknown>): Promise<HTMLZuvDatePickerElement> {
  await action();
  await expect.poll(focusedDay).toBeTruthy();
  return document.querySelector('zuv-date-picker')!;
}

export async function closePicker(action: () => Promise<unknown>): Promise<void> {
  const overlay = document.querySelector('zuv-date-picker')!.closest('zuv-modal, zuv-popover')!;
  const closed = nextEvent(overlay, overlay.localName === 'zuv-modal' ? 'zuvModalDidDismiss' : 'zuvPopoverDidDismiss');
  await action();
  await closed;
  await settled();
}
