/** "(202) 555-0133" for a whole number of the United States or Canada; any other number as it is. */
export function formatPhoneNumber(number: string, countryCode?: string): string {
  if (countryCode !== 'USA' && countryCode !== 'CAN') return number;
  const [, area, exchange, line] = /^(\d{3})(\d{3})(\d{4})$/.exec(number.replace(/\D/g, '')) ?? [];
  return area ? `(${area}) ${exchange}-${line}` : number;
}
