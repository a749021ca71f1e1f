/** "(202) 555-0133" for a whole number of the United States or Canada; any other number as it is. */
export function formatPhoneNumber(number: string, countryCode?: string): string {
  if (countryCode !== 'USA' && countryCode !== 'CAN') return number;
  const [, area, exchange, line] = /^(\d{3})(\d{3})(\d{4})$/.exec(number.replace(/\D/g, '')) ?? [];
  return area ? `(${area}) ${exchange}-${line}` : number;
}

/** The URL that calls a number. If it contains an extension, the phone waits at the ";" before it dials that. */
export const callUrlOf = (number: string): string =>
  `tel:${number.replace(/\s*(?:ext\.?|x|#|;)\s*(?=\d+\s*$)/i, ';').replace(/[^\d;+]/g, '')}`;
