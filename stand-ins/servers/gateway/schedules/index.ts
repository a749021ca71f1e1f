import type { MakeGatewayArea } from '../area';

export const schedulesAreas: MakeGatewayArea[] = [];
