/** A panel that slides in from the right. While it is closed, its content can't get the focus. */
export function setPanelWidth(panel: HTMLElement, percent: number): void {
  panel.style.width = `${percent}%`;
  panel.inert = percent === 0;
}
