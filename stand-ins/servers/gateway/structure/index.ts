/*
 * Gathers the areas for structures and job mapping in one list.
 */
import type { MakeGatewayArea } from '../area';
import { jobMappingArea } from './job-mapping/job-mapping-area';
import { structuresArea } from './structures-area';

export const structureAreas: MakeGatewayArea[] = [structuresArea, jobMappingArea];
