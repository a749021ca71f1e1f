export interface LiveContent {
  liveHtml: string;
  liveCss: string;
  liveJs: string;
}

const FENCE = '```';
const LANGUAGES = ['HTML', 'CSS', 'JavaScript'];

/** The three texts as one, for a host to save or pass on. Saved files have this format, with the closing brace. */
export function toDrovaneData({ liveHtml, liveCss, liveJs }: LiveContent, playground: string): string {
  const banner = `This file was exported from Tembra Drovane. You can import it back into Drovane at ${playground}.`;
  const blocks = [liveHtml, liveCss, liveJs].map((text, index) => `${FENCE}${LANGUAGES[index]} \n${text}\n${FENCE}`);
  return `${[banner, ...blocks].join('\n\n')}}`;
}

/** The blocks are read in their order; the language names only decide whether the text is accepted. */
export function fromDrovaneData(data: string): LiveContent {
  const pieces = typeof data === 'string' ? data.split(FENCE) : [];
  if (pieces.length < 6 || !LANGUAGES.every(language => data.includes(FENCE + language))) {
    throw new TypeError('Received an object that is not DrovaneData.');
  }
  const [liveHtml, liveCss, liveJs] = LANGUAGES.map((name, index) => pieces[2 * index + 1].slice(`${name} \n`.length));
  return { liveHtml, liveCss, liveJs };
}
