import type { MakeGatewayArea } from '../area';

export const structureAreas: MakeGatewayArea[] = [];
