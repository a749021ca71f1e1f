/** Up to about this size a tree is drawn with all its closed branches. */
const SMALL_TREE = 40;
/** A dialog reaches its full height with this many items. */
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

/** An option in its place in the tree, created for each render. */
export interface TreeMenuNode extends Omit<TreeOption, 'children'> {
  option: TreeOption;
  children: TreeMenuNode[];
  /** Its label doesn't match the search. */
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

/** Keeps the nodes that contain the text or have such a node below them. */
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
 * The nodes to draw: the first ones at the top level and those in open branches. Closed branches are drawn only
 * while the tree is small.
 */
export function chooseNodes(nodes: TreeMenuNode[], room: number, opened: Set<TreeOption>): Set<TreeMenuNode> {
  const chosen = new Set(nodes.slice(0, room));
  // The set grows during the loop: added nodes may have branches too.
  for (const { option, nodes: found, children } of chosen) {
    const isOpen = found || opened.has(option);
    const isSmall = chosen.size < FULL_HEIGHT || chosen.size + children.length <= SMALL_TREE;
    // Always add a whole branch: its group shows the state of all its items.
    if (isOpen || isSmall) for (const child of children) chosen.add(child);
  }
  return chosen;
}
