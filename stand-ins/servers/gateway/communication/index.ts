import type { MakeGatewayArea } from '../area';

export const communicationAreas: MakeGatewayArea[] = [];
