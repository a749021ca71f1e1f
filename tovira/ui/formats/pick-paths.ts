type Tree = Record<string, unknown>;

/**
 * Copies only these dotted paths into a new object. A path that the source lacks is there with the value undefined.
 * @public
 */
export function pickPaths(source: object | null | undefined, paths: readonly string[]): Tree {
  const picked: Tree = {};
  for (const path of paths) {
    const steps = path.split('.');
    const value = path ? steps.reduce<unknown>((at, step) => (at == null ? at : (at as Tree)[step]), source) : source;
    // Copies each level, because an earlier, shorter path may have put the source's own object there.
    const parent = steps.slice(0, -1).reduce((at, step) => (at[step] = { ...(at[step] as Tree) }), picked);
    parent[steps.at(-1)!] = value;
  }
  return picked;
}
