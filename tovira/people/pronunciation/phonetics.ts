/** Turns the ARPAbet of a pronouncing dictionary into spellings that anybody can read aloud, such as "ZOH-ee". */

export const NamePronunciationConstants = {
  beginAndEndWithLettersRegEx: /^(?=^[A-z])(?=.*[A-z]$).*$/,
  lettersHyphensSpacesRegEx: /^([A-z- ]*)$/,
  noDoubleSpaceOrHyphenRegEx: /^[ |-]?(?:(?=([^ -]+))\1[ |-]?)*$/,
  phoneticNameMaxLength: 100,
};

// prettier-ignore
const VOWELS: Record<string, string | undefined> = {
  AA: 'ɑ:', AE: 'æ', AH: 'ʌ', AO: 'ɔ:', AW: 'aʊ', AY: 'aɪ', EH: 'ɛ', ER: 'ɝ:', EY: 'eɪ', IH: 'ɪ', IY: 'i:', OW: 'oʊ',
  OY: 'ɔɪ', UH: 'ʊ', UW: 'u:',
};

// prettier-ignore
const IPA: Record<string, string | undefined> = {
  ...VOWELS,
  B: 'b', CH: 'tʃ', D: 'd', DH: 'ð', F: 'f', G: 'ɡ', HH: 'h', JH: 'dʒ', K: 'k', L: 'l', M: 'm', N: 'n', NG: 'ŋ', P: 'p',
  R: 'ɹ', S: 's', SH: 'ʃ', T: 't', TH: 'θ', V: 'v', W: 'w', Y: 'j', Z: 'z', ZH: 'ʒ',
};

type Respelling = string | readonly string[];

/** By IPA symbol. Sounds that are written as their ARPAbet symbol are left out. */
// prettier-ignore
export const phoneticHash: Readonly<Record<string, Respelling | undefined>> = {
  ɑ: 'ah', æ: 'a', ʌ: ['uh', 'u'], ɔ: 'aw', aʊ: 'ow', aɪ: ['y', 'eye'], ɛ: ['eh', 'e'], ɝ: ['er', 'ur'], eɪ: 'ay',
  ɪ: ['ih', 'i'], i: 'ee', oʊ: 'oh', ɔɪ: 'oy', ʊ: 'uu', u: 'oo', ð: 'th', h: 'h', dʒ: 'j',
};

interface ArpabetWord {
  word: string;
  phonemes: { phoneme: string; stress: number }[];
  syllables: string[][];
}

const isVowel = (phoneme?: string) => !!VOWELS[phoneme ?? ''];

/** After a vowel, a syllable begins with the next vowel, or with the consonant right before it. "NG" begins none. */
const beginsSyllable = (phoneme: string, next: string | undefined, hasVowel: boolean) =>
  hasVowel && (isVowel(phoneme) || (isVowel(next) && phoneme !== 'NG'));

export function getPhonemeGroupOfArpabet(variant: number, word: string, arpabet: string): ArpabetWord {
  const key = (variant > 1 ? `${word}(${variant})` : word).toUpperCase();
  const [name, symbols] = `${key}  ${arpabet}`.split('  ');
  if (!symbols) return { word: '', phonemes: [], syllables: [] };
  const phonemes = symbols
    .split(' ')
    .map(symbol => ({ phoneme: symbol.replace(/\d$/, ''), stress: Number(/\d$/.exec(symbol)?.[0] ?? 0) }));
  const syllables: string[][] = [[]];
  phonemes.forEach(({ phoneme }, index) => {
    const current = syllables.at(-1)!;
    if (beginsSyllable(phoneme, phonemes[index + 1]?.phoneme, current.some(isVowel))) syllables.push([phoneme]);
    else current.push(phoneme);
  });
  return { word: name, phonemes, syllables };
}

/** One item for each phoneme, stressed ones in capitals, and "-" between syllables. */
export function getPhoneticSyllables({ phonemes, syllables }: ArpabetWord): Respelling[] {
  let index = 0;
  return syllables.flatMap(syllable => {
    const respellings = syllable.map((symbol): Respelling => {
      const respelling = phoneticHash[IPA[symbol]?.replace(':', '') ?? ''] ?? symbol.toLowerCase();
      if (!(phonemes[index++].stress > 0)) return respelling;
      return typeof respelling === 'string' ? respelling.toUpperCase() : respelling.map(text => text.toUpperCase());
    });
    return index < phonemes.length ? [...respellings, '-'] : respellings;
  });
}

const WITHOUT_BASE: Record<string, string> = { ł: 'l', ø: 'o', đ: 'd', ß: 'ss', æ: 'ae', œ: 'oe', ı: 'i' };

export const replaceDiacriticsWithBaseLetter = (name: string) =>
  name
    .normalize('NFD')
    .replace(/\p{M}/gu, '')
    .replace(/[łøđßæœı]/gi, letter => {
      const base = WITHOUT_BASE[letter.toLowerCase()] ?? letter;
      return letter === letter.toLowerCase() ? base : base.toUpperCase();
    });

export type Dictionary = Readonly<Record<string, string>>;

const MOST_SUGGESTIONS = 4;

/** The first ways to pick one text of each list. */
const combinations = (lists: readonly Respelling[], joiner: string) =>
  lists.reduce<string[]>(
    (starts, list, index) =>
      starts
        .flatMap(start => [list].flat().map(text => (index ? start + joiner : '') + text))
        .slice(0, MOST_SUGGESTIONS),
    [''],
  );

function spellingsOf(word: string, dictionary: Dictionary): string[] {
  const variants: string[][] = [];
  // The dictionary holds further pronunciations as "word(1)", "word(2)".
  for (let key = word; Object.hasOwn(dictionary, key); key = `${word}(${variants.length})`) {
    const arpabet = dictionary[key].replace(/\s*#.*/, '');
    const spellings = combinations(
      getPhoneticSyllables(getPhonemeGroupOfArpabet(variants.length + 1, word, arpabet)),
      '',
    );
    // A stressed vowel puts its whole syllable in capitals.
    variants.push(spellings.map(text => text.replace(/[^-]*[A-Z][^-]*/g, syllable => syllable.toUpperCase())));
  }
  return [...variants.map(([first]) => first), ...variants.flatMap(([, ...others]) => others)];
}

/** Empty if the dictionary lacks a word of the name. */
export function getPronunciationSuggestions(name: string, dictionary: Dictionary): string[] {
  const words = replaceDiacriticsWithBaseLetter(name)
    .toLowerCase()
    .split(/[\s-]+/)
    .filter(Boolean);
  return [
    ...new Set(
      combinations(
        words.map(word => spellingsOf(word, dictionary)),
        ' ',
      ),
    ),
  ].filter(Boolean);
}
