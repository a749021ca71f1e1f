import type { PageId } from '@frame/navigation';

/**
 * The ids of the pages in `structure.area.ts`. The app imports this file at its start, so don't import screens here.
 */
export const structurePages = ['BusinessStructureHubPage'] as const satisfies readonly PageId[];
