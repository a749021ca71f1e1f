import { Component, computed, input } from '@angular/core';

interface Part {
  text: string;
  isFound: boolean;
}

/** A text with the beginnings of its words marked that a search has found. */
@Component({
  selector: 'pla-highlight',
  template: `@for (part of parts(); track $index) {
    <span [class.highlight]="part.isFound">{{ part.text }}</span>
  }`,
  styles: `
    .highlight {
      font-weight: 700;
    }
  `,
})
export class HighlightComponent {
  readonly text = input.required<string>();
  readonly query = input.required<string>();
  protected readonly parts = computed(() => splitAtWords(this.text(), this.query()));
}

const escapePattern = (word: string) => word.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&');

/** Words of the query are plain text, whatever characters they have. */
export function splitAtWords(text: string, query: string): Part[] {
  const words = query.split(/\s+/).filter(Boolean).map(escapePattern);
  if (!words.length) return [{ text, isFound: false }];
  // The longest first: "an" must not end the mark of "anna".
  words.sort((a, b) => b.length - a.length);
  // The letter before a word is taken along: older phones cannot look behind a match.
  const found = new RegExp(`(^|[^\\p{L}\\p{N}])(${words.join('|')})`, 'giu');
  return text.split(found).flatMap((part, index) => (part ? [{ text: part, isFound: index % 3 === 2 }] : []));
}
