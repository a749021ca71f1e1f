import type { LocalizedString } from '@frame/contracts';
import { withoutAccents } from '@frame/language/without-accents';

const plain = (text: string) => withoutAccents(text).toLowerCase();

/** The first keyword that starts with the query, or contains a word or an opening bracket that does. */
export function getMatchingKeyWord(
  query: string,
  keywords: readonly LocalizedString[] | null | undefined,
  translate: (key: string) => string,
): string | null | undefined {
  if (!keywords) return null;
  const wanted = plain(query);
  return keywords
    .map(({ translationKey, value }) => (translationKey ? translate(translationKey) : (value ?? '')))
    .find(text => {
      const searched = plain(text);
      return searched.startsWith(wanted) || searched.includes(` ${wanted}`) || searched.includes(` (${wanted}`);
    });
}
