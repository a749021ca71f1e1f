/**
 * Returns what the accessor reads, or the default if it throws. With `replaceFalsy`, the default also replaces a falsy
 * value.
 */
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
