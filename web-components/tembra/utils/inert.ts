import { getChildElements } from './lookups';

interface Surface {
  element: Element;
  /** How many callers have made everything else inert for this element. */
  claims: number;
}

/** What is open above the page, the last one on top. */
const surfaces: Surface[] = [];
/** What this module made inert. What a page itself made inert stays as it is. */
const silenced = new Set<HTMLElement>();

interface Cover {
  element: Element;
  /** What was open when the element was covered. */
  before: Surface[];
}

/** Elements that another part of the page covers. */
const covers: Cover[] = [];

/** Takes focus and pointer from an element that something else in the page covers. The returned function gives them back. */
export function makeInert(element: Element): () => void {
  const cover = { element, before: [...surfaces] };
  covers.push(cover);
  apply();
  return () => {
    const at = covers.indexOf(cover);
    if (at < 0) return;
    covers.splice(at, 1);
    apply();
  };
}

/**
 * Says that the element is open: what was opened before it can no longer make it inert. The returned function ends
 * that.
 */
export function keepReachable(element: Element): () => void {
  const surface = { element, claims: 0 };
  surfaces.push(surface);
  apply();
  return () => {
    const at = surfaces.indexOf(surface);
    if (at < 0) return;
    surfaces.splice(at, 1);
    apply();
  };
}

/**
 * Takes focus and pointer from everything outside the element, except from what was opened after it. The returned
 * function gives them back.
 */
export function makeOthersInert(element: Element): () => void {
  const open = surfaces.find(surface => surface.element === element);
  const close = open ? undefined : keepReachable(element);
  const surface = open ?? surfaces[surfaces.length - 1];
  surface.claims++;
  apply();
  let released = false;
  return () => {
    if (released) return;
    released = true;
    surface.claims--;
    if (close) close();
    else apply();
  };
}

function apply(): void {
  for (const other of silenced) other.inert = false;
  silenced.clear();
  const lowest = surfaces.map(({ claims }) => claims > 0).lastIndexOf(true);
  if (lowest >= 0) silenceAround(new Set(surfaces.slice(lowest).map(({ element }) => element)));
  for (const { element, before } of covers) {
    // If something has opened in there since, it is above the cover.
    if (!surfaces.some(surface => !before.includes(surface) && element.contains(surface.element))) silence(element);
  }
}

function silence(element: Element) {
  if (!(element instanceof HTMLElement) || element.inert) return;
  element.inert = true;
  silenced.add(element);
}

function silenceAround(open: Set<Element>): void {
  const kept = new Set<Element>();
  for (const element of open) {
    for (let at: Element | null = element; at; at = parentOf(at)) kept.add(at);
  }
  for (const element of open) {
    // Its siblings belong to another open element that contains it.
    if (isInsideOf(open, element)) continue;
    let inside: Element | null = element;
    while (inside && inside !== document.body) {
      for (const other of getChildElements(inside.parentElement ?? (inside.getRootNode() as Document | ShadowRoot))) {
        if (!kept.has(other)) silence(other);
      }
      inside = parentOf(inside);
    }
  }
}

function isInsideOf(open: Set<Element>, element: Element): boolean {
  for (let at = parentOf(element); at; at = parentOf(at)) if (open.has(at)) return true;
  return false;
}

function parentOf(element: Element): Element | null {
  return element.parentElement ?? (element.getRootNode() as Partial<ShadowRoot>).host ?? null;
}
