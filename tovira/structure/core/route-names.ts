import { fillPath, type PathParams } from '@frame/http';

/** The feature's routes, relative to its hub. */
export const BS_HOME = '';
export const BS_STRUCTURES_LIST = 'structures';
export const BS_STRUCTURE_SETTINGS = 'structures/:id/settings';
export const BS_TREE_STRUCTURE = 'structures/:structureId/tree';
export const BS_ALL_POSITIONS = 'positions';
/** The positions of a job node. */
export const BS_POSITIONS = 'structures/:structureId/nodes/:parentStructureNodeId/:structureNodeId/positions';
export const BS_POSITIONS_ADD = 'structures/:structureId/nodes/:structureNodeId/add-position/:jobOrgUnitId';
export const BS_POSITIONS_EDIT = `${BS_POSITIONS}/:positionId/edit`;
export const BS_POSITIONS_EDIT_EFFECTIVE_DATE = `${BS_POSITIONS_EDIT}/:effectiveFromDate`;
export const BS_POSITIONS_HISTORY = `${BS_POSITIONS}/:positionId/history/:effectiveDate`;
export const BS_POSITIONS_MOVE = `${BS_POSITIONS}/:positionId/move`;

/** The `id` of the settings of a structure that does not exist yet. */
export const NEW_STRUCTURE_ID = 'new';

/** The URL of a route name, for `Router.navigateByUrl`. */
export const bsUrl = (route: string, params?: PathParams): string =>
  fillPath(route ? `/bss-hub/${route}` : '/bss-hub', params);
