/** Caches the last result: these pipes are impure, so that they follow the language. */
export function lastText() {
  let last = { key: '', text: '' };
  return (inputs: unknown[], make: () => string) => {
    const key = JSON.stringify(inputs);
    if (key !== last.key) last = { key, text: make() };
    return last.text;
  };
}
