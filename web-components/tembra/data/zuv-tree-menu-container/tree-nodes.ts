/** Up to about this size a tree is drawn with all its closed branches. */
const SMALL_TREE = 40;
/** A dialog takes its height from the number of items; with these it is at its highest. */
const FULL_HEIGHT = 12;

/** An option of a select whose options form a tree. */
export interface TreeOption {
  label?: string;
  value?: any;
  selected?: boolean;
  icon?: string | null;
  highlight?: string;
  attributes?: Record<string, { value?: string } | string | null | undefined>;
  /** The value of the option above. Options that have `children` need none. */
  parent?: unknown;
  children?: TreeOption[];
}

/** An option in its place in the tree, made anew for each drawing. */
export interface TreeMenuNode extends Omit<TreeOption, 'children'> {
  option: TreeOption;
  children: TreeMenuNode[];
  /** Its label does not hold what is searched for. */
  hidden?: boolean;
  /** What the search has found below it. */
  nodes?: TreeMenuNode[];
}

/** Puts each option below the one that its `parent` names; where there is none, at the top. */
export function nestOptions(options: TreeOption[]): TreeMenuNode[] {
  const toNode = (option: TreeOption): TreeMenuNode => ({
    ...option,
    option,
    children: (option.children ?? []).map(toNode),
  });
  const nodes = options.map(toNode);
  const byValue = new Map(nodes.map(node => [String(node.value), node]));
  const findParent = ({ parent }: TreeMenuNode) =>
    parent === undefined || parent === null || parent === '' ? undefined : byValue.get(String(parent));
  const isBelowItself = (node: TreeMenuNode) => {
    const passed = new Set([node]);
    for (let above = findParent(node); above; above = findParent(above)) {
      if (passed.has(above)) return true;
      passed.add(above);
    }
    return false;
  };
  return nodes.filter(node => {
    const parent = findParent(node);
    if (!parent || isBelowItself(node)) return true;
    parent.children.push(node);
    return false;
  });
}

/** Leaves out what neither holds the text nor has anything below that does. */
export function filterNodes(nodes: TreeMenuNode[], text: string): TreeMenuNode[] {
  const searched = text.toLowerCase();
  return nodes.flatMap(node => {
    if (node.label?.toLowerCase().includes(searched)) return [node];
    node.hidden = true;
    const found = filterNodes(node.children, text);
    return found.length ? [{ ...node, nodes: found }] : [];
  });
}

/** All nodes in the order in which the tree shows them. */
export function listNodes(nodes: TreeMenuNode[]): TreeMenuNode[] {
  return nodes.flatMap(node => [node, ...listNodes(node.children)]);
}

/**
 * The nodes to draw: the first ones at the top, what opened branches hold, and from closed branches only so much that a
 * small tree is complete.
 */
export function chooseNodes(nodes: TreeMenuNode[], room: number, opened: Set<TreeOption>): Set<TreeMenuNode> {
  const chosen = new Set(nodes.slice(0, room));
  // Grows while it is read: what was added may have branches too.
  for (const { option, nodes: found, children } of chosen) {
    const isOpen = found || opened.has(option);
    const isSmall = chosen.size < FULL_HEIGHT || chosen.size + children.length <= SMALL_TREE;
    // A branch comes whole, or its group would show the state of a part.
    if (isOpen || isSmall) for (const child of children) chosen.add(child);
  }
  return chosen;
}
