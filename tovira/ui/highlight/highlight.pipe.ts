import { Pipe, type PipeTransform } from '@angular/core';
import { withoutAccents } from '@frame/language/without-accents';
import { escapeHtml } from '../formats/escape-html';

const escapePattern = (word: string) => word.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&');

/**
 * HTML for `[innerHTML]` that highlights each word of the keyword in the text, with or without accents. Both are treated
 * as plain text and escaped.
 */
@Pipe({ name: 'plaHighlight' })
export class HighlightPipe implements PipeTransform {
  transform(text: string | null | undefined, keyword: string | null | undefined, atWordStart = false): string {
    const words = withoutAccents(keyword ?? '')
      .split(/\s+/)
      .filter(Boolean)
      .map(escapePattern);
    if (!text || !words.length) return escapeHtml(text ?? '');
    // Match the longest word first: otherwise "an" would highlight only a part of "anna".
    words.sort((a, b) => b.length - a.length);
    // Also matches the character before the word, because older phones don't support lookbehind, and \b doesn't work
    // with "é".
    const found = new RegExp(`(${atWordStart ? '^|[^\\p{L}\\p{N}_]' : ''})(${words.join('|')})`, 'giu');
    let rest = text.normalize('NFC');
    return withoutAccents(rest)
      .split(found)
      .map(({ length }, index) => {
        const part = escapeHtml(rest.slice(0, length));
        rest = rest.slice(length);
        return index % 3 === 2 ? `<span class="highlight">${part}</span>` : part;
      })
      .join('');
  }
}
