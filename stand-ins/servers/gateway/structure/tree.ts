import { JOB } from '@tovira/structure/core/structure-api';
import type { Level, Organisation, Unit } from './org-units';

export interface TreeNode {
  id: string;
  unit: Unit;
  parent?: TreeNode;
  children: TreeNode[];
  /** When the positions service has received the last change of the children. */
  syncedAt: number;
}

/** The tree of a structure. */
export class Tree {
  private readonly byId = new Map<string, TreeNode>();
  private count = 0;
  readonly top: TreeNode[] = [];

  constructor(private readonly structureId: string) {}

  get nodes(): TreeNode[] {
    return [...this.byId.values()];
  }

  find(id: string | undefined): TreeNode | undefined {
    return this.byId.get(id ?? '');
  }

  /** The node for a unit below a parent. Creates it if it doesn't exist. */
  ensure(parent: TreeNode | undefined, unit: Unit): TreeNode {
    const siblings = parent?.children ?? this.top;
    const known = siblings.find(node => node.unit === unit);
    if (known) return known;
    const node = { id: `${this.structureId}-n${++this.count}`, unit, parent, children: [], syncedAt: 0 };
    siblings.push(node);
    siblings.sort(
      (a, b) =>
        Number(a.unit.level === JOB) - Number(b.unit.level === JOB) ||
        a.unit.orgUnitName.localeCompare(b.unit.orgUnitName),
    );
    this.byId.set(node.id, node);
    return node;
  }

  ensurePath(units: readonly Unit[]): TreeNode {
    return units.reduce<TreeNode | undefined>((parent, unit) => this.ensure(parent, unit), undefined)!;
  }

  findPath(units: readonly Unit[]): TreeNode | undefined {
    let node: TreeNode | undefined = undefined;
    for (const unit of units) {
      const siblings: TreeNode[] = node ? node.children : this.top;
      node = siblings.find(sibling => sibling.unit === unit);
      if (!node) break;
    }
    return node;
  }

  remove(node: TreeNode): void {
    const siblings = node.parent?.children ?? this.top;
    if (siblings.includes(node)) siblings.splice(siblings.indexOf(node), 1);
    for (const gone of subtree(node)) this.byId.delete(gone.id);
  }

  /** Removes nodes of closed units, and adds a path for every place that has a job. */
  generate(levels: readonly Level[], { placements }: Organisation): void {
    for (const node of this.nodes) if (node.unit.isRetired) this.remove(node);
    for (const placement of placements) this.ensurePath(levels.map(level => placement[level]));
  }
}

export const subtree = (node: TreeNode): TreeNode[] => [node, ...node.children.flatMap(subtree)];
/** The path from the top to the node itself. */
export const lineage = (node: TreeNode): TreeNode[] => [...(node.parent ? lineage(node.parent) : []), node];
export const pathOf = (node: TreeNode): string =>
  lineage(node)
    .map(({ unit }) => unit.orgUnitName)
    .join('/');
