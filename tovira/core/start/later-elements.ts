import { signal } from '@angular/core';

/**
 * The English texts of the design system's elements. Empty until `defineLaterElements` has run: the elements of the
 * first screen have theirs built in.
 */
export const englishElementTexts = signal<Record<string, Record<string, Record<string, string>>>>({});

/**
 * Defines the elements that the first screen doesn't need. Does nothing in tests, which define all elements or none.
 */
export async function defineLaterElements(): Promise<void> {
  if (!customElements.get('zuv-button') || customElements.get('zuv-card')) return;
  const { defineCustomElements, englishTexts } = await import('tembra/later-loader');
  englishElementTexts.set(englishTexts);
  await defineCustomElements();
}
