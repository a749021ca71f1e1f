/** Where the overlays that are shown were declared. */
const places = new Map<HTMLElement, Node>();

/** Whether a node belongs to a page, including nodes in overlays that were moved from there to the end of the body. */
function belongsTo(page: Node, node: Node): boolean {
  if (page.contains(node)) return true;
  const away = Array.from(places).find(([overlay]) => overlay.contains(node));
  return !!away && belongsTo(page, away[1]);
}

/** The page that a node belongs to, even if its overlay was moved out of it. */
function findPage(node: unknown): Element | undefined {
  if (!(node instanceof Element)) return undefined;
  const away = Array.from(places).find(([overlay]) => overlay.contains(node));
  return node.closest('.ion-page') ?? (away && findPage(away[1]));
}

/**
 * The place in a page where an overlay was declared. While the overlay is shown, it is at the end of the body, where
 * no box of the page cuts it off.
 */
export class DeclaredPlace {
  private watch?: AbortController;

  /** @param onGone the page that declared the overlay is gone, or the user has left it */
  constructor(
    private readonly host: HTMLElement,
    private readonly onGone: () => void,
  ) {}

  /** @param opener the element that the user pressed; an overlay made in code belongs to its page */
  leave(opener?: unknown): void {
    const parent = this.host.parentElement ?? this.host.getRootNode();
    if (parent === document.body || parent === this.host) return this.stay(opener);
    places.set(this.host, parent);
    document.body.append(this.host);
    this.watchPage(parent);
  }

  /** Leaves the overlay where it is while it is shown. It is still closed together with its page. */
  stay(opener?: unknown): void {
    const page = findPage(this.host) ?? findPage(opener);
    if (page) this.watchPage(page);
  }

  /** Moves the overlay back to its place, even in a page that was removed: then it is removed together with it. */
  comeBack(): void {
    this.watch?.abort();
    const parent = places.get(this.host);
    places.delete(this.host);
    // An element without a shadow root overrides `appendChild`, and would treat its own overlay as slotted content.
    if (parent && this.host.isConnected) Node.prototype.appendChild.call(parent, this.host);
  }

  private watchPage(parent: Node): void {
    const watch = new AbortController();
    const { signal } = watch;
    const endIf = (isGone: boolean) => {
      if (!isGone || signal.aborted) return;
      watch.abort();
      this.onGone();
    };
    const removals = new MutationObserver(() => endIf(!parent.isConnected));
    removals.observe(document, { childList: true, subtree: true });
    signal.addEventListener('abort', () => removals.disconnect());
    // The apps keep a page that the user has left, hidden, so that they can go back to it.
    const leave = ({ target }: Event) => endIf(belongsTo(target as Node, parent));
    document.addEventListener('ionViewWillLeave', leave, { capture: true, signal });
    this.watch = watch;
    // The user left the page while the overlay's content was still loading.
    if (findPage(parent)?.classList.contains('ion-page-hidden')) queueMicrotask(() => endIf(true));
  }
}
