import type { Completion, CompletionSource } from '@codemirror/autocomplete';
import { designTokens } from '../../foundation/tokens/design-tokens';
import { TAGS } from './tags';

/** Offers all options for the word before the cursor; the editor kit narrows and ranks them. */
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

const allTokens = sourceOf(
  /[\w(-]*/,
  designTokens
    .filter(({ name }) => name.startsWith('$'))
    .map(({ name, value }) => {
      const label = name.slice(1);
      return { label, apply: value, type: 'text', info: `Tembra ${label}`, detail: 'CSS variable' };
    }),
);

/** Replaces the whole `var(`, including the closing bracket that the editor has added, with the token's reference. */
export const tokenSource: CompletionSource = async context => {
  const result = await allTokens(context);
  const { state, pos } = context;
  const typed = result && state.sliceDoc(result.from, pos);
  if (!typed?.includes('(')) return result;
  // No label contains a bracket, so the editor kit would find nothing.
  const name = typed.slice(typed.lastIndexOf('(') + 1).replace(/^-+/, '');
  const options = result!.options.filter(({ label }) => label.includes(name));
  return { from: result!.from, to: state.sliceDoc(pos, pos + 1) === ')' ? pos + 1 : pos, options, filter: false };
};
