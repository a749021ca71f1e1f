/** What the accessor reads, or the default where it throws; with `replaceFalsy` also in place of a falsy result. */
export function safeGet<T, Default = null>(
  accessor: () => T,
  defaultValue: Default = null as Default,
  replaceFalsy = false,
): T | Default {
  try {
    const value = accessor();
    return replaceFalsy && !value ? defaultValue : value;
  } catch {
    return defaultValue;
  }
}
