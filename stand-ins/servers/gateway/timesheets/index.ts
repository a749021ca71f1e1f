import type { MakeGatewayArea } from '../area';

export const timesheetsAreas: MakeGatewayArea[] = [];
