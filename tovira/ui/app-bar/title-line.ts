/** Further texts for the line below a page's or a form's title. */
export type Subtitle = string | readonly (string | null | undefined)[] | null;

/** "Ida Berg, Monday, March 4": the texts that aren't empty. */
export const titleLine = (...texts: (Subtitle | undefined)[]): string => texts.flat().filter(Boolean).join(', ');
