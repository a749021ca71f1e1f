import { Pipe, type PipeTransform } from '@angular/core';
import { escapeHtml } from '../formats/escape-html';

const escapePattern = (word: string) => word.replace(/[\\^$.*+?()[\]{}|/]/g, '\\$&');

/**
 * Markup for `[innerHTML]`: the text, with each word of the keyword marked where it occurs. Both are plain text, whatever
 * characters they have.
 */
@Pipe({ name: 'plaHighlight' })
export class HighlightPipe implements PipeTransform {
  transform(text: string | null | undefined, keyword: string | null | undefined, atWordStart = false): string {
    const words = (keyword ?? '').split(/\s+/).filter(Boolean).map(escapePattern);
    if (!text || !words.length) return escapeHtml(text ?? '');
    // The longest first: "an" must not end the mark of "anna".
    words.sort((a, b) => b.length - a.length);
    // The sign before a word is taken along: older phones cannot look behind a match, and \b knows no "é".
    const found = new RegExp(`(${atWordStart ? '^|[^\\p{L}\\p{N}_]' : ''})(${words.join('|')})`, 'giu');
    return text
      .split(found)
      .map((part, index) => (index % 3 === 2 ? `<span class="highlight">${escapeHtml(part)}</span>` : escapeHtml(part)))
      .join('');
  }
}
