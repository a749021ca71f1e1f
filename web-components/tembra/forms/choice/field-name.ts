import { findFieldLabel, inheritAttributes, isElementNode } from '../../utils';

/** Without the asterisk of a required field, which only decorates. */
export function readText(element: HTMLElement | null): string {
  if (!element) return '';
  const parts = Array.from(element.childNodes).filter(
    node => !isElementNode(node) || node.getAttribute('aria-hidden') !== 'true',
  );
  return parts
    .map(({ textContent }) => textContent)
    .join('')
    .trim();
}

/**
 * What a field is called whose own "aria-label" adds the choice to it: its label, or else what the page wrote on it.
 * Make it before the first render.
 */
export class FieldName {
  private readonly given: Record<string, string | null>;

  constructor(private readonly host: HTMLElement) {
    this.given = inheritAttributes({ 'aria-label': null, 'aria-labelledby': null }, host, { removeFromElement: true });
  }

  get text(): string {
    const { 'aria-label': name, 'aria-labelledby': id } = this.given;
    const label = findFieldLabel(this.host) ?? (id ? document.getElementById(id) : null);
    return label ? readText(label) : (name ?? '');
  }
}
