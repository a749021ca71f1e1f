/*
 * Registers the routes by which structures are listed, created, changed, published and removed,
 * and by which their trees are read and edited. Requests that change something pass their checks
 * before anything is stored, so a refused one leaves the structure as it was. Changes to a tree or
 * a status then go through a common step that sets the time of the update and drops positions
 * whose node has gone. Generation and node changes also set a time ahead of now, until which they
 * count as still running.
 */
import {
  COMP,
  DEFAULT_LOCALE,
  JOB,
  LOC,
  MAST,
  StructurePath,
  StructureProblem,
  type CreateNodePayload,
  type DefaultOrgRules,
  type NodeAssignmentStatus,
  type Structure,
  type StructureCreationRequest,
  type StructureNodeRecord,
  type StructureTranslation,
  type StructureUpdate,
  type TreeSearchHit,
} from '@tovira/structure/core/structure-api';
import { LEVELS, levelOfId, orgUnitRecord, rulesOf, titleOf, type Level } from './org-units';
import { pageOf, sorted } from './lists';
import { stampOf } from './positions';
import {
  LOCALES,
  Needs,
  PACE,
  changeable,
  check,
  conflict,
  found,
  statusOf,
  type Call,
  type Routes,
  type StoredStructure,
  type Tenant,
} from './tenant';
import { Tree, lineage, pathOf, subtree, type TreeNode } from './tree';

function structureRecord(structure: StoredStructure, locale: string, isBsStructure: boolean): Structure {
  const { id, updatedOn, translations, positions } = structure;
  // Title and description fall back separately, so a locale with a title but no description shows
  // its own title beside the description of the first titled translation. At least one translation
  // must have a title.
  const own = translations.find(({ localeCode }) => localeCode === locale);
  const named = translations.find(({ title }) => title)!;
  return {
    id,
    title: own?.title || named.title,
    description: own?.description || named.description,
    status: statusOf(structure, isBsStructure),
    updatedOn,
    isBsStructure,
    orgTypeRules: rulesOf(structure.levels),
    toviraOrgTypes: rulesOf(LEVELS),
    translations,
    positionCount: positions.length,
    openPositionCount: positions.filter(position => position.record().status === 'OPEN').length,
  };
}

const isInvalid = ({ unit }: TreeNode) => !!unit.isRetired;

/**
 * A node counts as affected only through retired units below it; its own unit shows in isInvalid.
 */
const nodeRecord = (node: TreeNode): StructureNodeRecord => ({
  id: node.id,
  unitId: node.unit.orgUnitId,
  name: node.unit.orgUnitName,
  type: titleOf(node.unit.level),
  typeCode: node.unit.level,
  parentNodeId: node.parent?.id,
  hasChildren: node.children.length > 0,
  isInvalid: isInvalid(node),
  isAffected: node.children.flatMap(subtree).some(isInvalid),
});

/** Positions belong to jobs, so the job level always exists, and it is the last one. */
function levelsOf(rules: StructureCreationRequest['orgTypeRules'] | undefined): Level[] {
  check(Array.isArray(rules), 'The org levels are missing.');
  // A rule without an id is new and passes; one that has an id must carry it as a number.
  check(
    rules.every(rule => !('ruleId' in rule) || typeof rule.ruleId === 'number'),
    'The org levels must be sent back as they were.',
  );
  // The given order numbers decide, not the order in the list. The sorting makes a new list and
  // leaves the request body as it was.
  const levels = rules.toSorted((a, b) => a.order - b.order).map(({ orgTypeId }) => levelOfId(orgTypeId));
  // An id that isn't known gives no level, and a set smaller than the list means that a level
  // occurs twice.
  check(
    levels.every(level => !!level) && new Set(levels).size === levels.length,
    'An org level is unknown or repeated.',
  );
  check(levels[0] === MAST && levels[1] === COMP, 'The two company levels must come first.');
  // The job level is moved to the end, or added if it is absent: MAST, COMP, JOB, DEPT becomes
  // MAST, COMP, DEPT, JOB.
  return [...levels.filter(level => level !== JOB), JOB];
}

