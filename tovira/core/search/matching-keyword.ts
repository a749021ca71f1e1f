import type { LocalizedString } from '@frame/contracts';

/** The first keyword that starts with the query, or contains a word or an opening bracket that does. */
export function getMatchingKeyWord(
  query: string,
  keywords: readonly LocalizedString[] | null | undefined,
  translate: (key: string) => string,
): string | null | undefined {
  if (!keywords) return null;
  const wanted = query.toLowerCase();
  return keywords
    .map(({ translationKey, value }) => (translationKey ? translate(translationKey) : (value ?? '')))
    .find(text => {
      const searched = text.toLowerCase();
      return searched.startsWith(wanted) || searched.includes(` ${wanted}`) || searched.includes(` (${wanted}`);
    });
}
