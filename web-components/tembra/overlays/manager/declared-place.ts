/**
 * The place in a page where an overlay was declared. While the overlay is shown it stands at the end of the body, where
 * no box of the page cuts it off.
 */
export class DeclaredPlace {
  private parent?: Node;
  private removals?: MutationObserver;

  /** @param onGone the page that declared the overlay is no longer there */
  constructor(
    private readonly host: HTMLElement,
    private readonly onGone: () => void,
  ) {}

  leave(): void {
    const { parentNode } = this.host;
    if (!parentNode || parentNode === document.body) return;
    this.parent = parentNode;
    document.body.append(this.host);
    this.removals = new MutationObserver(() => {
      if (!parentNode.isConnected) this.onGone();
    });
    this.removals.observe(document, { childList: true, subtree: true });
  }

  /** Also takes the overlay out of a page that is gone: it goes there with the rest of that page. */
  comeBack(): void {
    this.removals?.disconnect();
    if (this.parent && this.host.isConnected) this.parent.appendChild(this.host);
    this.parent = undefined;
  }
}
