import type { MakeGatewayArea } from '../area';

export const performanceAreas: MakeGatewayArea[] = [];
