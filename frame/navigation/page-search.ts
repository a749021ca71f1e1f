import { withoutAccents } from '@frame/language/without-accents';

export interface IndexedPage {
  pageId: string;
  label?: string;
  /** All search words, separated by spaces. */
  searchKeywords?: string;
}

/** Without capitals and accents: "conge" finds "Congés". */
const plain = (text: string) => withoutAccents(text).toLowerCase();

const wordsOf = (text: string) => text.split(' ');

/** The position at which the query matches, or null. Each of its words must be the beginning of a word in the text. */
function matchPosition(text: string | undefined, query: string): number | null {
  if (text === undefined) return null;
  const searched = plain(text);
  const words = wordsOf(searched);
  const matches = wordsOf(query).every(part =>
    part === '' ? words.includes('') : words.some(word => word.startsWith(part)),
  );
  if (!matches) return null;
  const position = searched.indexOf(query);
  // Matches of single words come after those of the whole query.
  return position < 0 ? Infinity : position;
}

/** The pages whose label or search words match, best first. */
export function searchPages(pages: readonly IndexedPage[], query: string): IndexedPage[] {
  const wanted = plain(query);
  return pages
    .map(page => {
      const positions = [matchPosition(page.label, wanted), matchPosition(page.searchKeywords, wanted)];
      return { page, positions: positions.filter(position => position !== null) };
    })
    .filter(({ positions }) => positions.length > 0)
    .map(({ page, positions }) => ({ page, score: Math.min(...positions) }))
    .sort((a, b) => (a.score === b.score ? 0 : a.score - b.score))
    .map(({ page }) => page);
}
