import type { PageId } from '@frame/navigation';

/** The pages that have a screen in "structure.area.ts". The app reads them at its start: no imports of screens. */
export const structurePages = ['BusinessStructureHubPage'] as const satisfies readonly PageId[];
