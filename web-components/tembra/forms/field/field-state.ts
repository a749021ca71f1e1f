import type { EventEmitter } from '@stencil/core';
import { type DebouncedEmitter, debounceEmitter, findFieldLabel, inheritAttributes } from '../../utils';

/** The state that a control reports to the row around it: each true field adds the class "item-<field>" to the row. */
export type FieldState = Record<string, boolean>;

const NAMES = ['aria-label', 'aria-labelledby'];
/** The attributes of a combobox with a list of suggestions. */
const COMBOBOX = ['role', 'aria-expanded', 'aria-haspopup', 'aria-controls', 'aria-autocomplete'];
const TAKEN = [...NAMES, ...COMBOBOX];

/**
 * The accessible name and description of the native control inside a text field. The page sets them on the element, at
 * any time; without a name there, the field's label is used.
 */
export class ControlAria {
  private names: Record<string, string | null> = Object.fromEntries(TAKEN.map(name => [name, null]));
  private observer?: MutationObserver;

  follow(host: HTMLElement, onChange: () => void): void {
    this.observer ??= new MutationObserver(changes => {
      // Reading the attributes removes them from the host, which is not a change by the page.
      if (changes.some(({ attributeName: name }) => !TAKEN.includes(name!) || host.hasAttribute(name!))) onChange();
    });
    this.observer.observe(host, { attributeFilter: [...TAKEN, 'aria-describedby'] });
  }

  unfollow(): void {
    this.observer?.disconnect();
  }

  read(host: HTMLElement, id: string): Record<string, string | null> {
    this.names = inheritAttributes(this.names, host, { removeFromElement: true });
    const isNamed = NAMES.some(name => this.names[name]);
    const label = isNamed ? null : findFieldLabel(host);
    if (label) label.id ||= `${id}-lbl`;
    return { ...this.names, ...(label && { 'aria-labelledby': label.id }), 'aria-describedby': getDescription(host) };
  }
}

/** Ids of the elements that describe a control. The messages of the frame come first. */
export function getDescription(host: Element): string | null {
  const described = host.getAttribute('aria-describedby');
  const messages = host.closest('zuv-input-container')?.querySelector('.zuv-input-container-assistive');
  if (!messages) return described;
  return [...new Set([messages.id, ...(described?.split(' ') ?? [])])].filter(Boolean).join(' ');
}

/** Replaces the text of a field. If the user is typing in the middle of it, the caret stays where it is. */
export function showText(field: HTMLInputElement | HTMLTextAreaElement, text: string): void {
  if (field.value === text) return;
  // Inputs of type "number" and "email" have no selection.
  const { selectionStart: place, value } = field;
  const isInMiddle = place !== null && place < value.length && field.matches(':focus');
  field.value = text;
  if (isInMiddle) field.setSelectionRange(place, place);
}

/** Reports changes once typing has paused for the given milliseconds, or at once when there are none. */
export function reportChanges<T>(emitter: EventEmitter<T>, wait: number): DebouncedEmitter<T> {
  return wait > 0 ? debounceEmitter(emitter, wait) : { emit: detail => void emitter.emit(detail), flush: () => {} };
}
