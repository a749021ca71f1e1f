import { findFieldLabel } from '../../../utils';
import { type GivenNames, readName } from '../field-name';

/**
 * Builds the select's accessible name from its label and its choice. It also remembers the name that the page gave it,
 * because the "aria-label" is overwritten with ours.
 */
export class SelectName {
  private readonly given: GivenNames = { 'aria-label': null, 'aria-labelledby': null };
  private written = '';
  private fieldLabel: HTMLElement | null = null;
  /** A label or a name may be translated after the field was drawn. */
  private readonly changes: MutationObserver;

  constructor(
    private readonly getHost: () => HTMLElement,
    private readonly labelId: string,
    onChange: () => void,
  ) {
    this.changes = new MutationObserver(onChange);
  }

  follow() {
    this.changes.observe(this.getHost(), { attributeFilter: Object.keys(this.given) });
  }

  stop() {
    this.changes.disconnect();
    this.fieldLabel = null;
  }

  /** @param choice how many are chosen, and what; either may be empty */
  write(counter: string | undefined, choice: string) {
    const { given } = this;
    const host = this.getHost();
    for (const attribute of Object.keys(given)) {
      const value = host.getAttribute(attribute);
      if (value !== null && (attribute !== 'aria-label' || value !== this.written)) given[attribute] = value;
    }
    host.removeAttribute('aria-labelledby');
    const label = findFieldLabel(host);
    if (label && label !== this.fieldLabel) {
      label.id = this.labelId;
      this.changes.observe(label, { childList: true, characterData: true, subtree: true });
    }
    this.fieldLabel = label;
    this.written = `${this.label}${counter ? ` (${counter})` : ''}${choice ? `: ${choice}` : ''}`;
    if (host.getAttribute('aria-label') !== this.written) host.setAttribute('aria-label', this.written);
  }

  /** The name without the choice. */
  get label(): string {
    return readName(this.fieldLabel, this.given);
  }
}
