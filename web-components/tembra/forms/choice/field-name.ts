import { findFieldLabel, inheritAttributes, isElementNode } from '../../utils';

/** Without the asterisk of a required field, which only decorates. */
function readText(element: HTMLElement | null): string {
  if (!element) return '';
  const parts = Array.from(element.childNodes).filter(
    node => !isElementNode(node) || node.getAttribute('aria-hidden') !== 'true',
  );
  return parts
    .map(({ textContent }) => textContent)
    .join('')
    .trim();
}

export type GivenNames = Record<string, string | null>;

/** A field's label, or else what the page wrote on the field. */
export function readName(label: HTMLElement | null, { 'aria-label': name, 'aria-labelledby': id }: GivenNames): string {
  const named = label ?? (id ? document.getElementById(id) : null);
  return named ? readText(named) : (name ?? '');
}

/**
 * What a field is called whose own "aria-label" adds the choice to it: its label, or else what the page wrote on it.
 * Make it before the first render.
 */
export class FieldName {
  private readonly given: GivenNames;

  constructor(private readonly host: HTMLElement) {
    this.given = inheritAttributes({ 'aria-label': null, 'aria-labelledby': null }, host, { removeFromElement: true });
  }

  get text(): string {
    return readName(findFieldLabel(this.host), this.given);
  }
}
