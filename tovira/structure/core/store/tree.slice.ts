/*
 * Keeps the loaded parts of the structures' trees, each as a flat list of nodes that point to
 * their parents. Loading a node's children or a whole path replaces only the children of the
 * parents concerned, through `withChildren`. Nodes can also be replaced or dropped from outside.
 */
import { createActionGroup, createFeature, createReducer, on, props } from '@ngrx/store';
import type { TreeNodeRecord } from '../structure-api';
import { BusinessStructureNode, toRows } from './business-structure-node';
import type { RequestError } from './request-slice';

interface OfParent {
  structureId: string;
  /** Undefined for the top of the tree. */
  parentNodeId?: string;
}

export const TreeActions = createActionGroup({
  source: 'BS Tree',
  events: {
    'Load Nodes': props<OfParent>(),
    'Load Nodes Success': props<OfParent & { records: TreeNodeRecord[] }>(),
    'Load Nodes Fail': props<{ error: RequestError }>(),
    'Path Loaded': props<{ structureId: string; nodeId: string; records: TreeNodeRecord[]; select: boolean }>(),
    'Replace Nodes': props<{ structureId: string; nodes: readonly BusinessStructureNode[] }>(),
    'Drop Tree': props<{ structureId: string }>(),
  },
});

/**
 * An absent or undefined tree means not loaded, which isn't the same as an empty list.
 */
interface TreeState {
  /** By structure id. */
  trees: Partial<Record<string, readonly BusinessStructureNode[]>>;
  error: RequestError | null;
  /** How many parents' children are being loaded. */
  loading: number;
}

const initialState: TreeState = { trees: {}, error: null, loading: 0 };

/**
 * Without `nodes` the key stays with the value undefined, which is how a tree is dropped.
 */
const withTree = (state: TreeState, structureId: string, nodes?: readonly BusinessStructureNode[]): TreeState => ({
  ...state,
  trees: { ...state.trees, [structureId]: nodes },
});

/** Replaces the children of some parents. Children that are still there keep their own children. */
function withChildren(
  nodes: readonly BusinessStructureNode[],
  parentIds: readonly (string | null)[],
  records: TreeNodeRecord[],
): BusinessStructureNode[] {
  const kept = nodes.filter(({ parentNodeId }) => !parentIds.includes(parentNodeId));
  // Read from the old nodes and restored below, since the records replace the nodes. If the
  // selected one is gone, nothing is selected.
  const selectedId = nodes.find(({ isSelected }) => isSelected)?.id;
  return toRows([...kept, ...records], nodes).map(node =>
    node.id === selectedId ? BusinessStructureNode.cloneModel(node, { isSelected: true }) : node,
  );
}

export const treeFeature = createFeature({
  name: 'structureTrees',
  reducer: createReducer(
    initialState,
    on(TreeActions.loadNodes, state => ({ ...state, error: null, loading: state.loading + 1 })),
    on(TreeActions.loadNodesFail, (state, { error }) => ({ ...state, error, loading: state.loading - 1 })),
    on(TreeActions.loadNodesSuccess, (state, { structureId, parentNodeId = null, records }) => {
      const nodes = state.trees[structureId];
      // Counted down even if the answer is then discarded; otherwise `loading` would never return
      // to 0.
      const answered = { ...state, loading: state.loading - 1 };
      // The tree was dropped in the meantime, so these children would have no parent. The top
      // level can still start a new tree.
      if (!nodes && parentNodeId) return answered;
      return withTree(answered, structureId, withChildren(nodes ?? [], [parentNodeId], records));
    }),
    on(TreeActions.pathLoaded, (state, { structureId, nodeId, records, select }) => {
      // For node C below A and B, records with the parents null, A and B expand A and B but not C.
      // Nodes that were already open stay open.
      const parentIds = records.map(({ parentNodeId }) => parentNodeId);
      const nodes = withChildren(state.trees[structureId] ?? [], [nodeId, ...parentIds], records).map(node =>
        BusinessStructureNode.cloneModel(node, {
          isExpanded: node.isExpanded || parentIds.includes(node.id),
          isSelected: select && node.id === nodeId,
        }),
      );
      // `loading` is left alone, because a path isn't requested through `loadNodes` and was never
      // counted.
      return { ...withTree(state, structureId, nodes), error: null };
    }),
    on(TreeActions.replaceNodes, (state, { structureId, nodes }) => withTree(state, structureId, nodes)),
    on(TreeActions.dropTree, (state, { structureId }) => withTree(state, structureId)),
  ),
});
