import type { MakeGatewayArea } from '../area';
import { structuresArea } from './structures-area';

export const structureAreas: MakeGatewayArea[] = [structuresArea];
