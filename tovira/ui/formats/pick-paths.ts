type Tree = Record<string, unknown>;

/** A new record with only these dotted paths of the source. A path that the source lacks gives its key, undefined. */
export function pickPaths(source: object | null | undefined, paths: readonly string[]): Tree {
  const picked: Tree = {};
  for (const path of paths) {
    const steps = path.split('.');
    const value = path ? steps.reduce<unknown>((at, step) => (at == null ? at : (at as Tree)[step]), source) : source;
    // Copies on the way: an earlier, shorter path has put the source's own record there.
    const parent = steps.slice(0, -1).reduce((at, step) => (at[step] = { ...(at[step] as Tree) }), picked);
    parent[steps.at(-1)!] = value;
  }
  return picked;
}
