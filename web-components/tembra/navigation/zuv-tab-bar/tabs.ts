/** The tabs of a bar, in the order of the page. */
export function getTabs(bar: Element | null): HTMLZuvTabElement[] {
  return Array.from(bar?.querySelectorAll('zuv-tab') ?? []);
}

/** Makes the selected tab the bar's only tab stop, or else the first tab that can be selected. */
export function placeTabStop(bar: Element | null): void {
  const tabs = getTabs(bar);
  const enabled = tabs.filter(tab => !tab.isDisabled);
  const stop = enabled.find(tab => tab.isActive) ?? enabled[0];
  for (const tab of tabs) tab.tabIndex = tab === stop ? 0 : -1;
}
