import type { MakeGatewayArea } from '../area';

export const timeAreas: MakeGatewayArea[] = [];
