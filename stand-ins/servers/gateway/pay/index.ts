import type { MakeGatewayArea } from '../area';

export const payAreas: MakeGatewayArea[] = [];
