import type { PageId } from '@frame/navigation';

/** The pages that have a screen in "structure.area.ts". Plain data: the drawer reads it without loading the app. */
export const structurePages: readonly PageId[] = ['BusinessStructureHubPage'];
