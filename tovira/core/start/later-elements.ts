import { signal } from '@angular/core';

/** The elements' English texts. Empty until the later elements come: those of the start have theirs built in. */
export const englishElementTexts = signal<Record<string, Record<string, Record<string, string>>>>({});

/** Defines the elements that the first screen does without. Tests, which define all or none, skip this. */
export async function defineLaterElements(): Promise<void> {
  if (!customElements.get('zuv-button') || customElements.get('zuv-card')) return;
  const { defineCustomElements, englishTexts } = await import('tembra/later-loader');
  englishElementTexts.set(englishTexts);
  await defineCustomElements();
}
