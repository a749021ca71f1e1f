import type { MakeGatewayArea } from '../area';

export const peopleAreas: MakeGatewayArea[] = [];
