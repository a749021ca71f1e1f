import DOMPurify from 'dompurify';

export interface SanitizeConfig {
  allowedTags: readonly string[];
  /** By tag; "*" applies to all tags. */
  allowedAttributes?: Record<string, readonly string[]>;
  /**
   * Keeps links to places in the same text. The component that shows the text has to scroll there itself, because the
   * browser would open a page of the app. The ids and names of the places get the prefix "user-content-", so that they
   * can't clash with those of the app.
   */
  hasInnerLinks?: boolean;
}

/** Allows structured text, links and pictures, but no scripts, form fields or styles. */
export const DEFAULT = {
  allowedTags: [
    ...['h1', 'h2', 'h3', 'h4', 'h5', 'h6', 'p', 'div', 'blockquote', 'pre', 'hr', 'br', 'figure', 'figcaption'],
    ...['ul', 'ol', 'li', 'dl', 'dt', 'dd', 'table', 'caption', 'thead', 'tbody', 'tfoot', 'tr', 'th', 'td'],
    ...['a', 'img', 'span', 'b', 'strong', 'i', 'em', 'u', 's', 'strike', 'sub', 'sup', 'small', 'code', 'abbr'],
  ],
  allowedAttributes: {
    a: ['href', 'name', 'target', 'title'],
    img: ['src', 'alt'],
    th: ['colspan', 'rowspan', 'scope'],
    td: ['colspan', 'rowspan'],
  },
} satisfies SanitizeConfig;

/**
 * For texts written by other users: a picture from their own server would tell them when, and from where, the text is
 * read.
 */
export const WITHOUT_PICTURES: SanitizeConfig = {
  ...DEFAULT,
  allowedTags: DEFAULT.allowedTags.filter(tag => tag !== 'img'),
};

/** Removes all tags and attributes that aren't allowed, and links other than web, mail or phone links. */
export function sanitizeHtml(markup: string, config: SanitizeConfig = DEFAULT): string {
  const allowed: Record<string, readonly string[] | undefined> = config.allowedAttributes ?? DEFAULT.allowedAttributes;
  const link = config.hasInnerLinks ? /^(#|(https?|mailto|tel):)/i : /^(https?|mailto|tel):/i;
  DOMPurify.addHook('uponSanitizeAttribute', (element, attribute) => {
    const { attrName, attrValue } = attribute;
    const isAllowed = [element.localName, '*'].some(tag => allowed[tag]?.includes(attrName));
    if (!isAllowed || (attrName === 'href' && !link.test(attrValue))) attribute.keepAttr = false;
  });
  DOMPurify.addHook('afterSanitizeAttributes', element => {
    if (!element.matches('a[href^="http" i]')) return;
    // Links open in a new window, because they would otherwise replace the app.
    element.setAttribute('target', '_blank');
    element.setAttribute('rel', 'noopener noreferrer');
  });
  try {
    return DOMPurify.sanitize(markup, {
      ALLOWED_TAGS: [...config.allowedTags],
      ALLOWED_ATTR: Object.values(allowed).flatMap(names => names ?? []),
      SANITIZE_NAMED_PROPS: !!config.hasInnerLinks,
    });
  } finally {
    // The design system uses the same DOMPurify instance.
    DOMPurify.removeHook('uponSanitizeAttribute');
    DOMPurify.removeHook('afterSanitizeAttributes');
  }
}

/** The plain text of HTML markup. */
export function textOfHtml(markup: string): string {
  const fragment = DOMPurify.sanitize(markup, { RETURN_DOM_FRAGMENT: true, FORBID_TAGS: ['style', 'img'] });
  if (!fragment) return '';
  for (const block of fragment.querySelectorAll('p, div, li, br, td, th, h1, h2, h3, h4, h5, h6')) block.after(' ');
  return (fragment.textContent ?? '').trim();
}
