/** Defines the elements that the first screen does without. Tests, which define all or none, skip this. */
export async function defineLaterElements(): Promise<void> {
  if (!customElements.get('zuv-button') || customElements.get('zuv-card')) return;
  const { defineCustomElements } = await import('tembra/later-loader');
  await defineCustomElements();
}
