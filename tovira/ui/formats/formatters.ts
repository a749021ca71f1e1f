/** Creating a formatter takes much longer than using it, and pipes run in every change detection of their page. */
function cached<Options, Formatter>(create: (language: string, options: Options) => Formatter) {
  const formatters = new Map<string, Formatter>();
  return (language: string, options: Options): Formatter => {
    const key = language + JSON.stringify(options);
    const formatter = formatters.get(key) ?? create(language, options);
    formatters.set(key, formatter);
    return formatter;
  };
}

export const dateFormatter = cached(
  (language, options: Intl.DateTimeFormatOptions) => new Intl.DateTimeFormat(language, options),
);
export const numberFormatter = cached(
  (language, options: Intl.NumberFormatOptions) => new Intl.NumberFormat(language, options),
);
