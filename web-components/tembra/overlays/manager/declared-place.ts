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
    const parent = this.host.parentElement ?? this.host.getRootNode();
    if (parent === document.body || parent === this.host) return;
    this.parent = parent;
    document.body.append(this.host);
    this.removals = new MutationObserver(() => {
      if (!parent.isConnected) this.onGone();
    });
    this.removals.observe(document, { childList: true, subtree: true });
  }

  /** Also takes the overlay out of a page that is gone: it goes there with the rest of that page. */
  comeBack(): void {
    this.removals?.disconnect();
    // An element without a shadow root has an `appendChild` of its own, which would take its own overlay for content.
    if (this.parent && this.host.isConnected) Node.prototype.appendChild.call(this.parent, this.host);
    this.parent = undefined;
  }
}
