import type { MakeGatewayArea } from '../area';
import { personSearchArea } from './person-search';

export const performanceAreas: MakeGatewayArea[] = [personSearchArea];
