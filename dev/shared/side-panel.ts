/** A panel that slides in from the right. Closed, its content cannot take the focus. */
export function setPanelWidth(panel: HTMLElement, percent: number): void {
  panel.style.width = `${percent}%`;
  panel.inert = percent === 0;
}
