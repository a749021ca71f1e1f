/** The elements that claim the page for themselves; the last one has it. */
const claims: { element: Element }[] = [];
/** What this module made inert. What a page itself made inert stays as it is. */
const silenced = new Set<HTMLElement>();

/** Takes focus and pointer from everything outside the element. The returned function gives them back. */
export function makeOthersInert(element: Element): () => void {
  const claim = { element };
  claims.push(claim);
  apply();
  return () => {
    const at = claims.indexOf(claim);
    if (at < 0) return;
    claims.splice(at, 1);
    apply();
  };
}

function apply(): void {
  for (const other of silenced) other.inert = false;
  silenced.clear();
  const top = claims[claims.length - 1];
  if (top) silenceAround(top.element);
}

function silenceAround(element: Element): void {
  for (let inside: Element | null = element; inside && inside !== document.body; inside = parentOf(inside)) {
    for (const other of inside.parentNode?.children ?? []) {
      if (other !== inside && other instanceof HTMLElement && !other.inert) {
        other.inert = true;
        silenced.add(other);
      }
    }
  }
}

function parentOf(element: Element): Element | null {
  const parent = element.parentNode;
  return parent instanceof ShadowRoot ? parent.host : element.parentElement;
}
