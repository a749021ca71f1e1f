import type { Completion, CompletionSource } from '@codemirror/autocomplete';
import { designTokens } from '../../foundation/tokens/design-tokens';
import { TAGS } from './tags';

/** Offers all options for the word before the cursor; the editor narrows and ranks them. */
const sourceOf =
  (wordPattern: RegExp, options: Completion[]): CompletionSource =>
  context => {
    const word = context.matchBefore(wordPattern);
    return word && (word.text || context.explicit) ? { from: word.from, options } : null;
  };

export const tagSource = sourceOf(
  /[\w-]*/,
  TAGS.map(tag => ({
    label: tag,
    apply: `<${tag}></${tag}>`,
    type: 'text',
    info: `Tembra ${tag} component`,
    detail: 'macro',
  })),
);

export const tokenSource = sourceOf(
  /[\w(-]*/,
  designTokens
    .filter(({ name }) => name.startsWith('$'))
    .map(({ name, value }) => {
      const label = name.slice(1);
      return { label, apply: value, type: 'text', info: `Tembra ${label}`, detail: 'CSS variable' };
    }),
);
