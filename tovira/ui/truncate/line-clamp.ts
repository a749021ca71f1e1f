/**
 * Cuts an element's content down to a height by removing nodes and measuring again after each
 * step. `truncate` turns the line count into a pixel limit, then either refills the element from
 * the front or strips it from the back. Both ways look inside the node that crosses the limit, and
 * text is cut by binary search. The ellipsis goes in last and costs further characters if it makes
 * the content too tall.
 */
const TRAILING_PUNCTUATION = /[ .,;!?'‘’“”\-–—\n]+$/;

let truncationText = '…';

export function getContentHeight(element: HTMLElement): number {
  const { paddingTop, paddingBottom } = getComputedStyle(element);
  return element.clientHeight - (parseFloat(paddingTop) || 0) - (parseFloat(paddingBottom) || 0);
}

export function getLineHeight(element: HTMLElement): number {
  const { lineHeight, fontSize } = getComputedStyle(element);
  return lineHeight === 'normal' ? 1.2 * parseInt(fontSize) : parseInt(lineHeight);
}

/**
 * Truncates content to a number of lines and adds an ellipsis, by measuring it in the page. `text` is also used as the
 * ellipsis in later calls. Throws if the element ends up empty.
 */
export function truncate(
  element: HTMLElement | null | undefined,
  lines: number | null | undefined,
  text?: string,
  callback?: (wasCut: boolean) => void,
): void {
  if (!element || !lines) return;
  truncationText = text || truncationText;
  const clamp = new Clamp(element, lines * getLineHeight(element));
  const wasCut = clamp.isFarTooTall() ? clamp.rebuildForward() : clamp.trimBackward(element);
  callback?.(wasCut);
}

class Clamp {
  constructor(
    private readonly container: HTMLElement,
    private readonly limit: number,
  ) {}

  isFarTooTall(): boolean {
    // Content more than twice as tall as the limit is refilled from the front, as most of it has
    // to go. With a limit of 40, a height of 82 gives 41 and qualifies, while 81 gives 40 and does
    // not.
    return Math.floor(getContentHeight(this.container) / 2) > this.limit;
  }

  rebuildForward(): boolean {
    const nodes = [...this.container.childNodes];
    this.container.replaceChildren();
    for (const node of nodes) {
      this.container.append(node);
      const excess = this.excess();
      if (excess === 0) return this.placeEllipsis();
      if (excess < 0) continue;
      if (this.cutInside(node)) return true;
      node.remove();
    }
    return false;
  }

  trimBackward(parent: Element): boolean {
    // Copied first, because `childNodes` is live and shrinks as children are removed.
    for (const child of [...parent.childNodes].reverse()) {
      child.remove();
      const excess = this.excess();
      if (excess === 0) return this.placeEllipsis();
      if (excess > 0) continue;
      parent.append(child);
      if (this.cutInside(child)) return true;
      child.remove();
    }
    return false;
  }

  private excess(): number {
    return getContentHeight(this.container) - this.limit;
  }

  private cutInside(node: Node): boolean {
    if (node instanceof Element) return this.trimBackward(node);
    // Nodes such as comments count as not cut, so the caller removes them and goes on.
    return node instanceof Text && this.cutText(node);
  }

  private cutText(node: Text): boolean {
    const text = node.data.replace(TRAILING_PUNCTUATION, '');
    if (!text) return true;
    for (let low = 0, high = text.length - 1; low <= high;) {
      const middle = low + Math.floor((high - low) / 2);
      // The last length tried is the longest that fits or one more, and `placeEllipsis` trims the
      // rest. If 6 of 10 characters fit, the lengths tried are 4, 7, 5 and 6.
      node.data = text.slice(0, middle);
      if (this.excess() > 0) high = middle - 1;
      else low = middle + 1;
    }
    return this.placeEllipsis();
  }

  private placeEllipsis(): true {
    let target: Node = this.container;
    while (!(target.lastChild instanceof Text)) {
      if (!target.lastChild) throw new Error('Must have child node');
      target = target.lastChild;
    }
    const ellipsis = Object.assign(document.createElement('span'), {
      className: 'trunk-char',
      textContent: truncationText,
    });
    let last = target.lastChild;
    last.data = last.data.replace(TRAILING_PUNCTUATION, '');
    target.appendChild(ellipsis);
    while (this.excess() > 0) {
      if (!last.data) {
        // Continues truncating in the preceding elements, which become plain text.
        ellipsis.remove();
        if (!target.textContent) break;
        last = new Text(target.textContent);
        (target as Element).replaceChildren(last, ellipsis);
      }
      // Spreading splits the text by code point, so a surrogate pair is dropped whole.
      last.data = [...last.data].slice(0, -1).join('').replace(TRAILING_PUNCTUATION, '');
    }
    return true;
  }
}
