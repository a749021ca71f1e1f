import { findFieldLabel, inheritAttributes, isElementNode } from '../../utils';

/** Leaves out the asterisk of a required field, which is decorative. */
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

/** The text of a field's label, or else the ARIA name that the page gave the field. */
export function readName(label: HTMLElement | null, { 'aria-label': name, 'aria-labelledby': id }: GivenNames): string {
  const named = label ?? (id ? document.getElementById(id) : null);
  return named ? readText(named) : (name ?? '');
}

/**
 * The name of a field that replaces its own "aria-label" by name and choice: its label, or else the page's ARIA name.
 * Create it before the first render.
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