function translationsOf(tenant: Tenant, given: Partial<StructureTranslation>[] | undefined, own?: StoredStructure) {
  check(Array.isArray(given), 'The texts are missing.');
  const translations = given.map(({ title = '', description = '', localeCode = DEFAULT_LOCALE }) => {
    check(typeof title === 'string' && typeof description === 'string', 'The texts must be texts.');
    check(
      LOCALES.some(locale => locale.localeCode === localeCode),
      'No such locale.',
    );
    return { title: title.trim(), description: description.trim(), localeCode };
  });
  // One translation must have both texts; the others may be incomplete.
  check(
    translations.some(({ title, description }) => title && description),
    'A name and a description are required.',
  );
  // Names are compared across all locales and without regard to case, so 'divisions' collides with
  // 'Divisions'. The structure being updated is left out, or it could not keep its own name. Empty
  // titles are skipped, since several structures may lack one in some locale.
  const taken = tenant.structures
    .filter(other => other !== own)
    .flatMap(other => other.translations.map(({ title }) => title.toLowerCase()));
  if (translations.some(({ title }) => title && taken.includes(title.toLowerCase())))
    throw conflict('The name is in use.', StructureProblem.nameTaken);
  return translations;
}

const hasDraft = ({ structures }: Tenant) => structures.some(({ status }) => status === 'DRAFT');
/**
 * A deactivated structure never asks for an update, even with retired units in its tree.
 */
const needsUpdate = ({ tree, status }: StoredStructure) => status !== 'DEACTIVATED' && tree.nodes.some(isInvalid);

function touch(structure: StoredStructure, changes: Partial<StoredStructure> = {}): void {
  Object.assign(structure, changes, { updatedOn: new Date().toISOString() });
  // The changes are applied first, so a new tree is already in place here. Nodes are compared as
  // objects: a new node with the same id doesn't keep the position. Whoever removes nodes must
  // therefore do so before calling this.
  structure.positions = structure.positions.filter(({ node }) => structure.tree.find(node.id) === node);
}

function generate(tenant: Tenant, structure: StoredStructure): void {
  // The tree is generated before the update step, so that positions are checked against the new
  // nodes.
  structure.tree.generate(structure.levels, tenant.organisation);
  touch(structure, { generatedAt: Date.now() + PACE.generation });
}

function nodeOf({ tenant, params }: Call<unknown>) {
  const structure = tenant.structure(params['structureId']);
  return { structure, node: found(structure.tree.find(params['nodeId']), 'node') };
}

function assignmentStatus({ positions }: StoredStructure, node: TreeNode): NodeAssignmentStatus {
  // Positions anywhere below the node count as well. Proposed positions are active in this sense,
  // since only inactive versions are left out, and an assignment that starts later counts like a
  // current one.
  const nodes = new Set(subtree(node));
  const active = positions.filter(
    position => nodes.has(position.node) && position.versionOn().statusCode !== 'INACTIVE',
  );
  return {
    hasActivePositions: active.length > 0,
    hasActiveEmployeesOnActivePosition: active.some(({ assignments }) => assignments.length),
  };
}

/**
 * With the levels MAST, COMP, LOC, DEPT and JOB, a COMP node gives LOC and DEPT. Levels may be
 * skipped, but jobs can't be added by hand.
 */
const levelsBelow = ({ levels }: StoredStructure, node: TreeNode) =>
  levels.slice(levels.indexOf(node.unit.level) + 1).filter(level => level !== JOB);

