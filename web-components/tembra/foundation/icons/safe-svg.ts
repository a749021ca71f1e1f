/** `noscript` is parsed differently where scripts run, so it could hide markup from the check below. */
const REFUSED_ELEMENTS = ['script', 'iframe', 'object', 'embed', 'noscript'];

/** Blanks and control characters, which browsers skip when they read the scheme of an address. */
const SKIPPED = /[\s\p{Cc}]/gu;

/** Returns the SVG markup in a file's text, or an empty string if there is none or if it could run code. */
export function toSafeSvg(text: string): string {
  const drawing = parse(text).firstElementChild;
  if (drawing?.localName.toLowerCase() !== 'svg') return '';
  const markup = drawing.outerHTML;
  // Elements parse the markup again when they show it, which can give different nodes: check those too.
  return isSafe(parse(markup)) ? markup : '';
}

const drawings = new Map<string, DocumentFragment>();

/** Returns the nodes of safe markup. They are parsed once and then copied, which is faster for lists of equal icons. */
export function drawSvg(markup: string): DocumentFragment {
  const drawing = drawings.get(markup) ?? parse(markup);
  drawings.set(markup, drawing);
  return document.importNode(drawing, true);
}

/** Parses without loading or running anything. */
function parse(markup: string): DocumentFragment {
  const template = document.createElement('template');
  template.innerHTML = markup;
  return template.content;
}

function isSafe(node: Node): boolean {
  if (node instanceof Element) {
    if (REFUSED_ELEMENTS.includes(node.localName.toLowerCase())) return false;
    if (Array.from(node.attributes).some(runsCode)) return false;
  }
  return Array.from(node.childNodes).every(isSafe);
}

/** Whether an attribute of that name and value would run a script, or could animate a link into one that does. */
export const runsCode = ({ name, value }: Pick<Attr, 'name' | 'value'>): boolean =>
  /^on/i.test(name) ||
  /^javascript:/i.test(value.replace(SKIPPED, '')) ||
  (/^attributeName$/i.test(name) && /href/i.test(value));
