import type { TreeNodeRecord } from '../structure-api';

/** A node as a row of the tree. */
export class BusinessStructureNode implements TreeNodeRecord {
  readonly id!: string;
  readonly unitId!: string;
  readonly name!: string;
  readonly type!: string;
  readonly typeCode!: string;
  readonly parentNodeId!: string | null;
  readonly hasChildren!: boolean;
  readonly isInvalid?: boolean;
  readonly isAffected?: boolean;
  /** The node's place among its siblings, counted from 1, for each level from the top. */
  readonly nodeIndices: readonly number[] = [];
  readonly isExpanded: boolean = false;
  /** The target of a search. */
  readonly isSelected: boolean = false;
  /** Shown as a loading row. */
  readonly isLoadingNode: boolean = false;

  static cloneModel(node: TreeNodeRecord, changes: Partial<BusinessStructureNode> = {}): BusinessStructureNode {
    return Object.assign(new BusinessStructureNode(), node, changes);
  }

  /** The class that tells the data table the row's position in the tree. */
  toHtmlStructureClassIndices(prefix: string): string {
    return [prefix, ...this.nodeIndices].join('-');
  }

  isBelow(path: readonly number[]): boolean {
    return this.nodeIndices.length > path.length && path.every((index, level) => this.nodeIndices[level] === index);
  }
}

export interface NodeQuery {
  structureId: string;
  nodeDetails: BusinessStructureNode;
}

/**
 * The rows of a tree in display order, made from records whose siblings are in order.
 * Nodes that were there before stay expanded or collapsed.
 */
export function toRows(
  records: readonly TreeNodeRecord[],
  before: readonly BusinessStructureNode[] = [],
): BusinessStructureNode[] {
  const known = new Map(before.map(node => [node.id, node]));
  const childrenOf = new Map<string | null, TreeNodeRecord[]>();
  for (const record of records) {
    if (!childrenOf.has(record.parentNodeId)) childrenOf.set(record.parentNodeId, []);
    childrenOf.get(record.parentNodeId)!.push(record);
  }
  const rowsBelow = (parentId: string | null, path: number[]): BusinessStructureNode[] =>
    (childrenOf.get(parentId) ?? []).flatMap((record, index) => {
      const nodeIndices = [...path, index + 1];
      const isExpanded = record.hasChildren && !!known.get(record.id)?.isExpanded;
      const row = BusinessStructureNode.cloneModel(record, { nodeIndices, isExpanded });
      return [row, ...rowsBelow(record.id, nodeIndices)];
    });
  return rowsBelow(null, []);
}