export function structureRoutes(routes: Routes): void {
  // Looks the structure up from the path before the handler runs, and asks for the right to edit
  // structures in every route registered through it.
  const change = <Body>(path: string, answer: (structure: StoredStructure, call: Call<Body>) => object | void) =>
    routes.post<Body>(path, Needs.editStructures, call =>
      answer(call.tenant.structure(call.params['structureId']), call),
    );

  // Both sides read the same structures. The flag decides which status is shown and is passed on
  // in the record.
  for (const [list, one, isBsSide] of [
    [StructurePath.bsStructures, StructurePath.bsStructure, true],
    [StructurePath.paStructures, StructurePath.paStructure, false],
  ] as const) {
    routes.get(list, ({ tenant, locale }) =>
      tenant.structures.map(structure => structureRecord(structure, locale, isBsSide)),
    );
    routes.get(one, ({ tenant, params, locale }) =>
      structureRecord(tenant.structure(params['structureId']), locale, isBsSide),
    );
  }
  routes.get(StructurePath.defaultOrgRules, (): DefaultOrgRules => ({
    orgTypeRules: rulesOf([MAST, COMP, JOB]),
    toviraOrgTypes: rulesOf(LEVELS),
  }));
  routes.get(StructurePath.creationCheck, ({ tenant }) => ({ isValid: !hasDraft(tenant) }));
  routes.get(StructurePath.notificationStatus, ({ tenant, params }) => ({
    showNotification: needsUpdate(tenant.structure(params['structureId'])),
  }));

  for (const path of [StructurePath.bsStructures, StructurePath.localisedStructures]) {
    routes.post<StructureCreationRequest>(path, Needs.editStructures, ({ tenant, body }) => {
      if (hasDraft(tenant)) throw conflict('There is a draft already.');
      // The first path carries a single title and description in the body itself, the other a list
      // of translations.
      const translations = translationsOf(tenant, path === StructurePath.bsStructures ? [body] : body.translations);
      // The levels are checked while the arguments are evaluated, before the structure is added,
      // so a refused request leaves no half-made structure behind.
      const structure = tenant.addStructure(translations, levelsOf(body.orgTypeRules));
      generate(tenant, structure);
      return { structureId: structure.id };
    });
  }

  change<StructureUpdate>(StructurePath.update, (structure, { tenant, body, locale }) => {
    const translations = translationsOf(tenant, body.translations, changeable(structure));
    const levels = levelsOf(body.orgTypeRules);
    const regenerates = body.status === 'GEN_IN_PROGRESS';
    if (regenerates && structure.status !== 'DRAFT') throw conflict('Only a draft can be generated again.');
    // The order counts too: the same levels in another sequence are new levels.
    const hasNewLevels = levels.join() !== structure.levels.join();
    check(!hasNewLevels || (regenerates && body.rulesModified), 'Other levels need a new tree.');
    // New levels bring an empty tree along, in which no old node is found. All positions of the
    // draft are therefore dropped here, before the tree is generated.
    touch(structure, {
      translations,
      ...(hasNewLevels && { levels, tree: new Tree(`${structure.id}-${Date.now()}`) }),
    });
    if (regenerates) generate(tenant, structure);
    return structureRecord(structure, locale, true);
  });
  change(StructurePath.generateTree, (structure, { tenant }) => {
    if (changeable(structure).status !== 'DRAFT') throw conflict('Only a draft can be generated again.');
    generate(tenant, structure);
  });
  change(StructurePath.deletePositions, structure => {
    if (structure.status !== 'DRAFT') throw conflict('Only a draft can be emptied.');
    structure.positions = [];
  });
  change(StructurePath.publish, (structure, { tenant, user }) => {
    if (changeable(structure).status !== 'DRAFT') throw conflict('Only a draft can be published.');
    if (needsUpdate(structure)) throw conflict('The structure has org units that no longer exist.');
    // The old structure must be deactivated before the new one is marked as published, or this
    // loop would deactivate the new one too.
    for (const other of tenant.structures) if (other.status === 'PUBLISHED') touch(other, { status: 'DEACTIVATED' });
    touch(structure, { status: 'PUBLISHED' });
    // Runs after the update step, so only positions that still have their node get an entry.
    for (const position of structure.positions) position.note('PUBLISH_POSITION', stampOf(user));
  });
  change(StructurePath.deactivate, structure => {
    if (changeable(structure).status !== 'PUBLISHED')
      throw conflict('Only the published structure can be deactivated.');
    touch(structure, { status: 'DEACTIVATED' });
  });
  change(StructurePath.delete, (structure, { tenant }) => {
    if (structure.status === 'DEACTIVATED') throw conflict('A deactivated structure is kept.');
    // Drafts and the published structure can both be deleted; only deactivated ones are kept.
    tenant.structures = tenant.structures.filter(other => other !== structure);
  });

  routes.get(StructurePath.nodes, ({ tenant, params, query }) => {
    const { tree } = tenant.structure(params['structureId']);
    const parentId = query['parent-node-id'];
    // Gives one level of the tree at a time, the top one if no parent is named.
    return (parentId ? found(tree.find(parentId), 'node').children : tree.top).map(nodeRecord);
  });
  routes.get(StructurePath.nodePath, call => {
    const { structure, node } = nodeOf(call);
    // Returns the siblings along the way too, so that the tree can be shown opened down to this
    // node.
    return [...structure.tree.top, ...lineage(node).flatMap(({ children }) => children)].map(nodeRecord);
  });
  routes.get(StructurePath.nodeOrgTypes, call => {
    const { structure, node } = nodeOf(call);
    return rulesOf(structure.levels).filter(({ orgTypeCode }) =>
      levelsBelow(structure, node).some(level => level === orgTypeCode),
    );
  });
  routes.get(StructurePath.orgUnits, ({ tenant, params, query }) => {
    const level = found(levelOfId(params['orgTypeId']), 'org type');
    const node = tenant.structure(params['structureId']).tree.find(query['node-id']);
    // Locations are limited to the company above the node. Without a node, or for another level,
    // all units of the level are offered.
    const component = node && level === LOC && lineage(node).find(({ unit }) => unit.level === COMP);
    return tenant
      .unitsOf(level)
      .filter(({ companyId }) => !component || companyId === component.unit.orgUnitId)
      .map(orgUnitRecord);
  });
  // A node is synced once the time set by the last change below it has passed.
  routes.get(StructurePath.nodeSync, call => ({ isSynced: Date.now() >= nodeOf(call).node.syncedAt }));
  routes.get(StructurePath.nodeAssignments, ({ tenant, params }) => {
    const { structure, node } = tenant.node(params['nodeId']);
    return assignmentStatus(structure, node);
  });
  routes.get(StructurePath.search, call => {
    const search = (call.query['search'] ?? '').trim().toLowerCase();
    const hits = call.tenant
      .structure(call.params['structureId'])
      .tree.nodes.filter(({ unit }) => `${unit.orgUnitName}\n${unit.orgUnitCode}`.toLowerCase().includes(search))
      .map((node): TreeSearchHit => {
        const { id, name, type, typeCode, parentNodeId } = nodeRecord(node);
        return { id, name, type, typeCode, parentNodeId, path: pathOf(node) };
      });
    // The total is taken before the page is cut out, so it covers all hits.
    call.header('X-Total-Count', String(hits.length));
    return pageOf(
      sorted(hits, call.query, { name: ({ name }) => name, type: ({ type }) => type, path: ({ path }) => path }),
      call.query,
    );
  });

  change<CreateNodePayload>(StructurePath.nodes, (structure, { tenant, body }) => {
    const parent = found(changeable(structure).tree.find(body.parentStructureNodeId), 'node');
    const unit = tenant.unit(body.orgUnitId);
    // The unit's level must come after the parent's in this structure.
    check(
      levelsBelow(structure, parent).includes(unit.level as Exclude<Level, 'JOB'>),
      'The org unit does not belong below this node.',
    );
    if (parent.children.some(child => child.unit === unit)) throw conflict('The node has this org unit already.');
    parent.syncedAt = Date.now() + PACE.nodeSync;
    touch(structure);
    structure.tree.ensure(parent, unit);
  });
  // Nodes of a draft are deleted with everything below them. Nodes of a published structure are archived once they are
  // empty.
  for (const path of [StructurePath.removeNode, StructurePath.archiveNode]) {
    change(path, (structure, call) => {
      const { node } = nodeOf(call);
      if (!node.parent) throw conflict('The master company stays.');
      if (changeable(structure).status === 'PUBLISHED' && path === StructurePath.removeNode)
        throw conflict('Nodes of a published structure can only be archived.');
      // Positions without assigned employees don't prevent archiving; they are dropped together
      // with the node.
      if (path === StructurePath.archiveNode && assignmentStatus(structure, node).hasActiveEmployeesOnActivePosition)
        throw conflict('Employees hold positions of this node.');
      // Removing comes before the update step, which only drops positions whose node is no longer
      // found. The parent is still read from the removed node afterwards, so the removal must
      // leave that link in place.
      structure.tree.remove(node);
      node.parent.syncedAt = Date.now() + PACE.nodeSync;
      touch(structure);
    });
  }
}
